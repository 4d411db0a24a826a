/*
 * Lays out a tree of elements by the rules of flexbox. Update places the root through SetPlace,
 * which goes down by way of Place and Arrange to PlaceLine and PlaceAbsolute, and these call
 * SetPlace for the children. To learn the sizes of children, Arrange and MakeItem call Measure,
 * which runs Arrange without placing when the child is a container itself. All containers under
 * way share the stack of items, and each element keeps its measured sizes in its own state.
 * Geometry events wait until the whole tree has its places.
 */
#include "toolkit/look/FlexLayout.h"

#include <algorithm>
#include <limits>

#include "base/Unhandled.h"

namespace toolkit {

namespace {

constexpr float Endless = std::numeric_limits<float>::infinity();
// NaN isn't equal to anything, itself included, so test for it with std::isnan. It marks sizes
// that still have to be measured or that have no reference length yet.
constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

/// "auto" and a percentage of something unknown are unknown.
float Sized(const Length& length, float whole) { return length.Of(whole, Unknown); }

float SizeOf(const Resolved& s, int axis, float whole) {
    return Sized(axis ? s.Height : s.Width, whole);
}
float MinOf(const Resolved& s, int axis, float whole) {
    const float min = Sized(axis ? s.MinHeight : s.MinWidth, whole);
    return std::isnan(min) ? 0 : min;
}
float MaxOf(const Resolved& s, int axis, float whole) {
    const float max = Sized(axis ? s.MaxHeight : s.MaxWidth, whole);
    return std::isnan(max) ? Endless : max;
}
/// The lower limit wins.
float Clamp(float value, float min, float max) { return std::max(min, std::min(value, max)); }

bool IsRow(const Resolved& s) {
    return s.FlexDirection == FlexDirection::Row || s.FlexDirection == FlexDirection::RowReverse;
}
bool IsReverse(const Resolved& s) {
    return s.FlexDirection == FlexDirection::ColumnReverse ||
           s.FlexDirection == FlexDirection::RowReverse;
}

}  // namespace

// Has to run before anything reads the edges or the kept sizes in the state. Padding can be a
// share of the outer width, so the edges may change although the element itself didn't; then its
// measured sizes and its placement no longer hold and are dropped, just as after a change of its
// own.
void FlexLayout::Prepare(Element& e, float outerWidth) {
    const Resolved& s = e._style;
    LayoutState& state = e._state;
    const float before[2] = {s.BorderLeftWidth + s.PaddingLeft.Of(outerWidth),
                             s.BorderTopWidth + s.PaddingTop.Of(outerWidth)};
    const float after[2] = {s.BorderRightWidth + s.PaddingRight.Of(outerWidth),
                            s.BorderBottomWidth + s.PaddingBottom.Of(outerWidth)};
    if (e._dirtyLayout || !std::equal(before, before + 2, state.Before) ||
        !std::equal(after, after + 2, state.After)) {
        e._dirtyLayout = false;
        state.Count = state.Next = 0;
        state.Placed = false;
        std::copy(before, before + 2, state.Before);
        std::copy(after, after + 2, state.After);
    }
}

FlexLayout::Size FlexLayout::Measure(Element& e, Limit x, Limit y, float outerWidth) {
    Prepare(e, outerWidth);
    // With both axes fixed there is nothing to find out, so the content isn't looked at. Prepare
    // still had to run, because it takes note of a change.
    if (x.Exact && y.Exact) return {{x.Value, y.Value}};
    LayoutState& state = e._state;
    // An earlier result counts only if both limits and both kinds of limit are the same: "exactly
    // 100" and "at most 100" can give different sizes.
    for (int i = 0; i < state.Count; ++i) {
        const LayoutState::Measured& known = state.Known[i];
        if (known.Limit[0] == x.Value && known.Limit[1] == y.Value && known.Exact[0] == x.Exact &&
            known.Exact[1] == y.Exact) {
            return {{known.Size[0], known.Size[1]}};
        }
    }

    Size size;
    if (e._measures && e._parts.empty()) {
        // The element measures only its content, so border and padding come off the room first and
        // are added to the result. On an axis that isn't exact, the sum is capped at the limit.
        const float edge[2] = {state.Before[0] + state.After[0], state.Before[1] + state.After[1]};
        const Vector2 content =
            e.Measure({std::max(0.f, x.Value - edge[0]), std::max(0.f, y.Value - edge[1])});
        size = {{x.Exact ? x.Value : std::min(content.x + edge[0], x.Value),
                 y.Exact ? y.Value : std::min(content.y + edge[1], y.Value)}};
    } else {
        size = Arrange(e, x, y, false);
    }
    // The kept sizes form a ring in which the oldest is overwritten. When Next returns to 0 the
    // ring has just been filled, so Count becomes its full length, and the maximum keeps it there
    // while Next starts over.
    state.Known[state.Next] = {{x.Value, y.Value}, {x.Exact, y.Exact}, {size.Of[0], size.Of[1]}};
    state.Next = (state.Next + 1) % std::size(state.Known);
    state.Count = std::max<uint8_t>(state.Count, state.Next ? state.Next : std::size(state.Known));
    return size;
}

void FlexLayout::Place(Element& e, float width, float height, float outerWidth) {
    Prepare(e, outerWidth);
    // Skips the whole subtree if it was already arranged at this size. This relies on Prepare
    // having reset Placed after a change, and on SetPlace storing the new layout only after this
    // call, so that the old size is still there to compare with.
    if (e._state.Placed && e._layout.width == width && e._layout.height == height) return;
    e._state.Placed = true;
    Arrange(e, {width, true}, {height, true}, true);
}

FlexLayout::Item FlexLayout::MakeItem(Element& container, Element& part, int main,
                                      const Limit (&inner)[2]) {
    const Resolved& s = part._style;
    const int cross = 1 - main;
    // Percentages need a fixed length to refer to. If the container is still looking for its size
    // on an axis, they stay unknown there.
    const float whole[2] = {inner[0].Exact ? inner[0].Value : Unknown,
                            inner[1].Exact ? inner[1].Value : Unknown};
    // Margins on all four sides refer to the width, the vertical ones too. An unlimited width
    // counts as 0, which keeps infinity out of the sums.
    const float width = std::isinf(inner[0].Value) ? 0 : inner[0].Value;
    const Length* margins[4] = {&s.MarginLeft, &s.MarginTop, &s.MarginRight, &s.MarginBottom};
    Item item{};
    item.Is = &part;
    for (int axis = 0; axis < 2; ++axis) {
        item.Before[axis] = margins[axis]->Of(width);
        item.After[axis] = margins[axis + 2]->Of(width);
        item.AutoBefore[axis] = margins[axis]->IsAuto();
        item.AutoAfter[axis] = margins[axis + 2]->IsAuto();
    }
    item.Aligned = s.AlignSelf == Align::Auto ? container._style.AlignItems : s.AlignSelf;
    // Auto margins across the main axis take the free space themselves, so the item must not be
    // stretched; PlaceLine shares out that space.
    if (item.AutoBefore[cross] || item.AutoAfter[cross]) item.Aligned = Align::FlexStart;

    // Its size across the main axis, as far as it is known by now.
    const float room = std::max(0.f, inner[cross].Value - item.Before[cross] - item.After[cross]);
    const float minCross = MinOf(s, cross, whole[cross]), maxCross = MaxOf(s, cross, whole[cross]);
    float across = SizeOf(s, cross, whole[cross]);
    // Stretching can be settled this early only in a single line with a fixed thickness. Otherwise
    // the thickness depends on the items, and PlaceLine stretches them once it is known.
    if (std::isnan(across) && item.Aligned == Align::Stretch && inner[cross].Exact &&
        container._style.FlexWrap == FlexWrap::NoWrap) {
        across = room;
    }
    item.Size[cross] = std::isnan(across) ? Unknown : Clamp(across, minCross, maxCross);

    item.Min = MinOf(s, main, whole[main]);
    item.Max = MaxOf(s, main, whole[main]);
    // A basis is a share of a known length; a container that fits its content has none.
    item.Basis = s.FlexBasis.IsAuto() || !inner[main].Exact ? SizeOf(s, main, whole[main])
                                                            : Sized(s.FlexBasis, whole[main]);
    if (std::isnan(item.Basis)) {
        // Without a basis the content decides: it is measured with endless room along the main
        // axis. Across it, the size is exact if it is known and otherwise at most the room within
        // the item's own limits.
        const Limit along{Endless, false};
        const Limit other = std::isnan(item.Size[cross])
                                ? Limit{Clamp(room, minCross, maxCross), false}
                                : Limit{item.Size[cross], true};
        item.Basis = main == 0 ? Measure(part, along, other, width).Of[0]
                               : Measure(part, other, along, width).Of[1];
    }
    // The size respects the limits, but Basis stays as it was, because Flex shares out space
    // starting from the unlimited value.
    item.Size[main] = Clamp(item.Basis, item.Min, item.Max);
    return item;
}

void FlexLayout::Flex(size_t begin, size_t end, int main, float room) {
    float used = 0;
    for (size_t i = begin; i < end; ++i) {
        Item& item = _items[i];
        room -= item.Before[main] + item.After[main];
        used += item.Size[main];
        item.Frozen = false;
    }
    // Whether the line grows or shrinks is decided once, from the limited sizes, and holds for all
    // rounds. Shrinking is weighted by the basis: with bases of 100 and 300, equal shrink factors
    // and room for 300, the missing 100 is split into 25 and 75, which leaves 75 and 225.
    const bool grows = used < room;
    const auto factor = [&](const Item& item) {
        const Resolved& s = item.Is->_style;
        return grows ? s.FlexGrow : s.FlexShrink * item.Basis;
    };
    // Items that reach a limit keep it, and the others share the rest anew.
    while (true) {
        // Each round starts again from the bases of the items that aren't frozen. With room for
        // 300 and three items of basis 0 and grow factor 1, each wants 100. If the first may have
        // only 50, it is frozen there, and the next round gives the others (300 - 50) / 2 = 125
        // each.
        float rest = room, factors = 0, growing = 0;
        for (size_t i = begin; i < end; ++i) {
            const Item& item = _items[i];
            rest -= item.Frozen ? item.Size[main] : item.Basis;
            if (item.Frozen) continue;
            factors += factor(item);
            growing += item.Is->_style.FlexGrow;
        }
        if (factors <= 0) return;
        // Grow factors that add up to less than 1 take only that share of the space. A single item
        // with factor 0.5 and 100 left grows by 50.
        if (grows && growing < 1) rest *= growing;
        float violation = 0;
        for (size_t i = begin; i < end; ++i) {
            Item& item = _items[i];
            if (item.Frozen) continue;
            const float wanted = item.Basis + rest * factor(item) / factors;
            item.Size[main] = Clamp(wanted, item.Min, item.Max);
            violation += item.Size[main] - wanted;
        }
        if (std::abs(violation) < 1e-3f) return;
        bool froze = false;
        for (size_t i = begin; i < end; ++i) {
            Item& item = _items[i];
            if (item.Frozen) continue;
            const float wanted = item.Basis + rest * factor(item) / factors;
            const float off = item.Size[main] - wanted;
            // If the limits added more than they took away, the items raised to their minimum are
            // frozen, otherwise those cut to their maximum. The rest may still change in the next
            // round. Each further round needs at least one newly frozen item, so the loop ends.
            if (violation > 0 ? off > 0 : off < 0) item.Frozen = froze = true;
        }
        if (!froze) return;
    }
}

FlexLayout::Size FlexLayout::Arrange(Element& e, Limit x, Limit y, bool place) {
    const Resolved& s = e._style;
    const LayoutState& state = e._state;
    const float edge[2] = {state.Before[0] + state.After[0], state.Before[1] + state.After[1]};
    const Limit inner[2] = {{std::max(0.f, x.Value - edge[0]), x.Exact},
                            {std::max(0.f, y.Value - edge[1]), y.Exact}};
    const int main = IsRow(s) ? 0 : 1, cross = 1 - main;
    const bool wraps = s.FlexWrap != FlexWrap::NoWrap;
    // The items of this container start here, on top of those of the containers around it. Nested
    // calls add theirs behind and remove them before they return, so indices stay valid, but
    // references into the list may not, since it can be reallocated.
    const size_t first = _items.size();
    bool absolute = false;

    for (size_t i = 0; i < e._parts.size(); ++i) {
        Element& part = *e._parts[i];
        if (!part.IsDisplayed()) {
            // A hidden part takes no room. Its kept sizes and placement are forgotten, so it is
            // laid out afresh when it is displayed again.
            part._dirtyLayout = false;
            part._state.Placed = false;
            part._state.Count = 0;
        } else if (part._style.Position == Position::Absolute) {
            absolute = true;
        } else {
            const Item item = MakeItem(e, part, main, inner);
            _items.push_back(item);
        }
    }

    // Lines, and the container's length along them.
    std::vector<Line> more;  // most have one
    Line only{first, _items.size(), 0};
    float longest = 0, length = 0;
    size_t begin = first;
    for (size_t i = first; i < _items.size(); ++i) {
        const Item& item = _items[i];
        const float outer = item.Size[main] + item.Before[main] + item.After[main];
        // A line has at least one item, even one that is too long for it, and the small tolerance
        // keeps rounding from breaking a line that just fits. With room for 100 and three items of
        // 40, the third would reach 120 and starts a second line.
        if (wraps && i > begin && length + outer > inner[main].Value + 1e-3f) {
            more.push_back({begin, i, 0});
            begin = i;
            length = 0;
        }
        length += outer;
        longest = std::max(longest, length);
    }
    if (!more.empty()) more.push_back({begin, _items.size(), 0});
    const std::span<Line> lines = more.empty() ? std::span(&only, 1) : std::span(more);
    float size[2];
    size[main] = inner[main].Exact ? inner[main].Value : std::min(longest, inner[main].Value);

    float thickness = 0;
    for (Line& line : lines) {
        // Lengths must be final before thicknesses are measured, because the height of wrapped
        // text, for example, depends on its width.
        Flex(line.Begin, line.End, main, size[main]);
        float along = 0;
        for (size_t i = line.Begin; i < line.End; ++i) {
            const float before = _items[i].Before[cross], after = _items[i].After[cross];
            if (std::isnan(_items[i].Size[cross])) {
                Element& part = *_items[i].Is;
                const float whole = inner[cross].Exact ? inner[cross].Value : Unknown;
                const float min = MinOf(part._style, cross, whole);
                const float max = MaxOf(part._style, cross, whole);
                // The item now has its final length, so only its thickness is open. Measuring may
                // grow the list of items, which is why the entry is looked up again by index
                // afterwards.
                const Limit along{_items[i].Size[main], true};
                const Limit room{std::min(std::max(0.f, inner[cross].Value - before - after), max),
                                 false};
                const float width = std::isinf(inner[0].Value) ? 0 : inner[0].Value;
                const Size measured = main == 0 ? Measure(part, along, room, width)
                                                : Measure(part, room, along, width);
                _items[i].Size[cross] = Clamp(measured.Of[cross], min, max);
            }
            line.Cross = std::max(line.Cross, _items[i].Size[cross] + before + after);
            along += _items[i].Size[main] + _items[i].Before[main] + _items[i].After[main];
        }
        // Flexing has changed the lengths, so the first line replaces the earlier maximum instead
        // of being compared with it.
        longest = &line == &lines.front() ? along : std::max(longest, along);
        thickness += line.Cross;
    }
    // What can't become smaller makes the container larger than its room.
    if (!inner[main].Exact) size[main] = std::max(size[main], longest);
    size[cross] = inner[cross].Exact ? inner[cross].Value : thickness;

    if (place) {
        float rest = size[cross] - thickness;
        float at = 0;
        // The only line of a container that doesn't wrap always fills it across, whatever its
        // items need. This is what alignment and stretching in PlaceLine refer to.
        if (!wraps) {
            only.Cross = size[cross];
        } else if (s.AlignContent == Align::Stretch) {
            for (Line& line : lines) line.Cross += std::max(0.f, rest) / lines.size();
        } else if (s.AlignContent != Align::FlexStart && s.AlignContent != Align::Auto) {
            at = s.AlignContent == Align::Center ? rest / 2 : rest;
        }
        for (const Line& line : lines) {
            // Reversed wrapping mirrors the offset: in a thickness of 100, a first line of 30 lies
            // at 70 instead of 0.
            const bool back = s.FlexWrap == FlexWrap::WrapReverse;
            PlaceLine(e, line, main, size, back ? size[cross] - at - line.Cross : at);
            at += line.Cross;
        }
        // Absolute parts come last and took no part in the lines. They get the size of the border
        // box, which is exact here because only Place asks for placing.
        for (size_t i = 0; absolute && i < e._parts.size(); ++i) {
            Element& part = *e._parts[i];
            if (!part.IsDisplayed() || part._style.Position != Position::Absolute) continue;
            PlaceAbsolute(e, part, x.Value, y.Value);
        }
    }
    _items.resize(first);
    return {{x.Exact ? x.Value : size[0] + edge[0], y.Exact ? y.Value : size[1] + edge[1]}};
}

void FlexLayout::PlaceLine(Element& e, const Line& line, int main, const float (&inner)[2],
                           float crossAt) {
    const Resolved& s = e._style;
    const int cross = 1 - main;
    float rest = inner[main];
    int autos = 0;
    for (size_t i = line.Begin; i < line.End; ++i) {
        const Item& item = _items[i];
        rest -= item.Size[main] + item.Before[main] + item.After[main];
        autos += item.AutoBefore[main] + item.AutoAfter[main];
    }
    const float count = static_cast<float>(line.End - line.Begin);
    // Auto margins along the line share the free space evenly, and then JustifyContent has no
    // effect. With 60 left and two auto margins, each gets 30; if the items overflow, they get
    // nothing.
    const float share = autos && rest > 0 ? rest / autos : 0;
    const float spread = std::max(0.f, rest);
    float at = 0, gap = 0;
    if (!autos) {
        // Center and FlexEnd use the unlimited rest, so items that overflow stick out at both ends
        // or at the start. The spacing values use at least 0. With 60 left and three items,
        // SpaceAround leaves gaps of 20 and 10 at the ends, and SpaceEvenly leaves 15 everywhere.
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
                gap = spread / count;
                at = gap / 2;
                break;
            case Justify::SpaceEvenly:
                at = gap = spread / (count + 1);
                break;
        }
    }
    for (size_t i = line.Begin; i < line.End; ++i) {
        const Item item = _items[i];  // the list grows below
        const Resolved& own = item.Is->_style;
        const float room = line.Cross - item.Before[cross] - item.After[cross];
        float size[2] = {item.Size[0], item.Size[1]};
        float place[2];
        at += item.Before[main] + (item.AutoBefore[main] ? share : 0);
        place[main] = IsReverse(s) ? inner[main] - at - size[main] : at;
        at += size[main] + item.After[main] + (item.AutoAfter[main] ? share : 0) + gap;

        place[cross] = crossAt + item.Before[cross];
        // The thickness of the line is final now, so this also stretches items in wrapped lines
        // and in containers that fit their content. An item with a size of its own keeps it.
        if (item.Aligned == Align::Stretch && std::isnan(SizeOf(own, cross, inner[cross]))) {
            size[cross] =
                Clamp(room, MinOf(own, cross, inner[cross]), MaxOf(own, cross, inner[cross]));
        }
        const float slack = room - size[cross];
        // Auto margins on both sides center the item, one in front pushes it to the far side, and
        // one behind leaves it where it is. They never move an item that is too large.
        if (item.AutoBefore[cross] || item.AutoAfter[cross]) {
            const float most = std::max(0.f, slack);
            if (item.AutoBefore[cross]) place[cross] += item.AutoAfter[cross] ? most / 2 : most;
        } else if (item.Aligned == Align::Center) {
            place[cross] += slack / 2;
        } else if (item.Aligned == Align::FlexEnd) {
            place[cross] += slack;
        }

        // Moves the item from its place in the line without affecting its neighbours, as the line
        // has already advanced. The left or top inset wins; without it, a right inset of 10 moves
        // the item 10 to the left.
        const auto shift = [](const Length& ahead, const Length& behind, float whole) {
            return !ahead.IsAuto() ? ahead.Of(whole) : -behind.Of(whole);
        };
        place[0] += e._state.Before[0] + shift(own.Left, own.Right, inner[0]);
        place[1] += e._state.Before[1] + shift(own.Top, own.Bottom, inner[1]);
        SetPlace(*item.Is, {place[0], place[1], size[0], size[1]}, inner[0]);
    }
}

void FlexLayout::PlaceAbsolute(Element& e, Element& part, float width, float height) {
    const Resolved& s = part._style;
    const Resolved& outer = e._style;
    // Insets and percentages refer to the container without its border.
    const float begin[2] = {outer.BorderLeftWidth, outer.BorderTopWidth};
    const float whole[2] = {std::max(0.f, width - outer.BorderLeftWidth - outer.BorderRightWidth),
                            std::max(0.f, height - outer.BorderTopWidth - outer.BorderBottomWidth)};
    const float ahead[2] = {Sized(s.Left, whole[0]), Sized(s.Top, whole[1])};
    const float behind[2] = {Sized(s.Right, whole[0]), Sized(s.Bottom, whole[1])};
    const float before[2] = {s.MarginLeft.Of(whole[0]), s.MarginTop.Of(whole[0])};
    const float after[2] = {s.MarginRight.Of(whole[0]), s.MarginBottom.Of(whole[0])};

    float size[2];
    Limit limit[2];
    for (int axis = 0; axis < 2; ++axis) {
        const float min = MinOf(s, axis, whole[axis]), max = MaxOf(s, axis, whole[axis]);
        size[axis] = SizeOf(s, axis, whole[axis]);
        const float room = std::max(0.f, whole[axis] - before[axis] - after[axis] -
                                             (std::isnan(ahead[axis]) ? 0 : ahead[axis]) -
                                             (std::isnan(behind[axis]) ? 0 : behind[axis]));
        // Insets on both sides give the size if there is none: within 200, a left inset of 10 and
        // a right one of 30 leave 160, less the margins.
        if (std::isnan(size[axis]) && !std::isnan(ahead[axis]) && !std::isnan(behind[axis])) {
            size[axis] = room;
        }
        // Without a size, the width may use the room that is left, while the height is bounded
        // only by the part's own limits.
        limit[axis] = std::isnan(size[axis])
                          ? Limit{Clamp(axis == 0 ? room : Endless, min, max), false}
                          : Limit{Clamp(size[axis], min, max), true};
    }
    const Size measured = Measure(part, limit[0], limit[1], whole[0]);

    float place[2];
    const int main = IsRow(outer) ? 0 : 1;
    for (int axis = 0; axis < 2; ++axis) {
        size[axis] =
            Clamp(measured.Of[axis], MinOf(s, axis, whole[axis]), MaxOf(s, axis, whole[axis]));
        // If both insets are set, the left or top one decides the place.
        if (!std::isnan(ahead[axis])) {
            place[axis] = begin[axis] + ahead[axis] + before[axis];
            continue;
        }
        if (!std::isnan(behind[axis])) {
            place[axis] = begin[axis] + whole[axis] - behind[axis] - after[axis] - size[axis];
            continue;
        }
        // It lies where it would as the only child.
        const float room = (axis ? height : width) - e._state.Before[axis] - e._state.After[axis];
        const float slack = room - size[axis] - before[axis] - after[axis];
        const Align align = s.AlignSelf == Align::Auto ? outer.AlignItems : s.AlignSelf;
        const bool centred = axis == main ? outer.JustifyContent == Justify::Center ||
                                                outer.JustifyContent == Justify::SpaceAround ||
                                                outer.JustifyContent == Justify::SpaceEvenly
                                          : align == Align::Center;
        // A reversed direction swaps the ends: FlexEnd then means the beginning, and what isn't
        // centred otherwise lies at the end.
        const bool atEnd = axis == main
                               ? (outer.JustifyContent == Justify::FlexEnd) != IsReverse(outer)
                               : align == Align::FlexEnd;
        place[axis] = e._state.Before[axis] + before[axis] +
                      (centred ? slack / 2
                       : atEnd ? slack
                               : 0);
    }
    SetPlace(part, {place[0], place[1], size[0], size[1]}, whole[0]);
}

void FlexLayout::SetPlace(Element& part, const Rect& place, float outerWidth) {
    // The comparison is with the place last reported to handlers, not with the last layout. The
    // list holds a shared pointer, so the element survives until its event is sent.
    if (part._handlers && part._reported != place) _moved.push_back(part.shared_from_this());
    Place(part, place.width, place.height, outerWidth);
    if (part._layout != place) {
        // A new size needs new drawing commands, while a mere move keeps the drawing.
        if (part._layout.Size() != place.Size()) part.Repaint();
        part._layout = place;
        part.MarkPlaced();
    }
    // Without handlers the reported place simply follows, so a handler that is added later hears
    // only of changes from then on.
    if (!part._handlers) part._reported = place;
}

bool FlexLayout::Update(Element& root) {
    if (!root._dirtyLayout) return false;
    FlexLayout layout;
    layout.SetPlace(root, {0, 0, root._style.Width.Value, root._style.Height.Value}, 0);
    // Handlers may change the tree, so they run only after the layout is complete. The reported
    // place is updated before sending; if a handler causes another update that reports an element
    // first, the comparison skips it here.
    for (const ElementPtr& element : layout._moved) {
        // A handler may have taken it out, or put it elsewhere.
        if (!IsPlaced(element->_layout) || element->_layout == element->_reported) continue;
        GeometryEvent event;
        event.Old = element->_reported;
        event.New = element->_reported = element->_layout;
        // An exception from one handler is reported and doesn't keep the others from their events.
        try {
            element->Send(event);
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "a geometry handler");
        }
    }
    return true;
}

}  // namespace toolkit
