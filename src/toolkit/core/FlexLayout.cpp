/*
 * Places elements by the rules of CSS flexbox. `Update` starts at the root or at queued elements,
 * and `SetPlace`, `Settle` and `Arrange` call each other down the tree: `Arrange` makes an item of
 * each part, flexes and aligns the items, and hands each part its rectangle. The same `Arrange`
 * also measures heights without placing anything. Measurements are cached in each element's
 * `LayoutState` until `Refresh` finds the element dirty. Nested calls share `_items` as a stack,
 * so each call must leave it as long as it was.
 */
#include "toolkit/core/FlexLayout.h"

#include <algorithm>
#include <limits>

#include "base/Unhandled.h"

namespace toolkit {

namespace {

constexpr float Endless = std::numeric_limits<float>::infinity();
// This is NaN, which isn't equal to itself, so it must be tested with `std::isnan`.
constexpr float Unknown = LayoutState::Unknown;

/// Returns `Unknown` for "auto", and for percentages of an unknown length.
float Sized(const Length& length, float whole) { return length.Of(whole, Unknown); }
float Or(float value, float otherwise) { return std::isnan(value) ? otherwise : value; }

// Axis 0 is horizontal and 1 vertical, here and in all arrays with two entries.
const Length& SizeOf(const Resolved& s, int axis) { return axis ? s.Height : s.Width; }
float SizeOf(const Resolved& s, int axis, float whole) { return Sized(SizeOf(s, axis), whole); }
float MinOf(const Resolved& s, int axis, float whole) {
    return Or(Sized(axis ? s.MinHeight : s.MinWidth, whole), 0);
}
float MaxOf(const Resolved& s, int axis, float whole) {
    return Or(Sized(axis ? s.MaxHeight : s.MaxWidth, whole), Endless);
}
/// If the limits contradict each other, the minimum wins.
float Clamp(float value, float min, float max) { return std::max(min, std::min(value, max)); }

// Percentages of padding refer to the container's width even at the top and bottom: 10% in a
// container 200 wide is 20 on all four sides.
LayoutState::Edges EdgesOf(const Resolved& s, float outerWidth) {
    return {{s.BorderLeftWidth + s.PaddingLeft.Of(outerWidth),
             s.BorderTopWidth + s.PaddingTop.Of(outerWidth)},
            {s.BorderRightWidth + s.PaddingRight.Of(outerWidth),
             s.BorderBottomWidth + s.PaddingBottom.Of(outerWidth)}};
}

bool IsRow(const Resolved& s) {
    return s.FlexDirection == FlexDirection::Row || s.FlexDirection == FlexDirection::RowReverse;
}
bool IsReverse(const Resolved& s) {
    return s.FlexDirection == FlexDirection::ColumnReverse ||
           s.FlexDirection == FlexDirection::RowReverse;
}
Align AlignOf(const Resolved& container, const Resolved& part) {
    return part.AlignSelf == Align::Auto ? container.AlignItems : part.AlignSelf;
}

}  // namespace

// Must run before anything in the element's state is used. Clearing the flag lets `MarkForLayout`
// pass through this element again, and clearing `Placed` makes `SetPlace` arrange the content anew
// even if the size stays the same.
void FlexLayout::Refresh(Element& e) {
    if (!e._dirtyLayout) return;
    e._dirtyLayout = false;
    LayoutState& state = e._state;
    state.Count = state.Next = 0;
    state.Placed = false;
    state.ContentWidth[0] = state.ContentWidth[1] = Unknown;
}

// The width of the content without the element's own edges: on unbroken lines, or the least width
// if `broken` is true. For parts of 30 and 50 in a wrapping row, that is 80 or 50.
float FlexLayout::ContentWidth(Element& e, bool broken) {
    Refresh(e);
    float& known = e._state.ContentWidth[broken];
    if (!std::isnan(known)) return known;
    const Resolved& s = e._style;
    float width = 0;
    if (broken && s.Overflow == Overflow::Hidden) {
        // An element that clips its content needs no width for it.
    } else if (e._measures && e._parts.empty()) {
        width = broken ? e.LeastWidth() : e.Measure({Endless, Endless}).x;
    } else {
        const bool line = IsRow(s) && s.FlexWrap == FlexWrap::NoWrap;
        // Widths add up if the parts stay side by side. Otherwise the widest part decides.
        const bool adds = line || (IsRow(s) && !broken);
        for (const ElementPtr& part : e._parts) {
            const Resolved& own = part->_style;
            if (!part->IsDisplayed() || own.Position == Position::Absolute) continue;
            // The width that percentages of padding and margins refer to is what is being
            // computed, so they count as 0.
            const float edge = EdgesOf(own, 0).Sum(0);
            float outer = SizeOf(own, 0, Unknown);
            if (std::isnan(outer)) outer = ContentWidth(*part, broken) + edge;
            if (const float basis = line ? Sized(own.FlexBasis, Unknown) : Unknown;
                !std::isnan(basis)) {
                // The basis bounds the width on the side where the part can't flex. With content
                // of 80, a basis of 50 and no growth, the part counts as 50, unless its automatic
                // minimum is larger.
                if (own.FlexGrow == 0) outer = std::min(outer, basis);
                if (own.FlexShrink == 0) outer = std::max(outer, basis);
                outer = std::max(outer, AutomaticMin(*part, Unknown, edge));
            }
            // Sizes and limits include border and padding, so a part is at least as wide as its
            // edges.
            outer = Clamp(outer, std::max(MinOf(own, 0, Unknown), edge), MaxOf(own, 0, Unknown)) +
                    own.MarginLeft.Of(0) + own.MarginRight.Of(0);
            width = adds ? width + outer : std::max(width, outer);
        }
    }
    // Negative margins could make the sum negative.
    return known = std::max(0.f, width);
}

// Takes the unbroken width if it fits, otherwise the room, but at least the least width. With an
// unbroken width of 120 and a room of 100, a least width of 60 gives 100 and one of 110 gives 110.
float FlexLayout::FitWidth(Element& e, float room, float edge) {
    const float whole = ContentWidth(e, false) + edge;
    return whole <= room ? whole : std::max(room, ContentWidth(e, true) + edge);
}

// The minimum that "auto" means for the width of a flexed part: its least content width, but no
// more than its own width or maximum. For a needed width of 90 and a set width of 60, it is 60. An
// explicit minimum gives 0 here, because `MinOf` covers it.
float FlexLayout::AutomaticMin(Element& part, float whole, float edge) {
    const Resolved& s = part._style;
    if (!s.MinWidth.IsAuto()) return 0;
    return std::min(
        {ContentWidth(part, true) + edge, Or(SizeOf(s, 0, whole), Endless), MaxOf(s, 0, whole)});
}

// The outer height for a given outer width. The edges belong to the key of the cache, since
// percentages of padding change with `outerWidth` while `width` may stay the same.
float FlexLayout::HeightAt(Element& e, float width, float outerWidth) {
    Refresh(e);
    const Edges edge = EdgesOf(e._style, outerWidth);
    LayoutState& state = e._state;
    for (int i = 0; i < state.Count; ++i) {
        const LayoutState::Measured& known = state.Known[i];
        if (known.Width == width && known.Edge[0] == edge.Sum(0) && known.Edge[1] == edge.Sum(1)) {
            return known.Height;
        }
    }
    const float inner = std::max(0.f, width - edge.Sum(0));
    // The height of the room is unknown here, so percentages of it count as "auto" and a column
    // isn't flexed.
    const float content = e._measures && e._parts.empty()
                              ? e.Measure({inner, Endless}).y
                              : Arrange(e, {{inner, Unknown}, {inner, Unknown}}, false);
    const float height = content + edge.Sum(1);
    state.Known[state.Next] = {width, {edge.Sum(0), edge.Sum(1)}, height};
    // The oldest entry is overwritten next. `Next` returns to 0 after the last slot, from which
    // point all slots count as filled.
    state.Next = (state.Next + 1) % std::size(state.Known);
    state.Count = std::max<uint8_t>(state.Count, state.Next ? state.Next : std::size(state.Known));
    return height;
}

// Prepares a part for `Flex`. `room.Size` is the space that is available, while percentages refer
// to `room.Whole`, whose height may be unknown although `room.Size` has one. The cross size stays
// unknown if it is a height that depends on the width after flexing.
FlexLayout::Item FlexLayout::MakeItem(Element& container, Element& part, int main,
                                      const Room& room) {
    const Resolved& s = part._style;
    const int cross = 1 - main;
    const float width = room.Size[0];
    const Edges edge = EdgesOf(s, width);
    // Ordered so that an axis and the axis plus 2 are the two sides of the same direction.
    const Length* margins[4] = {&s.MarginLeft, &s.MarginTop, &s.MarginRight, &s.MarginBottom};
    Item item{};
    item.Is = &part;
    for (int axis = 0; axis < 2; ++axis) {
        item.Before[axis] = margins[axis]->Of(width);
        item.After[axis] = margins[axis + 2]->Of(width);
        item.AutoBefore[axis] = margins[axis]->IsAuto();
        item.AutoAfter[axis] = margins[axis + 2]->IsAuto();
        item.Edge[axis] = edge.Sum(axis);
        item.Min[axis] = std::max(MinOf(s, axis, room.Whole[axis]), item.Edge[axis]);
        item.Max[axis] = MaxOf(s, axis, room.Whole[axis]);
    }
    item.Aligned = AlignOf(container._style, s);
    // Automatic margins take up the free space across the line, so nothing is left to stretch or
    // align.
    if (item.AutoBefore[cross] || item.AutoAfter[cross]) item.Aligned = Align::FlexStart;

    // The size along the cross axis, if it is already known.
    const float between = room.Size[cross] - item.Before[cross] - item.After[cross];
    float across = SizeOf(s, cross, room.Whole[cross]);
    // In a container that wraps, the thickness of the line isn't known yet, so `PlaceLine`
    // stretches the item later.
    if (SizeOf(s, cross).IsAuto() && item.Aligned == Align::Stretch &&
        container._style.FlexWrap == FlexWrap::NoWrap) {
        across = between;
    }
    // In a column, the width must be known now, because the height is measured with it.
    if (std::isnan(across) && cross == 0)
        across = FitWidth(part, std::max(0.f, between), item.Edge[0]);
    // `Clamp` would turn an unknown size into the minimum.
    item.Size[cross] =
        std::isnan(across) ? Unknown : Clamp(across, item.Min[cross], item.Max[cross]);

    item.Basis = s.FlexBasis.IsAuto() ? SizeOf(s, main, room.Whole[main])
                                      : Sized(s.FlexBasis, room.Whole[main]);
    // Without a usable basis or size, the content decides.
    if (std::isnan(item.Basis)) {
        item.Basis = main == 0 ? ContentWidth(part, false) + item.Edge[0]
                               : HeightAt(part, item.Size[cross], width);
    } else if (main == 0 && !s.FlexBasis.IsAuto()) {
        item.Min[0] = std::max(item.Min[0], AutomaticMin(part, room.Whole[0], item.Edge[0]));
    }
    // Keeps the content's share of the basis from being negative, since `Flex` uses it as a
    // weight.
    item.Basis = std::max(item.Basis, item.Edge[main]);
    item.Size[main] = Clamp(item.Basis, item.Min[main], item.Max[main]);
    return item;
}

// Fits the items from `begin` to `end` into the main size of the room, by growing or shrinking
// them. The room must be known. On entry, `Size` is the basis within its limits.
void FlexLayout::Flex(size_t begin, size_t end, int main, const Room& room) {
    float rest = room.Size[main], used = 0;
    for (size_t i = begin; i < end; ++i) {
        rest -= _items[i].Before[main] + _items[i].After[main];
        used += _items[i].Size[main];
    }
    if (used == rest) return;
    const bool grows = used < rest;
    const auto factor = [&](const Item& item) {
        return grows ? item.Is->_style.FlexGrow : item.Is->_style.FlexShrink;
    };
    const auto weight = [&](const Item& item) {
        // Items shrink in proportion to their content as well. With equal factors, an item with
        // 200 of content gives up twice as much as one with 100.
        return grows ? factor(item) : factor(item) * (item.Basis - item.Edge[main]);
    };
    for (size_t i = begin; i < end; ++i) {
        Item& item = _items[i];
        // Only shrinking can push an item below its automatic minimum, so it isn't needed for
        // growing.
        if (!grows && main == 0) {
            item.Min[0] =
                std::max(item.Min[0], AutomaticMin(*item.Is, room.Whole[0], item.Edge[0]));
        }
        // These items can't flex, or a limit has already moved them against the direction of
        // flexing. They keep their size, while the others are counted with their basis.
        item.Frozen = factor(item) == 0 ||
                      (grows ? item.Basis > item.Size[main] : item.Basis < item.Size[main]);
        rest -= item.Frozen ? item.Size[main] : item.Basis;
    }
    const float all = rest;
    // Items that reach a limit keep that size, and the rest is distributed again among the others.
    while (true) {
        float factors = 0, weights = 0;
        for (size_t i = begin; i < end; ++i) {
            if (_items[i].Frozen) continue;
            factors += factor(_items[i]);
            weights += weight(_items[i]);
        }
        if (weights <= 0) return;
        // If the factors add up to less than 1, only that fraction of the space is distributed.
        const float share =
            factors < 1 && std::abs(all * factors) < std::abs(rest) ? all * factors : rest;
        const auto wanted = [&](const Item& item) {
            return item.Basis + share * weight(item) / weights;
        };
        float violation = 0;
        for (size_t i = begin; i < end; ++i) {
            Item& item = _items[i];
            if (item.Frozen) continue;
            item.Size[main] = Clamp(wanted(item), item.Min[main], item.Max[main]);
            // The sum tells whether the minimums added more than the maximums took away.
            violation += item.Size[main] - wanted(item);
        }
        if (std::abs(violation) < 1e-3f) return;
        bool froze = false;
        for (size_t i = begin; i < end; ++i) {
            Item& item = _items[i];
            if (item.Frozen) continue;
            const float off = item.Size[main] - wanted(item);
            // If the minimums prevail, the items at their minimum are frozen, otherwise those at
            // their maximum. With a room of 300 and three equal items of basis 0, one limited to
            // 50, each wants 100. The limited one is frozen, 250 remain, and the others get 125
            // each.
            if (violation > 0 ? off <= 0 : off >= 0) continue;
            item.Frozen = froze = true;
            // `wanted` uses `share`, not `rest`, so the items that follow are still judged by this
            // round's figures.
            rest -= item.Size[main] - item.Basis;
        }
        // Each further round needs a newly frozen item, so the loop ends even if rounding leaves a
        // violation.
        if (!froze) return;
    }
}

// Returns the height of the content, for rows and columns alike. With `place`, it also positions
// all displayed parts, for which both entries of `room.Size` must be known.
float FlexLayout::Arrange(Element& e, const Room& room, bool place) {
    const Resolved& s = e._style;
    const int main = IsRow(s) ? 0 : 1, cross = 1 - main;
    const bool wraps = s.FlexWrap != FlexWrap::NoWrap;
    // The items of outer calls lie below this index and mustn't be touched.
    const size_t first = _items.size();
    bool absolute = false;

    for (size_t i = 0; i < e._parts.size(); ++i) {
        Element& part = *e._parts[i];
        if (!part.IsDisplayed()) {
            // `Refresh` ignores clean elements. Resetting a hidden part makes sure that its
            // content is arranged when it is displayed again.
            part._dirtyLayout = true;
            Refresh(part);
        } else if (part._style.Position == Position::Absolute) {
            absolute = true;
        } else {
            const Item item = MakeItem(e, part, main, room);
            _items.push_back(item);
        }
    }

    std::vector<Line> more;  // only used if there is more than one
    Line only{first, _items.size(), 0};
    if (wraps && !std::isnan(room.Size[main])) {
        float length = 0;
        size_t begin = first;
        for (size_t i = first; i < _items.size(); ++i) {
            const Item& item = _items[i];
            const float outer = item.Size[main] + item.Before[main] + item.After[main];
            // The first item of a line stays even if it is too long, so no line is empty. The
            // tolerance keeps rounding from breaking a line that just fits. In a room of 100, the
            // third item of 40 starts a new line.
            if (i > begin && length + outer > room.Size[main] + 1e-3f) {
                more.push_back({begin, i, 0});
                begin = i;
                length = 0;
            }
            length += outer;
        }
        if (!more.empty()) more.push_back({begin, _items.size(), 0});
    }
    const std::span<Line> lines = more.empty() ? std::span(&only, 1) : std::span(more);

    float longest = 0, thickness = 0;
    for (Line& line : lines) {
        // Without a known length, as when measuring a column, the items keep the sizes from
        // `MakeItem`.
        if (!std::isnan(room.Size[main])) Flex(line.Begin, line.End, main, room);
        float length = 0;
        for (size_t i = line.Begin; i < line.End; ++i) {
            // This happens in rows, where the height could not be measured before `Flex` had
            // settled the width.
            if (std::isnan(_items[i].Size[cross])) {
                const float height = HeightAt(*_items[i].Is, _items[i].Size[0], room.Size[0]);
                _items[i].Size[1] = Clamp(height, _items[i].Min[1], _items[i].Max[1]);
            }
            const Item& item = _items[i];
            line.Cross =
                std::max(line.Cross, item.Size[cross] + item.Before[cross] + item.After[cross]);
            length += item.Size[main] + item.Before[main] + item.After[main];
        }
        longest = std::max(longest, length);
        thickness += line.Cross;
    }

    if (place) {
        const float rest = room.Size[cross] - thickness;
        float at = 0;
        if (!wraps) {
            // A single line without wrapping fills the container even if its items are thinner or
            // thicker. `lines` refers to `only` in this case.
            only.Cross = room.Size[cross];
        } else if (s.AlignContent == Align::Stretch) {
            // Spare room goes to all lines equally, but lines that are too thick aren't made
            // thinner.
            for (Line& line : lines) line.Cross += std::max(0.f, rest) / lines.size();
        } else if (s.AlignContent != Align::FlexStart && s.AlignContent != Align::Auto) {
            at = s.AlignContent == Align::Center ? rest / 2 : rest;
        }
        for (const Line& line : lines) {
            const bool back = s.FlexWrap == FlexWrap::WrapReverse;
            // In reverse, the lines are stacked from the far side: in a room of 100, two lines of
            // 30 start at 70 and 40.
            PlaceLine(e, line, main, room, back ? room.Size[cross] - at - line.Cross : at);
            at += line.Cross;
        }
        for (size_t i = 0; absolute && i < e._parts.size(); ++i) {
            Element& part = *e._parts[i];
            if (!part.IsDisplayed() || part._style.Position != Position::Absolute) continue;
            PlaceAbsolute(e, part, room);
        }
    }
    _items.resize(first);
    return main == 0 ? thickness : longest;
}

// Places the items of one line and, through `SetPlace`, their content. `crossAt` is where the line
// starts across the main axis, without the container's edge.
void FlexLayout::PlaceLine(Element& e, const Line& line, int main, const Room& room,
                           float crossAt) {
    const Resolved& s = e._style;
    const int cross = 1 - main;
    const bool reverse = IsReverse(s);
    float rest = room.Size[main];
    int autos = 0;
    for (size_t i = line.Begin; i < line.End; ++i) {
        Item& item = _items[i];
        if (reverse) {
            // Positions are counted from the start of the main axis, which is the right or bottom
            // side here. The margins must be swapped to match.
            std::swap(item.Before[main], item.After[main]);
            std::swap(item.AutoBefore[main], item.AutoAfter[main]);
        }
        rest -= item.Size[main] + item.Before[main] + item.After[main];
        autos += item.AutoBefore[main] + item.AutoAfter[main];
    }
    const float count = static_cast<float>(line.End - line.Begin);
    // Automatic margins share the free space before `JustifyContent` is considered. If they get
    // any, nothing remains for it.
    const float share = autos && rest > 0 ? rest / autos : 0;
    // The spacing modes never overlap items that don't fit. The modes that use `rest` directly can
    // shift them past the start.
    const float spread = std::max(0.f, rest);
    float at = 0, gap = 0;
    if (!share) {
        switch (s.JustifyContent) {
            case Justify::FlexStart:
                break;
            case Justify::Center:
                at = rest / 2;
                break;
            case Justify::FlexEnd:
                at = rest;
                break;
            case Justify::SpaceBetween:
                gap = count > 1 ? spread / (count - 1) : 0;
                break;
            case Justify::SpaceAround:
                // With 60 to spare and three items, this leaves 10 at the ends and 20 between the
                // items. `SpaceEvenly` leaves 15 everywhere.
                gap = spread / count;
                at = gap / 2;
                break;
            case Justify::SpaceEvenly:
                at = gap = spread / (count + 1);
                break;
        }
    }
    for (size_t i = line.Begin; i < line.End; ++i) {
        const Item item = _items[i];  // a copy, because the list grows below
        const Resolved& own = item.Is->_style;
        const float across = line.Cross - item.Before[cross] - item.After[cross];
        float size[2] = {item.Size[0], item.Size[1]};
        float place[2];
        at += item.Before[main] + (item.AutoBefore[main] ? share : 0);
        place[main] = reverse ? room.Size[main] - at - size[main] : at;
        at += size[main] + item.After[main] + (item.AutoAfter[main] ? share : 0) + gap;

        place[cross] = crossAt + item.Before[cross];
        const bool stretched = item.Aligned == Align::Stretch && SizeOf(own, cross).IsAuto();
        // Now the thickness is known for wrapped lines, too. Limits still apply, so a stretched
        // item may be thinner than its line.
        if (stretched) size[cross] = Clamp(across, item.Min[cross], item.Max[cross]);
        const float slack = across - size[cross];
        if (item.AutoBefore[cross] || item.AutoAfter[cross]) {
            const float most = std::max(0.f, slack);
            // A margin before the item takes all of the slack, or half if the one after it is
            // automatic as well. If only the latter is automatic, the item stays at the start.
            if (item.AutoBefore[cross]) place[cross] += item.AutoAfter[cross] ? most / 2 : most;
        } else if (item.Aligned == Align::Center) {
            place[cross] += slack / 2;
        } else if ((item.Aligned == Align::FlexEnd) != (s.FlexWrap == FlexWrap::WrapReverse)) {
            place[cross] += slack;
        }

        for (int axis = 0; axis < 2; ++axis) {
            const float ahead = Sized(axis ? own.Top : own.Left, room.Whole[axis]);
            const float behind = Sized(axis ? own.Bottom : own.Right, room.Whole[axis]);
            // Insets shift the item without affecting the others. Left and top win, and a right
            // inset of 5 alone moves it by -5. The container's edge makes the position relative to
            // its outer corner.
            place[axis] += e._state.Edge.Before[axis] + Or(ahead, -Or(behind, 0));
        }
        // Tells whether percentages of this height can be resolved by the item's own parts. In a
        // row, stretching makes the height definite; in a column, a definite container or a fixed
        // basis does.
        const bool definite =
            !std::isnan(SizeOf(own, 1, room.Whole[1])) ||
            (main == 0 ? stretched
                       : !std::isnan(room.Whole[1]) || !std::isnan(Sized(own.FlexBasis, Unknown)));
        SetPlace(*item.Is, {place[0], place[1], size[0], size[1]}, room.Size[0], definite);
    }
}

// Places a part that takes no space among the others. The horizontal axis comes first, since the
// height may depend on the resulting width.
void FlexLayout::PlaceAbsolute(Element& e, Element& part, const Room& room) {
    const Resolved& s = part._style;
    const Resolved& outer = e._style;
    const int main = IsRow(outer) ? 0 : 1;
    const Edges& around = e._state.Edge;
    const float border[2] = {outer.BorderLeftWidth, outer.BorderTopWidth};
    const float borders[2] = {border[0] + outer.BorderRightWidth,
                              border[1] + outer.BorderBottomWidth};
    const Length* margins[4] = {&s.MarginLeft, &s.MarginTop, &s.MarginRight, &s.MarginBottom};
    const Length* insets[4] = {&s.Left, &s.Top, &s.Right, &s.Bottom};
    float size[2], place[2], width = 0;
    bool definite = false;
    for (int axis = 0; axis < 2; ++axis) {
        // Insets and percentages refer to the container without its border.
        const float whole = room.Size[axis] + around.Sum(axis) - borders[axis];
        // Kept for the second pass, because vertical margins and padding also refer to the width.
        if (axis == 0) width = whole;
        float ahead = Sized(*insets[axis], whole), behind = Sized(*insets[axis + 2], whole);
        const float before = margins[axis]->Of(width), after = margins[axis + 2]->Of(width);
        const bool pinned = !std::isnan(ahead) && !std::isnan(behind);
        if (std::isnan(ahead) && std::isnan(behind)) {
            // Without insets, it is placed as if it were the only child.
            const Align align = AlignOf(outer, s);
            const bool centred = axis == main ? outer.JustifyContent == Justify::Center ||
                                                    outer.JustifyContent == Justify::SpaceAround ||
                                                    outer.JustifyContent == Justify::SpaceEvenly
                                              : align == Align::Center;
            const bool atEnd =
                axis == main
                    ? (outer.JustifyContent == Justify::FlexEnd) != IsReverse(outer)
                    : (align == Align::FlexEnd) != (outer.FlexWrap == FlexWrap::WrapReverse);
            // The container's padding serves as the inset here, so the part starts or ends at the
            // content area. A centred part keeps both insets unknown and is handled by the last
            // case below.
            if (!centred) {
                (atEnd ? behind : ahead) = atEnd
                                               ? around.After[axis] - (borders[axis] - border[axis])
                                               : around.Before[axis] - border[axis];
            }
        }
        const float between = whole - Or(ahead, 0) - Or(behind, 0) - before - after;

        const float edge = EdgesOf(s, width).Sum(axis);
        size[axis] = SizeOf(s, axis, whole);
        // Both passes assign this, so the vertical one decides in the end.
        definite = pinned || !std::isnan(size[axis]);
        // Two insets determine an automatic size: 10 on both sides of 100 leave 80.
        if (pinned && std::isnan(size[axis])) size[axis] = between;
        if (std::isnan(size[axis])) {
            size[axis] = axis == 0 ? FitWidth(part, std::max(0.f, between), edge)
                                   : HeightAt(part, size[0], width);
        }
        size[axis] =
            Clamp(size[axis], std::max(MinOf(s, axis, whole), edge), MaxOf(s, axis, whole));

        const float slack = between - size[axis];
        if (!std::isnan(ahead)) {
            place[axis] = border[axis] + ahead + before;
            if (pinned && margins[axis]->IsAuto()) {
                // Free space between two insets goes to automatic margins. With 60 to spare, two
                // of them move the part by 30, and one before it by 60.
                place[axis] += std::max(0.f, margins[axis + 2]->IsAuto() ? slack / 2 : slack);
            }
        } else if (!std::isnan(behind)) {
            // Puts the part's end at the far inset: the slack is what remains in front of it.
            place[axis] = border[axis] + before + slack;
        } else {
            place[axis] =
                around.Before[axis] + before + (room.Size[axis] - size[axis] - before - after) / 2;
        }
    }
    SetPlace(part, {place[0], place[1], size[0], size[1]}, width, definite);
}

// Stores the part's place, relative to its container's outer corner, and arranges its content if
// necessary. A part that merely moves keeps the layout of its content.
void FlexLayout::SetPlace(Element& part, const Rect& place, float outerWidth, bool definiteHeight) {
    Refresh(part);
    // Events wait until the layout is complete. The list holds the element alive until then, and
    // may contain it twice, which `Update` filters out.
    if (part._handlers && part._reported != place) _moved.push_back(part.shared_from_this());
    LayoutState& state = part._state;
    const Edges edge = EdgesOf(part._style, outerWidth);
    const bool changed = part._layout.Size() != place.Size() || state.Edge != edge;
    // The content also depends on the edges, and on whether percentages of the height can be
    // resolved. `Placed` is false if the part was dirty.
    if (changed || !state.Placed || state.DefiniteHeight != definiteHeight) {
        state.Edge = edge;
        state.DefiniteHeight = definiteHeight;
        Settle(part, place.Size());
    }
    if (changed) part.Repaint();
    if (part._layout != place) {
        part._layout = place;
        part.MarkPlaced();
    }
    // Without handlers, the place counts as reported. A handler that is added later hears only of
    // changes after that.
    if (!part._handlers) part._reported = place;
}

// Arranges the content for an outer size. `Edge` and `DefiniteHeight` must have been set before.
void FlexLayout::Settle(Element& e, Vector2 size) {
    LayoutState& state = e._state;
    state.Placed = true;
    const float width = std::max(0.f, size.x - state.Edge.Sum(0));
    const float height = std::max(0.f, size.y - state.Edge.Sum(1));
    // An indefinite height is still used to align the parts, but not for their percentages.
    Arrange(e, {{width, height}, {width, state.DefiniteHeight ? height : Unknown}}, true);
}

// True if changes to the content can't affect the size: the element is outside the flow, and each
// axis has a set size or two insets. It must have been placed before, as `Update` reuses its
// current size.
bool FlexLayout::KeepsItsSize(const Element& e) {
    const Resolved& s = e._style;
    const auto isKnown = [](const Length& size, const Length& ahead, const Length& behind) {
        return !size.IsAuto() || (!ahead.IsAuto() && !behind.IsAuto());
    };
    return s.Position == Position::Absolute && e._state.Placed && IsPlaced(e._layout) &&
           isKnown(s.Width, s.Left, s.Right) && isKnown(s.Height, s.Top, s.Bottom);
}

// Returns whether a layout was done. The root's width and height are used as plain numbers, so
// they must be set.
bool FlexLayout::Update(Element& root, const std::vector<std::weak_ptr<Element>>& unsettled) {
    if (!root._dirtyLayout && unsettled.empty()) return false;
    FlexLayout layout;
    if (root._dirtyLayout) {
        layout.SetPlace(root, {0, 0, root._style.Width.Value, root._style.Height.Value}, 0, true);
    }
    for (const std::weak_ptr<Element>& weak : unsettled) {
        const ElementPtr element = weak.lock();
        // The pass from the root may have settled the element already, which cleared its flag.
        if (!element || element->GetPanel() != root.GetPanel() || !element->_dirtyLayout) continue;
        // Skip elements that were removed and added again where nothing is displayed.
        if (!IsPlaced(element->_layout)) continue;
        // Its own place stays valid, so only the content is arranged, in the current size.
        layout.Refresh(*element);
        layout.Settle(*element, element->_layout.Size());
    }
    for (const ElementPtr& element : layout._moved) {
        // A handler may have removed the element or changed its layout.
        if (!IsPlaced(element->_layout) || element->_layout == element->_reported) continue;
        GeometryEvent event;
        event.Old = element->_reported;
        // Recorded before sending, so that a second entry for the same element doesn't send the
        // same change again.
        event.New = element->_reported = element->_layout;
        // An exception from one element's handlers mustn't keep the others from being told.
        try {
            element->Send(event);
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "a geometry handler");
        }
    }
    return true;
}

}  // namespace toolkit
