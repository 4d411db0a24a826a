#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// The base of all toasts. The game's toast derives from it and adds the appearance and the
/// animations. A toast is shown once, placed in the stack any number of times, and hidden once.
class Toast : public VisualElementWithSubscriptions {
public:
    /// Hides the toast after that many seconds.
    virtual void StartAutoHideTimer(float seconds);
    virtual void Initialize(const std::string& title, const std::string& description,
                            const std::string& iconKey) {}
    virtual MarbolenTween::Sequence Show() { return MarbolenTween::MarbolenTweenSequence(); }
    /// Overrides must call `OnHideAnimationComplete` at the end of their animation.
    virtual MarbolenTween::Sequence Hide() { return MarbolenTween::MarbolenTweenSequence(); }
    virtual void SetPosition(toolkit::Element& target, float scale, float position) {}
    virtual void SetHideCompleteCallback(std::function<void(Toast&)> hidden) {
        _hideCompleteCallback = std::move(hidden);
    }

    /// Emits when the toast has been hidden.
    base::Observable<base::Unit> ToastActionExecuted() const { return _executed; }

protected:
    virtual void OnHideAnimationComplete();

private:
    base::Subject<base::Unit> _executed;
    std::function<void(Toast&)> _hideCompleteCallback;
};

}  // namespace ui
