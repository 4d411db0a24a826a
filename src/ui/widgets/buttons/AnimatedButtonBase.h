#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace toolkit {
class Button;
}

namespace ui {

/// The base of what can be pressed and looks as its document says: an invisible button over it
/// catches the pointer, and what it holds shrinks meanwhile. All that it holds may be replaced.
class AnimatedButtonBase : public TrovVisualElement {
private:
    PressHandler _press;

public:
    AnimatedButtonBase();

    PressHandler::Callback &ButtonCallback = _press.OnClick,
                           &DisabledButtonCallback = _press.OnDisabledClick,
                           &HoldCallback = _press.OnHold;
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }
    void SetDisabledCallback(PressHandler::Callback callback) {
        DisabledButtonCallback = std::move(callback);
    }
    void SetHoldCallback(PressHandler::Callback callback) { HoldCallback = std::move(callback); }

    bool IsEnabled() const { return _press.IsEnabled; }
    void SetIsEnabled(bool enabled);
    /// What the animations scale; the first child where nothing else is set.
    void SetAnimatedContainer(Element* container) { AnimatedContainer = container; }

    // Their sequences, so that others can go on after them.
    virtual MarbolenTween::Sequence Show(bool skipAnim = false);
    virtual MarbolenTween::Sequence Hide(bool skipAnim = false);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override { SetIsEnabled(IsEnabled()); }

    virtual void AnimateDown();
    virtual void AnimateLeave();
    virtual void AnimateUp();

    Element* AnimatedContainer = nullptr;
    Element* ButtonContainer = nullptr;  // gets the invisible button; the widget itself for none
    Animation AnimShowHide{*this}, AnimButtonPress{*this};

private:
    using Scaling = MarbolenTween::Tween (*)(Element&);
    MarbolenTween::Sequence Play(Animation& animation, Scaling scale);
    /// Puts the invisible button over the widget, unless it is there.
    void CoverParts();
    /// The part, or none where the widget no longer holds it.
    Element* StillThere(const Element* part);
    Element* WhatMoves();

    std::shared_ptr<toolkit::Button> _button;
    toolkit::ItemPtr _cover;
    base::Subscription _uncovered;
};

}  // namespace ui
