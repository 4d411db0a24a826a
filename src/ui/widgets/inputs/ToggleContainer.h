#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// Shows an on or off state that is set by its owner. The style sheet defines the look, for the
/// class "toggle--on".
class ToggleContainer final : public TrovVisualElement {
public:
    bool IsOn() const { return HasClass("toggle--on"); }
    void SetIsOn(bool on) { EnableClass("toggle--on", on); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// A button that each press turns on or off. Its parts are "toggle-button__container", which has
/// the class "toggle-button--on", and "toggle-button__contents" for any content.
class ToggleContainerButton final : public AnimatedButtonBase {
public:
    ToggleContainerButton();

    /// Called with the new state after a press.
    std::function<void(bool isOn)> ToggleCallback;
    Element* Contents() { return Q("toggle-button__contents"); }

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool on);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    bool _isOn = false;
};

/// An animated check box. Its parts are the bars "top", "bot", "left" and "right", which close in,
/// and the check mark in "icon-mask".
class TickBox final : public TrovVisualElement {
public:
    TickBox();

    bool IsChecked() const { return _isChecked; }

protected:
    void Bind() override;
    void UpdateElement() override { Show(true); }

private:
    void Toggle();
    void Show(bool skipAnim);

    PressHandler _press;
    bool _isChecked = false;
    Animation _animToggle{*this};
};

}  // namespace ui
