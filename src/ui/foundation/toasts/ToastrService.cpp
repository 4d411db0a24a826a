/*
 * Queues text messages and shows them one at a time in a panel that opens from a badge. `AddToast`
 * appends to the queue and shows the message at once if none is active. The close button and the
 * timer both lead to `Close`, which removes the active toast and shows the next one. After a toast
 * is added or closed, `Count` passes the numbers to the container, which adapts its state to them.
 * `OnEnable` must have found the container before toasts can be added, while the queue itself
 * survives `OnDisable`.
 */
#include "ui/foundation/toasts/ToastrService.h"

#include "base/Text.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void ToastrContainer::Bind() {
    _countView = &MustQ(*this, "toastr-count-view");
    _countLabel = &MustQ<toolkit::Label>(*_countView);
    _scroller = &MustQ<toolkit::ScrollView>(*this);
    _actionBar = &MustQ(*this, "toastr-action-bar");
    _queuedLabel = &MustQ<toolkit::Label>(*_actionBar, "toastr-queued-label");
    _clearAll = &MustQ(*_actionBar, "toastr-clear-all");
    AddSubscription(_countView->On<toolkit::PointerDownEvent>(
        [this](auto&) { SetState(_queued > 0 ? ToastrState::Full : ToastrState::Minimal); }));
    AddSubscription(MustQ(*_actionBar, "toastr-copy-action").On<toolkit::ClickEvent>([this](auto&) {
        if (OnCopyClicked) OnCopyClicked();
    }));
    AddSubscription(_clearAll->On<toolkit::ClickEvent>([this](auto&) {
        SetState(ToastrState::Hidden);
        if (OnClearAllClicked) OnClearAllClicked();
    }));
    // Applies the current state to the elements just found, so that the panel starts hidden.
    SetState(_state);
}

void ToastrContainer::SetState(ToastrState state) {
    _state = state;
    const bool isOpen = state == ToastrState::Minimal || state == ToastrState::Full;
    SetVisible(_scroller, isOpen);
    SetVisible(_actionBar, isOpen);
    SetVisible(_countView, state == ToastrState::Collapsed);
}

// With 2 queued and 1 active, the badge shows 3 and the label "2 more". A total of 0 hides
// everything, and the first toast brings up the badge. A panel that is already open stays open.
void ToastrContainer::UpdatedQueuedCount(int queued, int active) {
    _queued = queued;
    _queuedLabel->SetText(std::to_string(queued) + " more");
    SetVisible(_queuedLabel, queued > 0);
    SetVisible(_clearAll, queued > 0);
    _countLabel->SetText(std::to_string(queued + active));
    if (queued + active == 0) {
        SetState(ToastrState::Hidden);
    } else if (_state == ToastrState::Hidden) {
        SetState(ToastrState::Collapsed);
    }
}

namespace {

ToastrService* instance = nullptr;
constexpr size_t HeaderLength = 30;

/// Splits a message into a header and the text after it. The header of errors and warnings ends at
/// the first colon or line break, that of other messages after `HeaderLength` bytes.
std::pair<std::string, std::string> Split(const std::string& message) {
    const auto trimmed = [](std::string_view text) {
        const size_t begin = text.find_first_not_of(" \t\r\n");
        return std::string(begin == text.npos ? "" : text.substr(begin));
    };
    const std::string lower = base::ToLowerAscii(message);
    if (lower.find("error") != lower.npos || lower.find("warning") != lower.npos) {
        const size_t end = message.find_first_of(":\n");
        if (end == message.npos) return {message, ""};
        // The text ends at the next colon or line break: "Error: a\nb" gives "Error" and "a".
        // Without another separator `next` is `npos`, and `substr` limits the huge count to the
        // end of the message.
        const size_t next = message.find_first_of(":\n", end + 1);
        return {message.substr(0, end), trimmed(message.substr(end + 1, next - end - 1))};
    }
    const std::string header(base::CutUtf8(message, HeaderLength));
    // The rest starts at the actual size of the header, which may be below `HeaderLength`. The
    // dots are added to short messages too, so "second" becomes "second...".
    return {header + "...", trimmed(message.substr(header.size()))};
}

}  // namespace

ToastrService* ToastrService::Instance() { return instance; }

void ToastrService::OnCreate() { instance = this; }

void ToastrService::OnDestroy() {
    // A service created later may have taken over `instance`, and must keep it.
    if (instance == this) instance = nullptr;
}

void ToastrService::OnEnable() {
    const auto* document = SceneNode().GetComponent<UIDocument>();
    auto* found = document && document->Root() ? document->Root()->Q<ToastrContainer>() : nullptr;
    if (!found) return;
    _container = std::static_pointer_cast<ToastrContainer>(found->shared_from_this());
    _scroller = _container->Q<toolkit::ScrollView>();
    _container->OnCopyClicked = [this] {
        if (!_activeMessage.empty()) engine::Device::Current().SetClipboard(_activeMessage);
    };
    _container->OnClearAllClicked = [this] { ClearAll(); };
    // Messages that were still queued when the component was disabled continue here.
    ShowNext();
    Count();
}

void ToastrService::OnDisable() {
    if (!_container) return;
    // The active toast is dropped and not put back into the queue; the waiting ones are kept.
    if (_active) std::exchange(_active, nullptr)->RemoveFromHierarchy();
    // Ids start at 1, so a timer that still refers to the removed toast no longer matches in
    // `Close`.
    _activeId = 0;
    _container->OnCopyClicked = _container->OnClearAllClicked = nullptr;
    _scroller = nullptr;
    _container = nullptr;
}

void ToastrService::LoadToastrIcon(const std::string& path,
                                   std::function<void(const toolkit::ImagePtr&)> loaded,
                                   bool cache) {
    // A cached image is passed on before this method returns, so callers must be ready for an
    // immediate callback.
    if (const auto known = _icons.find(path); known != _icons.end()) return loaded(known->second);
    const auto handle =
        engine::AddressableManager::Instance().LoadAssetAsync<engine::ImageAsset>(path);
    handle.OnDone([self = engine::Ref(this), handle, path, loaded = std::move(loaded),
                   cache](const engine::ImageAsset* asset) {
        const toolkit::ImagePtr icon = asset ? PictureOf(*asset) : nullptr;
        handle.Release();
        // If the service is gone by the time the image has loaded, `loaded` is not called.
        if (!self) return;
        // A failed load is not remembered, so the next request for the key tries again.
        if (icon && cache) self->_icons[path] = icon;
        loaded(icon);
    });
}

int ToastrService::AddToast(const std::string& message, const ToastrConfig& config) {
    if (message.empty()) return -1;
    if (!_container) {
        engine::Log::Error("Toast Container not found!");
        return -1;
    }
    // Shared by all instances and counted up before use, so ids never collide with 0 for "none
    // shown" or -1 for "refused".
    static int lastId = 0;
    _queue.push_back({++lastId, message, config});
    if (!_active) ShowNext();
    Count();
    return lastId;
}

void ToastrService::ShowNext() {
    if (_queue.empty()) return;
    const QueuedToast next = std::move(_queue.front());
    _queue.pop_front();
    Show(next);
}

void ToastrService::Show(const QueuedToast& toast) {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(Toast);
    if (!layout) return engine::Log::Error("There is no layout document \"" + Toast + "\"");
    _active = layout->Instantiate();
    _activeId = toast.Id;
    _activeMessage = toast.Message;
    if (toolkit::Element* close = _active->Q("toastr-close")) {
        close
            ->On<toolkit::ClickEvent>([this, id = toast.Id](auto& click) {
                click.StopPropagation();
                Close(id);
                // `Close` has already shown the next toast, if there was one. The panel then folds
                // back to the badge, or disappears when nothing is left.
                _container->SetState(_active ? ToastrState::Collapsed : ToastrState::Hidden);
            })
            .Keep();
    }
    const auto [header, rest] = Split(toast.Message);
    // A text in the configuration takes precedence over the one split from the message.
    const std::string brief = toast.Config.Text.empty() ? rest : toast.Config.Text;
    MustQ<toolkit::Label>(*_active, "header").SetText(header);
    toolkit::Label& text = MustQ<toolkit::Label>(*_active, "text");
    text.SetText(brief);
    // When the text came from the message, each release of the pointer switches between that
    // excerpt and the whole message.
    MustQ(*_active, "content")
        .On<toolkit::PointerUpEvent>([&text, rest = rest, message = toast.Message](auto&) {
            text.SetText(text.Text() == rest ? message : rest);
        })
        .Keep();
    _scroller->Add(_active);

    const auto seconds = std::chrono::duration<float>(toast.Config.Duration).count();
    // `Indefinite` is 0 and starts no timer. The timer carries the id because another toast may be
    // active when it fires.
    if (seconds > 0) Invoke([this, id = toast.Id] { Close(id); }, seconds);
}

void ToastrService::Close(int id) {
    // Ignores the timer of a toast that was closed by hand earlier; otherwise it would cut short
    // the one shown now.
    if (id != _activeId) return;
    std::exchange(_active, nullptr)->RemoveFromHierarchy();
    _activeId = 0;
    ShowNext();
    Count();
}

void ToastrService::ClearAll() {
    // The queue must be emptied first, since `Close` would show the next message from it.
    _queue.clear();
    if (_active) Close(_activeId);
}

void ToastrService::Count() {
    _container->UpdatedQueuedCount(static_cast<int>(_queue.size()), _active ? 1 : 0);
}

}  // namespace ui
