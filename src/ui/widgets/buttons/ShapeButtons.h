#pragma once

#include "ui/widgets/base/TrovShape.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

enum class IconButtonType : int32_t { PRIMARY, SECONDARY };
ENUM_NAMES(IconButtonType, PRIMARY, SECONDARY)

/// An icon, "icon", on the `TrovShape` "background", with the button "button" over them.
class ShapeIconButton : public ButtonOfParts {
public:
    ShapeIconButton();

    void SetType(IconButtonType type) { _type = type; }
    void SetIconClassName(const std::string& name) { _iconClass = name; }
    bool IsEnabled() const { return Press.IsEnabled; }
    void SetIsEnabled(bool enabled);
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    IconButtonType _type = IconButtonType::PRIMARY;
    std::string _iconClass;
};

/// The arrow or text button of selectors, on two shapes: "selector-button__background" and
/// "selector-button__shadow". It holds the icon "selector-button__icon" and the label
/// "selector-button__label". Sheets may give the background "--color-bg", "--color-outer-stroke"
/// and "--color-inner-stroke".
class SelectorButton : public AnimatedButtonBase {
public:
    using Vector2 = toolkit::Vector2;

    // Of both shapes, as of the next attach.
    Vector2 TopLeftOffset, TopRightOffset, BottomRightOffset, BottomLeftOffset;

    /// Where there is a label, the icon is only shown with one.
    void SetIconClassName(const std::string& name);
    const std::string& Label() const { return _label; }
    void SetLabel(const std::string& text);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;
    void AnimateDown() override;
    void AnimateLeave() override;
    void AnimateUp() override;

private:
    void MoveShadow(float to, float seconds, engine::Ease ease);

    std::string _iconClassName, _label;
    TrovShape* _shadow = nullptr;
    Animation _animShadow{*this};
};

/// One with the same parts, which takes back a choice.
class ClearButton : public AnimatedButtonBase {};

enum class ButtonBackgroundStyle : int32_t { PRIMARY, SECONDARY, TERTIARY, DISABLED };
ENUM_NAMES(ButtonBackgroundStyle, PRIMARY, SECONDARY, TERTIARY, DISABLED)

/// A ground whose slant is drawn anew at each attach, so that those side by side look drawn by
/// hand. One edge keeps its full width. The style sheet has its colours, by the class of its style.
class ButtonBackground : public TrovShape {
public:
    ButtonBackground();

    void SetStyle(ButtonBackgroundStyle style);
    /// `matching` are the `GetRightAngles` of the neighbour on the left, to be parallel to it.
    void SetAngles(bool isTopWider, std::optional<Vector2> matching = {});
    bool GetIsTopWider() const { return _isTopWider; }
    Vector2 GetRightAngles() const { return {topRightOffset.x, bottomRightOffset.x}; }

protected:
    void OnAttach() override;

private:
    bool _isTopWider = false;
};

}  // namespace ui
