#pragma once

#include "ui/widgets/base/TrovShape.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

enum class IconButtonType : int32_t { PRIMARY, SECONDARY };
ENUM_NAMES(IconButtonType, PRIMARY, SECONDARY)

/// An icon, "icon", on the `TrovShape` "background", with the button "button" on top.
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

/// The arrow or text button of selectors. It has two shapes, "selector-button__background" and
/// "selector-button__shadow", the icon "selector-button__icon" and the label
/// "selector-button__label". Style sheets can set "--color-bg", "--color-outer-stroke" and
/// "--color-inner-stroke" for the background.
class SelectorButton : public AnimatedButtonBase {
public:
    using Vector2 = toolkit::Vector2;

    // The corner offsets of both shapes. Changes take effect at the next attach.
    Vector2 TopLeftOffset, TopRightOffset, BottomRightOffset, BottomLeftOffset;

    /// If there is a label, the icon is only shown with a style class.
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

/// A button with the same parts that clears a selection.
class ClearButton : public AnimatedButtonBase {};

enum class ButtonBackgroundStyle : int32_t { PRIMARY, SECONDARY, TERTIARY, DISABLED };
ENUM_NAMES(ButtonBackgroundStyle, PRIMARY, SECONDARY, TERTIARY, DISABLED)

/// A background with a random slant, which changes at each attach, so that adjacent buttons look
/// hand-drawn. Either its top or its bottom edge keeps the full width. The colors come from the
/// style's class.
class ButtonBackground : public TrovShape {
public:
    ButtonBackground();

    void SetStyle(ButtonBackgroundStyle style);
    /// `matching` is the `GetRightAngles` of the neighbor on the left, to make the adjacent edges
    /// parallel.
    void SetAngles(bool isTopWider, std::optional<Vector2> matching = {});
    bool GetIsTopWider() const { return _isTopWider; }
    Vector2 GetRightAngles() const { return {topRightOffset.x, bottomRightOffset.x}; }

protected:
    void OnAttach() override;

private:
    bool _isTopWider = false;
};

}  // namespace ui
