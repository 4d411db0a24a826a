/*
 * Times a toast's hiding and announces when it is done.
 */
#include "ui/foundation/toasts/Toast.h"

#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

void Toast::StartAutoHideTimer(float seconds) {
    MarbolenTween::Func(WhileAlive(*this, [this] { Hide(); }), seconds);
}

void Toast::OnHideAnimationComplete() {
    // A handler may release the last other reference to this toast.
    const auto keep = shared_from_this();
    _executed.OnNext({});
    if (_hideCompleteCallback) _hideCompleteCallback(*this);
}

}  // namespace ui
