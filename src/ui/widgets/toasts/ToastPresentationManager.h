#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "base/DisposableCollection.h"
#include "toolkit/core/Element.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/foundation/toasts/ToastService.h"

namespace ui {

class Toast;

/// Shows toasts in stacks of up to `StackSize`. The newest one lies in front, and is the only one
/// that can be touched. It disappears after some seconds, and then the time of the one behind it
/// starts. Toasts that arrive in the meantime wait for the next stack. Main thread only.
class ToastPresentationManager final : public IToastPresenter {
public:
    static constexpr size_t StackSize = 3;
    static constexpr float ShownSeconds = 5;  ///< while in front

    /// The container receives the toasts until `Deinitialize`.
    static void Initialize(toolkit::Element& container);
    static void Deinitialize();
    /// Returns null if there is no container for toasts.
    static ToastPresentationManager* Instance();

    explicit ToastPresentationManager(toolkit::Element& container);
    ~ToastPresentationManager() override { CancelAndClear(); }

    void RequestToast(TrovUIToastData data) { _added.OnNext(std::move(data)); }
    void CancelAndClear() override;

private:
    struct Shown {
        toolkit::ElementPtr Slot;
        TrovToast* Toast;
    };

    void FollowRequests();
    void ShowStack();
    Shown Make(const TrovUIToastData& data);
    /// Positions the toasts, and starts the timer of the front one.
    void ArrangeStack();
    void OnHidden(const Toast& toast);

    const std::weak_ptr<toolkit::Element> _container;
    const base::Subject<TrovUIToastData> _added;
    std::deque<TrovUIToastData> _waiting;
    std::vector<Shown> _stack;  // the front one first
    base::Subscription _requests;
};

}  // namespace ui
