/*
 * Gathers requests into batches, queues them and turns the queue into stacks. A request passes
 * through `_added` into `_waiting`, and ShowStack moves it on into `_stack` once that is empty.
 * When a toast reports its end, OnHidden either rearranges the rest or shows the next stack, so
 * the queue advances without new requests.
 */
#include "ui/widgets/toasts/ToastPresentationManager.h"

#include <algorithm>

#include "base/Unhandled.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace ui {

namespace {

constexpr base::Ticks BatchTime = std::chrono::milliseconds(200);

/// Follows a link. If it leads somewhere, closes the drawers and dialogs that the player could also
/// close by tapping beside them. They would cover the new screen.
void Follow(const std::string& url) {
    using engagement::LinkRoutingManager;
    // Listed before the link is followed, so that an overlay opened by the link itself is not
    // closed below.
    std::vector<std::shared_ptr<ScreenBase>> covers;
    auto* const screens = ScreenManager::Instance();
    if (screens) covers = screens->OverlayScreens();
    const bool isThere =
        LinkRoutingManager::IsInitialized() && LinkRoutingManager::Instance().ProcessURL(url);
    if (!isThere) return;
    for (const auto& cover : covers) {
        if (cover->BlockingScrim && cover->CloseOnBlockingScrimClick) screens->CloseOverlay(*cover);
    }
}

std::unique_ptr<ToastPresentationManager>& Current() {
    static std::unique_ptr<ToastPresentationManager> current;
    return current;
}

}  // namespace

void ToastPresentationManager::Initialize(toolkit::Element& container) {
    Current() = std::make_unique<ToastPresentationManager>(container);
}
void ToastPresentationManager::Deinitialize() { Current() = nullptr; }
ToastPresentationManager* ToastPresentationManager::Instance() { return Current().get(); }

ToastPresentationManager::ToastPresentationManager(toolkit::Element& container)
    : _container(container.weak_from_this()) {
    FollowRequests();
}

void ToastPresentationManager::FollowRequests() {
    _requests = _added.Buffer(BatchTime).Subscribe([this](const auto& batch) {
        _waiting.insert(_waiting.end(), batch.begin(), batch.end());
        // While a stack is up, the batch just waits. OnHidden calls ShowStack after the last toast
        // has gone.
        if (_stack.empty()) ShowStack();
    });
}

void ToastPresentationManager::CancelAndClear() {
    FollowRequests();  // drops requests that are still buffered
    _waiting.clear();
    // The stack is emptied first, so an OnHidden call during the removal finds no entry and
    // returns.
    for (const Shown& shown : std::exchange(_stack, {})) shown.Slot->RemoveFromHierarchy();
}

void ToastPresentationManager::ShowStack() {
    const auto container = _container.lock();
    if (!container) return _waiting.clear();
    // Checked here and not on request, because a toast may have waited behind a whole stack in the
    // meantime.
    std::erase_if(_waiting, [](const TrovUIToastData& toast) {
        return toast.IsOutdated && toast.IsOutdated();
    });
    // Goes on if a whole group has failed. If the first three of five throw, the other two form
    // the stack. Without this loop they would stay queued until another batch arrives.
    while (_stack.empty() && !_waiting.empty()) {
        for (size_t i = 0; i < StackSize && !_waiting.empty(); ++i) {
            // Taken off the queue before Make runs, so a toast that throws is reported once and
            // not tried again.
            const TrovUIToastData next = std::move(_waiting.front());
            _waiting.pop_front();
            try {
                _stack.insert(_stack.begin(), Make(next));
            } catch (...) {
                base::ReportUnhandled(std::current_exception(), "the toast \"" + next.Title + "\"");
            }
        }
    }
    // A copy, because code that runs while toasts are added and shown may change `_stack`. The
    // loop goes backwards to add the front toast last, above the others.
    const std::vector<Shown> stack = _stack;
    for (auto shown = stack.rbegin(); shown != stack.rend(); ++shown) {
        container->Add(shown->Slot);
        shown->Toast->Show();
    }
    ArrangeStack();
}

ToastPresentationManager::Shown ToastPresentationManager::Make(const TrovUIToastData& data) {
    const toolkit::ElementPtr slot = UserInterface::Current().Documents().Instantiate("Toast");
    auto* const toast = slot ? slot->Q<TrovToast>() : nullptr;
    if (!toast) throw base::Exception("TrovToast asset failed to load.");
    slot->AddClass("toast-slot");
    slot->SetPicking(toolkit::Picking::Ignore);
    toast->Initialize(data.Title, data.Description, data.IconKey);
    // Runs after Initialize, which would otherwise reset a style chosen here. A press action set
    // here gives way to ActionURL if there is one.
    if (data.SetupAction) data.SetupAction(*toast);
    if (!data.ActionURL.empty()) {
        toast->SetPressAction([url = data.ActionURL] { Follow(url); });
    }
    toast->SetHideCompleteCallback([this](Toast& hidden) { OnHidden(hidden); });
    return {slot, toast};
}

void ToastPresentationManager::ArrangeStack() {
    for (size_t i = 0; i < _stack.size(); ++i) {
        const float depth = static_cast<float>(i);
        const auto& [slot, toast] = _stack[i];
        // The toasts at depths 0, 1 and 2 get the scales 1, 0.95 and 0.9 and the offsets 0, 8 and
        // 16.
        toast->SetPosition(*slot, 1 - 0.05f * depth, 8 * depth);
        slot->SetEnabled(i == 0);
    }
    if (!_stack.empty()) _stack.front().Toast->StartAutoHideTimer(ShownSeconds);
}

void ToastPresentationManager::OnHidden(const Toast& toast) {
    const auto hidden =
        std::ranges::find_if(_stack, [&](const Shown& shown) { return shown.Toast == &toast; });
    if (hidden == _stack.end()) return;
    // Keeps the slot, and the toast in it that is calling, alive after the entry is erased.
    const toolkit::ElementPtr slot = hidden->Slot;
    _stack.erase(hidden);
    slot->RemoveFromHierarchy();
    _stack.empty() ? ShowStack() : ArrangeStack();
}

}  // namespace ui
