#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// Base class of buttons that animate each of their parts separately. An inner toolkit button on
/// top of the parts receives the pointer events.
class ButtonOfParts : public VisualElementWithSubscriptions {
protected:
    PressHandler Press;

public:
    /// `inner` is the name of the inner button.
    ButtonOfParts(const char* inner, const PressLook& look) : Press(*this, look), _inner(inner) {}

    PressHandler::Callback& ButtonCallback = Press.OnClick;

    // These return their animation, so that callers can continue after it.
    virtual MarbolenTween::Sequence Show(bool skipAnim = false, float delay = 0);
    virtual MarbolenTween::Sequence Hide(bool skipAnim = false, float delay = 0);

protected:
    void Bind() override {
        if (!Press.Target()) Press.SetTarget(Q(_inner));
    }

    // Override these to add the animations. By default there are none.
    virtual void AddShowTweens(engine::Sequence& sequence, float delay) {}
    virtual void AddHideTweens(engine::Sequence& sequence, float delay) {}

private:
    using AddTweens = void (ButtonOfParts::*)(engine::Sequence&, float);
    MarbolenTween::Sequence Play(AddTweens add, bool skipAnim, float delay);

    const char* const _inner;
    Animation _animShowHide{*this};
};

/// A row or column of buttons of one kind, which are added by code. They appear and disappear one
/// after the other.
class RowOfButtons : public VisualElementWithSubscriptions {
public:
    void ClearButtons() { Clear(); }
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide(bool skipAnim = false);

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
