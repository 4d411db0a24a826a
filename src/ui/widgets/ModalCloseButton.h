#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// The round button that closes a modal. Its parts are "close-button", in it the cross "x", and the
/// button "btn-close" over both.
class ModalCloseButton : public VisualElementWithSubscriptions {
public:
    std::function<void()> ButtonCallback;

    // Their sequences, so that others can go on after them.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide(bool skipAnim = false);
    /// The other look of the two.
    void SetAlt(bool alt) { EnableClass("alt", alt); }

protected:
    void Bind() override;
    void Dispose() override;

private:
    static MarbolenTween::Sequence Begin(MarbolenTween::Sequence& sequence);
    void Press();
    void Release(bool clicked);

    MarbolenTween::Sequence _animShowHide, _animButtonPress;
    base::DisposableCollection _press;  // while it is pressed
};

}  // namespace ui
