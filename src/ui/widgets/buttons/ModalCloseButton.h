#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// The round button that closes a modal. Its parts are "close-button", in it the cross "x", and the
/// button "btn-close" over both.
class ModalCloseButton : public VisualElementWithSubscriptions {
private:
    PressHandler _press;

public:
    ModalCloseButton();

    std::function<void()>& ButtonCallback = _press.OnClick;

    // Their sequences, so that others can go on after them.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide(bool skipAnim = false);
    /// The other look of the two.
    void SetAlt(bool alt) { EnableClass("alt", alt); }

protected:
    void Bind() override { _press.SetTarget(Q("btn-close")); }
    void Dispose() override;

private:
    MarbolenTween::Sequence Begin();

    MarbolenTween::Sequence _animShowHide;
};

}  // namespace ui
