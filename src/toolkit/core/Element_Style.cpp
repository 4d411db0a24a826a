/*
 * Keeps an element's inline styles and turns changes of style, class or state into the least work
 * that they need: a new cascade, layout, painting or placement. `Style::Set` stores a declaration,
 * writes it into the element's resolved style at once and lets `StyleChanged` choose the work by
 * the property's group. `MarkStyle` and `MarkForLayout` flag the element and its ancestors, so
 * that a later pass finds the way down from the root. The remaining methods read the results of
 * styling and layout, up to the transform into panel coordinates.
 */
#include <algorithm>
#include <cassert>

#include "base/MainThread.h"
#include "toolkit/core/Cascade.h"
#include "toolkit/core/Convert.h"
#include "toolkit/core/Element.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/FlexLayout.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/Drawing.h"

namespace toolkit {

namespace {

// The last property of each group.
constexpr StyleProperty LastText = StyleProperty::WhiteSpace;
// `StyleChanged` compares properties with these limits, so the order of the enumeration matters:
// text, ink, box and paint properties, then those that only affect the placement. A property that
// is moved to another group causes different work.
constexpr StyleProperty LastInk = StyleProperty::Visibility;
constexpr StyleProperty LastBox = StyleProperty::Overflow;
constexpr StyleProperty LastPaint = StyleProperty::BottomLeftRadius;

}  // namespace

// The macro makes one case for each property, which converts the declared value to the type of the
// field in `Resolved`.
void Apply(const Declaration& declaration, Resolved& style) {
    switch (declaration.Property) {
#define TOOLKIT_APPLY(type, name, sheetName, initial)      \
    case StyleProperty::name:                              \
        style.name = Style::From<type>(declaration.Value); \
        break;
        TOOLKIT_ALL_STYLES(TOOLKIT_APPLY)
#undef TOOLKIT_APPLY
        case StyleProperty::Count:
            break;
    }
}

StyleValue ValueOf(const Resolved& style, StyleProperty property) {
    switch (property) {
#define TOOLKIT_READ(type, name, sheetName, initial) \
    case StyleProperty::name:                        \
        return Style::To(style.name);
        TOOLKIT_ALL_STYLES(TOOLKIT_READ)
#undef TOOLKIT_READ
        case StyleProperty::Count:
            break;
    }
    return 0;
}

// The pointer leads into `_set`, so it is valid until a declaration is added or dropped.
const StyleValue* Style::Find(StyleProperty property) const {
    for (const Declaration& declaration : _set) {
        if (declaration.Property == property) return &declaration.Value;
    }
    return nullptr;
}

void Style::Set(StyleProperty property, StyleValue value) {
    auto* found = const_cast<StyleValue*>(Find(property));
    if (!found) {
        found = &_set.emplace_back(Declaration{property, std::move(value)}).Value;
    } else if (*found == value) {
        // An equal value causes no work, so setting the same style repeatedly is cheap.
        return;
    } else {
        *found = std::move(value);
    }
    // Must come before `StyleChanged`, which expects the resolved style to be up to date. The
    // cascade doesn't have to run for the element itself.
    Apply({property, *found}, _element->_style);
    _element->StyleChanged(property);
}

void Style::Drop(StyleProperty property) {
    if (std::erase_if(_set, [&](const Declaration& d) { return d.Property == property; })) {
        // The value that applies without this declaration isn't known here, so the element's style
        // has to be resolved again.
        _element->MarkStyle(Element::Self);
    }
}

void Style::SetMargin(std::optional<Length> all) {
    SetMarginLeft(all), SetMarginTop(all), SetMarginRight(all), SetMarginBottom(all);
}
void Style::SetPadding(std::optional<Length> all) {
    SetPaddingLeft(all), SetPaddingTop(all), SetPaddingRight(all), SetPaddingBottom(all);
}
void Style::SetInset(std::optional<Length> all) {
    SetLeft(all), SetTop(all), SetRight(all), SetBottom(all);
}
void Style::SetBorderWidth(std::optional<float> all) {
    SetBorderLeftWidth(all), SetBorderTopWidth(all), SetBorderRightWidth(all),
        SetBorderBottomWidth(all);
}
void Style::SetBorderColor(std::optional<toolkit::Color> all) {
    SetBorderLeftColor(all), SetBorderTopColor(all), SetBorderRightColor(all),
        SetBorderBottomColor(all);
}
void Style::SetBorderRadius(std::optional<Length> all) {
    SetTopLeftRadius(all), SetTopRightRadius(all), SetBottomRightRadius(all),
        SetBottomLeftRadius(all);
}

void Element::StyleChanged(StyleProperty property) {
    if (property <= LastInk) {
        // The parts may inherit these properties, so they need new styles, too.
        if (!_parts.empty()) MarkStyle(Subtree);
        // Text properties affect the size only of elements that measure their own content.
        if (property <= LastText && _measures) MarkForLayout();
        Repaint();
    } else if (property <= LastBox) {
        MarkForLayout();
        // Box properties before `Width` in the enumeration can do without an explicit repaint
        // here. If they alter the size, `FlexLayout::SetPlace` repaints.
        if (property >= StyleProperty::Width) Repaint();
    } else if (property <= LastPaint) {
        Repaint();
    } else {
        MarkPlaced();
    }
}

// Keeps the rule that all ancestors of a marked element have `Below`. The walk can therefore stop
// at the first ancestor that has it already.
void Element::MarkStyle(Dirty what) {
    assert(base::MainThread::IsCurrent());
    if (!_panel || (_dirtyStyle & what)) return;
    _dirtyStyle |= what;
    for (Element* e = _parent; e && !(e->_dirtyStyle & Below); e = e->_parent) {
        e->_dirtyStyle |= Below;
    }
}

void Element::ClassChanged(Atom name) {
    if (!_panel) return;
    // The cascade knows how far rules with this class reach. If there are none, nothing has to be
    // resolved again.
    const Reach reach = _panel->_cascade->ReachOf(name);
    if (reach != Reach::None) MarkStyle(reach == Reach::Subtree ? Subtree : Self);
}

// The state is stored even without a panel, but styles are marked only within one.
void Element::SetState(State state, bool on) {
    if (((_states & state) != 0) == on) return;
    _states = on ? _states | state : _states & ~state;
    if (!_panel) return;
    const Reach reach = _panel->_cascade->ReachOfState(state);
    if (reach != Reach::None) MarkStyle(reach == Reach::Subtree ? Subtree : Self);
}

template <>
std::optional<std::string> Element::CustomStyle(Atom name) const {
    for (const auto& [key, value] : _custom) {
        if (key == name) return value;
    }
    return std::nullopt;
}

template <>
std::optional<float> Element::CustomStyle(Atom name) const {
    auto text = CustomStyle<std::string>(name);
    // "12px" and "12" both give 12.
    if (text && text->ends_with("px")) text->resize(text->size() - 2);
    return text ? ConvertTo<float>(*text) : std::nullopt;
}

template <>
std::optional<Color> Element::CustomStyle(Atom name) const {
    const auto text = CustomStyle<std::string>(name);
    return text ? ConvertTo<Color>(*text) : std::nullopt;
}

const std::vector<StyleSheetPtr>& Element::StyleSheets() const {
    // A shared empty list, so that reading doesn't allocate `Rare`.
    static const std::vector<StyleSheetPtr> none;
    return _rare ? _rare->Sheets : none;
}

void Element::AddStyleSheet(StyleSheetPtr sheet) {
    auto& sheets = GetRare().Sheets;
    if (std::find(sheets.begin(), sheets.end(), sheet) != sheets.end()) return;
    sheets.push_back(std::move(sheet));
    // The rules of a sheet can match descendants as well.
    MarkStyle(Subtree);
}

// Percentages refer to the element's own size: 50% of a width of 80 is 40.
Vector3 Element::TransformPosition() const {
    const Translation& t = _style.Translate;
    return {t.x.Of(_layout.width), t.y.Of(_layout.height), t.z};
}

void Element::SetTransformPosition(Vector3 position) {
    _inline.SetTranslate(Translation{position.x, position.y, position.z});
}

// In the element's own coordinates. With a width of 100 and edges of 10 on both sides, x is 10 and
// the width 80. Edges wider than the element leave a width of 0, not a negative one.
Rect Element::ContentRect() const {
    const LayoutState::Edges& edge = _state.Edge;
    return {edge.Before[0], edge.Before[1], std::max(0.f, _layout.width - edge.Sum(0)),
            std::max(0.f, _layout.height - edge.Sum(1))};
}

// Sizes and insets come from the last layout, so they are actual distances even if the style says
// "auto". Other lengths come from the style, with percentages of the parent's content: its height
// for the limits of the height, its width for the rest. The property must hold a length or a
// number, otherwise `std::get` throws.
float Element::ResolvedLength(StyleProperty property) const {
    const Rect outer = _parent ? _parent->ContentRect() : Rect{};
    switch (property) {
        case StyleProperty::Width:
            return _layout.width;
        case StyleProperty::Height:
            return _layout.height;
        case StyleProperty::Left:
            return _layout.x;
        case StyleProperty::Top:
            return _layout.y;
        case StyleProperty::Right:
            return _parent ? _parent->_layout.width - _layout.Right() : 0;
        case StyleProperty::Bottom:
            return _parent ? _parent->_layout.height - _layout.Bottom() : 0;
        default: {
            if (!IsPlaced(_layout)) return _layout.width;
            const StyleValue value = ValueOf(_style, property);
            const auto* length = std::get_if<Length>(&value);
            const bool high =
                property == StyleProperty::MinHeight || property == StyleProperty::MaxHeight;
            return length ? length->Of(high ? outer.height : outer.width) : std::get<float>(value);
        }
    }
}

Affine Element::ToParent() const {
    const Vector3 position = TransformPosition();
    const Vector2 at{_layout.x + position.x, _layout.y + position.y};
    const Vector3& turn = _style.Rotate;
    const Vector3& scale = _style.Scale;
    // Without rotation and scaling, the origin has no effect and the trigonometry can be skipped.
    if (turn == Vector3{} && scale.x == 1 && scale.y == 1) return Affine::Move(at);

    const auto radians = [](float degrees) { return degrees * 3.14159265f / 180; };
    const float cx = std::cos(radians(turn.x)), sx = std::sin(radians(turn.x));
    const float cy = std::cos(radians(turn.y)), sy = std::sin(radians(turn.y));
    const float cz = std::cos(radians(turn.z)), sz = std::sin(radians(turn.z));
    // The rotation about z, then x, then y, projected onto the panel.
    const Affine turned{(cy * cz + sy * sx * sz) * scale.x,
                        cx * sz * scale.x,
                        (-cy * sz + sy * sx * cz) * scale.y,
                        cx * cz * scale.y,
                        0,
                        0};
    const Vector2 origin{_style.TransformOrigin.x.Of(_layout.width),
                         _style.TransformOrigin.y.Of(_layout.height)};
    // The rightmost step applies first: the origin moves to zero, the element is scaled and
    // turned, then it moves to its place. With a width of 100, an origin of 50% and a scale of 2,
    // the left edge goes from 0 to -50, -100 and finally -50, so it grows equally on both sides.
    return Affine::Move(at + origin) * turned * Affine::Move(origin * -1);
}

Affine Element::ToPanel() const {
    Affine all = ToParent();
    // Each parent's transform applies after those below it, so it is multiplied from the left.
    for (const Element* e = _parent; e; e = e->_parent) all = e->ToParent() * all;
    return all;
}

// Flags the ancestors up to one that is flagged already, or up to one whose size can't depend on
// its content. The latter is queued for `FlexLayout::Update`, and the elements above it stay
// valid. The search starts at the parent, because a change of this element's own style may alter
// its size or place even if its content can't.
void Element::MarkForLayout() {
    assert(base::MainThread::IsCurrent());
    if (!_panel) return;
    _dirtyLayout = true;
    for (Element* e = _parent; e && !e->_dirtyLayout; e = e->_parent) {
        e->_dirtyLayout = true;
        // Nothing outside of this element can change, so only its content must be laid out.
        if (FlexLayout::KeepsItsSize(*e)) return _panel->_unsettled.push_back(e->weak_from_this());
    }
}

}  // namespace toolkit
