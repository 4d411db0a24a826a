#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// Is on or off as its owner says, which the style sheet shows: "toggle--on".
class ToggleContainer final : public TrovVisualElement {
public:
    bool IsOn() const { return HasClass("toggle--on"); }
    void SetIsOn(bool on) { EnableClass("toggle--on", on); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Each press turns it on or off. Its parts are "toggle-button__container", which the class
/// "toggle-button--on" is for, and "toggle-button__contents" for anything.
class ToggleContainerButton final : public AnimatedButtonBase {
public:
    ToggleContainerButton();

    /// Gets what a press has made of it.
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

/// A box that each press ticks or clears. Its parts are the bars "top", "bot", "left" and "right",
/// which close in, and the tick in "icon-mask".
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
