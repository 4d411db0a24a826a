#include "ui/foundation/toasts/Toast.h"

namespace ui {

void Toast::StartAutoHideTimer(float seconds) {
    MarbolenTween::Func(
        [weak = weak_from_this()] {
            if (const auto self = weak.lock()) static_cast<Toast&>(*self).Hide();
        },
        seconds);
}

void Toast::OnHideAnimationComplete() {
    const auto keep = shared_from_this();
    _executed.OnNext({});
    if (_hideCompleteCallback) _hideCompleteCallback(*this);
}

}  // namespace ui
