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

/// Shows the toasts, a few at a time, each behind the next one: the newest lies in front and is the
/// only one that can be touched. It leaves after some seconds, and then the one behind it has its
/// time. What comes meanwhile waits for the next stack. Main thread.
class ToastPresentationManager final : public IToastPresenter {
public:
    static constexpr size_t StackSize = 3;
    static constexpr float ShownSeconds = 5;  ///< in front

    /// The container receives the toasts until `Deinitialize`.
    static void Initialize(toolkit::Element& container);
    static void Deinitialize();
    /// None where there is no place for toasts.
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
    /// The front one's time begins.
    void ArrangeStack();
    void OnHidden(const Toast& toast);

    const std::weak_ptr<toolkit::Element> _container;
    const base::Subject<TrovUIToastData> _added;
    std::deque<TrovUIToastData> _waiting;
    std::vector<Shown> _stack;  // the front one first
    base::Subscription _requests;
};

}  // namespace ui
