/*
 * Builds three kinds of button visuals on `TrovShape`: an icon button, a selector button whose
 * shadow moves with presses, and a background with random corners. The first two look up their
 * shapes in `Bind`, which also applies the values that setters have stored before. Their
 * backgrounds take colors from style sheets through one shared helper. The random background needs
 * no binding and draws its corners again at each attach.
 */
#include "ui/widgets/buttons/ShapeButtons.h"

#include "engine/math/Math.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

namespace {

constexpr PressLook ShapeIconLook{.Ground = "background",
                                  .DownSound = AudioEvents::Select,
                                  .DisabledSound = AudioEvents::NonActive};

/// Applies the colors that style sheets set for the backgrounds of buttons, now and at every
/// change.
base::Subscription FollowColors(TrovShape& shape) {
    // The handler holds a reference to the shape, so the subscription must not outlive it. Both
    // callers give it to the button that contains the shape. A color that the style sheets don't
    // set leaves the shape's present color as it is.
    return shape.On<toolkit::CustomStyleEvent>([&shape](auto&) {
        const auto color = [&](const char* name) {
            return shape.CustomStyle<toolkit::Color>(name);
        };
        if (const auto fill = color("--color-bg")) shape.SetFillColor(*fill);
        if (const auto outer = color("--color-outer-stroke")) shape.SetStrokeColor(*outer);
        if (const auto inner = color("--color-inner-stroke")) shape.SetInnerStrokeColor(*inner);
    });
}

}  // namespace

// Puts the enabled class on the button from the start, so that it has a matching look even if the
// "is-enabled" attribute is not given.
ShapeIconButton::ShapeIconButton() : ButtonOfParts("button", ShapeIconLook) { SetIsEnabled(true); }

void ShapeIconButton::Bind() {
    static const std::map<IconButtonType, std::string> classes = {
        {IconButtonType::PRIMARY, "type-primary"}, {IconButtonType::SECONDARY, "type-secondary"}};
    if (auto* const background = Q<TrovShape>("background")) {
        // `SetType` and `SetIconClassName` only store their values, which are read here. A call
        // after binding shows nothing until the next `Bind`.
        SwapInClassList(*background, _type, classes);
        AddSubscription(FollowColors(*background));
    }
    Element* const icon = Q("icon");
    if (icon && !_iconClass.empty()) icon->AddClass(_iconClass);
    ButtonOfParts::Bind();
}

// Keeps the press handler and the two style classes in step. Writing `Press.IsEnabled` directly
// would change the behavior but not the look.
void ShapeIconButton::SetIsEnabled(bool enabled) {
    Press.IsEnabled = enabled;
    EnableClass("icon-button--enabled", enabled);
    EnableClass("icon-button--disabled", !enabled);
}

void ShapeIconButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonOfParts::DeclareAttributes(attributes);
    attributes.Add("type", &ShapeIconButton::SetType);
    attributes.Add("icon-class-name", &ShapeIconButton::SetIconClassName);
    attributes.Add("is-enabled", &ShapeIconButton::SetIsEnabled);
}

void SelectorButton::Bind() {
    AnimatedButtonBase::Bind();
    // The shadow is kept in a field because every press animation needs it, while the background
    // is only needed here. Either shape may be absent.
    _shadow = Q<TrovShape>("selector-button__shadow");
    auto* const background = Q<TrovShape>("selector-button__background");
    for (TrovShape* const shape : {background, _shadow}) {
        if (!shape) continue;
        shape->SetCornerOffsets(TopLeftOffset, TopRightOffset, BottomRightOffset, BottomLeftOffset);
    }
    // Only the background follows the style sheets' colors, not the shadow.
    if (background) AddSubscription(FollowColors(*background));
}

void SelectorButton::SetIconClassName(const std::string& name) {
    ReplaceClass(Q("selector-button__icon"), _iconClassName, name);
    EnableClass("selector-button--icon", !_iconClassName.empty());
}

void SelectorButton::UpdateElement() {
    AnimatedButtonBase::UpdateElement();
    // Both setters get their own stored value, to write it to the parts again. For the label this
    // ends in a self-assignment, which is harmless for a string.
    SetIconClassName(_iconClassName);
    SetLabel(_label);
}

void SelectorButton::SetLabel(const std::string& text) {
    _label = text;
    WriteText(*this, "selector-button__label", text);
    EnableClass("selector-button--label", !text.empty());
}

// `to` is an absolute position, not a distance, so a move that starts halfway through another
// still ends at the right place.
void SelectorButton::MoveShadow(float to, float seconds, Ease ease) {
    const auto move = _animShadow.Begin();
    if (_shadow) move->Insert(0, MarbolenTween::PosY(*_shadow, to, seconds, ease));
}

void SelectorButton::AnimateDown() {
    // The press leaves the shadow at -3. `AnimateLeave` or `AnimateUp` must follow to bring it
    // back to 0.
    MoveShadow(-3, 0.45f, Ease::OutQuad);
    AnimatedButtonBase::AnimateDown();
}

void SelectorButton::AnimateLeave() {
    MoveShadow(0, 0.35f, Ease::OutBack);
    AnimatedButtonBase::AnimateLeave();
}

void SelectorButton::AnimateUp() {
    MoveShadow(0, 0.35f, Ease::OutBack);
    AnimatedButtonBase::AnimateUp();
}

void SelectorButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    // Makes one attribute from a pointer to a member. The setter captures that pointer by value,
    // so it doesn't depend on locals of this call, and its cast requires the element to be a
    // `SelectorButton`. It writes the field only; the shapes get the offsets in `Bind`.
    const auto add = [&]<class T>(const char* name, T SelectorButton::*field) {
        attributes.Add<T>(name, [field](Element& element, const T& value) {
            static_cast<SelectorButton&>(element).*field = value;
        });
    };
    add("top-left-offset", &SelectorButton::TopLeftOffset);
    add("top-right-offset", &SelectorButton::TopRightOffset);
    add("bottom-right-offset", &SelectorButton::BottomRightOffset);
    add("bottom-left-offset", &SelectorButton::BottomLeftOffset);
    attributes.Add("icon-class-name", &SelectorButton::SetIconClassName);
    attributes.Add("label", &SelectorButton::SetLabel);
}

ButtonBackground::ButtonBackground() { SetStyle(ButtonBackgroundStyle::PRIMARY); }

void ButtonBackground::OnAttach() {
    TrovShape::OnAttach();
    // Replaces any angles set before the attach. To match a neighbor, call `SetAngles` after both
    // buttons are attached.
    SetAngles(engine::Random::Range(0, 2) == 1);
}

void ButtonBackground::SetStyle(ButtonBackgroundStyle style) {
    static const std::map<ButtonBackgroundStyle, std::string> classes = {
        {ButtonBackgroundStyle::PRIMARY, "button-background--primary"},
        {ButtonBackgroundStyle::SECONDARY, "button-background--secondary"},
        {ButtonBackgroundStyle::TERTIARY, "button-background--tertiary"},
        {ButtonBackgroundStyle::DISABLED, "button-background--disabled"}};
    SwapInClassList(*this, style, classes);
}

void ButtonBackground::SetAngles(bool isTopWider, std::optional<Vector2> matching) {
    // A corner of the wide edge has no horizontal inset, and one of the narrow edge gets a random
    // inset. The vertical offset is random for both.
    const auto corner = [](bool isWide) {
        const int inset = isWide ? 0 : engine::Random::Range(6, 14);
        return Vector2(static_cast<float>(inset), static_cast<float>(engine::Random::Range(-1, 2)));
    };
    _isTopWider = isTopWider;
    Vector2 topLeft = corner(isTopWider), bottomLeft = corner(!isTopWider);
    // The two values are crossed so that the edges run parallel. If the neighbor has the insets 0
    // at its top right and 9 at its bottom right, `matching` is (0, 9), and this shape gets 9 at
    // its top left and 0 at its bottom left. That fits a wider bottom, so pass the opposite of the
    // neighbor's `GetIsTopWider`. The right corners and all vertical offsets stay random.
    if (matching) topLeft.x = matching->y, bottomLeft.x = matching->x;
    SetCornerOffsets(topLeft, corner(isTopWider), corner(!isTopWider), bottomLeft);
}

}  // namespace ui
