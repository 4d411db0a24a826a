#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// The base of buttons that move each of their parts in its own way. An inner button of the
/// toolkit, over all of them, catches the pointer.
class ButtonOfParts : public VisualElementWithSubscriptions {
protected:
    PressHandler Press;

public:
    /// `inner` is the inner button's name.
    ButtonOfParts(const char* inner, const PressLook& look) : Press(*this, look), _inner(inner) {}

    PressHandler::Callback& ButtonCallback = Press.OnClick;

    // Their sequences, so that others can go on after them or begin them later.
    virtual MarbolenTween::Sequence Show(bool skipAnim = false, float delay = 0);
    virtual MarbolenTween::Sequence Hide(bool skipAnim = false, float delay = 0);

protected:
    void Bind() override {
        if (!Press.Target()) Press.SetTarget(Q(_inner));
    }

    // What there is to see of it; nothing here.
    virtual void AddShowTweens(engine::Sequence& sequence, float delay) {}
    virtual void AddHideTweens(engine::Sequence& sequence, float delay) {}

private:
    using AddTweens = void (ButtonOfParts::*)(engine::Sequence&, float);
    MarbolenTween::Sequence Play(AddTweens add, bool skipAnim, float delay);

    const char* const _inner;
    Animation _animShowHide{*this};
};

/// Buttons of one kind in a row or a column, which code adds. They come and go one after the other.
class RowOfButtons : public VisualElementWithSubscriptions {
public:
    void ClearButtons() { Clear(); }
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide(bool skipAnim = false);

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
