#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace toolkit {
class Button;
}

namespace ui {

/// Base class of pressable widgets whose look is defined by their document. An invisible button on
/// top receives the pointer events, and the content shrinks while it is pressed. The content can be
/// replaced at any time.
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
    /// Sets the element that the animations scale, which is the first child by default.
    void SetAnimatedContainer(Element* container) { AnimatedContainer = container; }

    // These return their animation, so that callers can continue after it.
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
    // The parent of the invisible button; null for the widget itself.
    Element* ButtonContainer = nullptr;
    Animation AnimShowHide{*this}, AnimButtonPress{*this};

private:
    using Scaling = MarbolenTween::Tween (*)(Element&);
    MarbolenTween::Sequence Play(Animation& animation, Scaling scale);
    /// Adds the invisible button on top of the content, unless it is already there.
    void CoverParts();
    /// Returns `part`, or null if the widget no longer contains it.
    Element* StillThere(const Element* part);
    Element* WhatMoves();

    std::shared_ptr<toolkit::Button> _button;
    toolkit::ItemPtr _cover;
    base::Subscription _uncovered;
};

}  // namespace ui
