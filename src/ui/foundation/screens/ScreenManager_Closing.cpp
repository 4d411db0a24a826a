/*
 * Closes screens and overlays, either one by one or by unwinding the history to a chosen entry.
 * The CloseScreen overloads find their target by id, by data or by address and hand the work to
 * RemoveOverlay or GoBack. ClearToScreen and ClearToRoot shorten the stack first and then start
 * the exit transitions, so that whatever runs when a transition ends already sees the new history.
 * When a caller passes a completion callback, a coroutine polls until the leaving screens are gone
 * and then calls it.
 */
#include "base/CompositeFormat.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

void ScreenManager::CloseScreen(const std::string& id) {
    Write("SM:: CloseScreen()");
    // FindOverlay skips overlays that are already being hidden, so this plain search is the
    // fallback: an overlay in the middle of its exit is removed at once instead of being reported
    // as not found.
    const auto leaving = std::ranges::find(_overlays, id, &ScreenBase::Id);
    if (const ScreenPtr overlay = FindOverlay(id)) {
        RemoveOverlay(*overlay);
    } else if (leaving != _overlays.end()) {
        RemoveOverlay(**leaving);
    } else if (_currentScreen && _currentScreen->Id() == id) {
        CloseScreen(_currentScreen->GetData());
    } else {
        WriteError("SM:: SM Could not find open screen matching id " + id + " to close");
    }
}

void ScreenManager::CloseScreen(const ScreenDataPtr& data) {
    // Data is compared by pointer, so two screens with the same id stay distinct as long as each
    // has its own data object. Overlays being hidden match here too.
    const auto overlay = std::find_if(_overlays.begin(), _overlays.end(),
                                      [&](const ScreenPtr& o) { return o->GetData() == data; });
    if (overlay != _overlays.end()) {
        RemoveOverlay(**overlay);
    } else if (_currentScreen && _currentScreen->GetData() == data) {
        // Don't go back twice: if the screen has already been taken off the history, the entry on
        // top is that of the screen below it.
        const bool isOnStack = !_stack.empty() && _stack.back().Data == data;
        if (isOnStack || _currentScreen != _transitioningOut) GoBack();
    } else if (std::erase_if(_pending, [&](const auto& entry) { return entry.Data == data; })) {
        // The screen was still waiting to appear.
        if (_transitionScreen && _transitionScreen->Data == data) _transitionScreen.reset();
        const auto isImmediate = [](const ScreenStackEntry& entry) {
            return entry.Data->priority == ScreenTransition::PriorityType::Immediate;
        };
        // If another immediate entry is queued, the callback must stay, because that entry still
        // has to replace the current screen. With immediate X and Y queued, closing X leaves Y to
        // take over; closing Y as well cancels the takeover.
        if (_currentState == ScreenStates::TransitionIn &&
            std::ranges::none_of(_pending, isImmediate)) {
            // The closed screen would have replaced the current one, which is still appearing. Keep
            // the current one.
            _onTransitionComplete = nullptr;
            SetBackground(*_currentScreen->GetData(), ScreenDirection::Backward);
        }
        // No later GoBack or PopDownTo will meet this entry, so its data is disposed of here.
        data->Dispose();
    } else {
        WriteError(base::CompositeFormat(
            "SM:: SM Could not find open screen matching data (InstanceID: {0}) to close",
            data->DataInstanceID));
    }
}

void ScreenManager::CloseScreen(const toolkit::Element& element, bool isOverlay) {
    if (isOverlay) {
        for (const ScreenPtr& overlay : _overlays) {
            // Returns straight away because RemoveOverlay erases from _overlays, which invalidates
            // the iterators of this loop.
            if (overlay.get() == &element) return RemoveOverlay(*overlay);
        }
        WriteError("Could not close overlay " + element.Name());
    } else if (_currentScreen) {
        if (_currentScreen.get() == &element) {
            CloseScreen(_currentScreen->GetData());
        } else {
            WriteError("Cannot close..current screen " + _currentScreen->Id() + " does not match.");
        }
    }
}

// Asks the screen first, unlike CloseScreen: if CanClose refuses, the screen is told through
// CloseAttempted and stays open. An overlay with this id wins over the current screen and leaves
// through HideOverlay, with its exit animation.
bool ScreenManager::TryCloseScreen(const std::string& id) {
    const ScreenPtr overlay = FindOverlay(id);
    const ScreenPtr screen = overlay ? overlay : _currentScreen;
    if (!screen || screen->Id() != id) return false;
    if (!screen->CanClose()) {
        screen->CloseAttempted();
        return false;
    }
    if (overlay) {
        HideOverlay(overlay);
    } else {
        CloseScreen(_currentScreen->GetData());
    }
    return true;
}

// Disposes of the data of each entry above the given id and leaves that entry on top. An unknown
// id would empty the stack, so callers check StackContains first.
void ScreenManager::PopDownTo(const std::string& id, bool log) {
    while (!_stack.empty() && _stack.back().Id != id) {
        // Copied because pop_back destroys the entry while its data and id are still needed.
        const ScreenStackEntry popped = _stack.back();
        _stack.pop_back();
        popped.Data->Dispose();
        if (log) Write("SM:: Clearing " + popped.Id + " from stack.");
    }
}

// With stack A, B, C and C showing, clearing to A drops C and B and then takes C out. Overlays are
// hidden just when a callback is given, since that path goes through HideAll and waits for them as
// well. An id that is not on the stack falls back to ClearToRoot.
void ScreenManager::ClearToScreen(const std::string& id, Done done) {
    Write("SM:: User Called SM::ClearToScreen " + id);
    if (!StackContains(id)) {
        WriteError("SM:: The specified screen " + id + " is not on the stack!");
        return ClearToRoot(std::move(done));
    }
    PopDownTo(id, true);
    const bool closeCurrent = _currentScreen && _currentScreen->Id() != id;
    if (done) {
        HideAll(closeCurrent, std::move(done));
    } else if (closeCurrent) {
        TakeOut(_currentScreen, ScreenDirection::Backward);
    }
    RefreshDebugText();
}

void ScreenManager::ClearToScreenWith(const std::string& id, const std::string& nextId,
                                      const ScreenDataPtr& next) {
    Write("SM:: User Called SM:ClearToScreenWith " + id);
    if (!StackContains(id)) {
        return Write("SM:: The specified screen " + id + " is not on the stack!, true");
    }
    PopDownTo(id, false);
    // Remembered because ShowScreen can finish the swap within the call when the old screen has no
    // exit transition. If the exit has merely begun, TakeOut ignores the second request.
    const ScreenPtr leaving = _currentScreen;
    ShowScreen(nextId, next);
    // `ShowScreen` may have replaced that screen already.
    if (leaving && leaving == _currentScreen) TakeOut(leaving, ScreenDirection::Forward);
}

void ScreenManager::ClearToRoot(Done done) {
    Write("SM:: User Called SM:ClearToRoot");
    // The stack is emptied before the first Dispose, so code reached from there already finds no
    // history.
    for (const ScreenStackEntry& entry : std::exchange(_stack, {})) entry.Data->Dispose();
    _pending.clear();
    // Otherwise MakeCurrent could push the set-aside screen back if the next one fails to load.
    _replaced.reset();
    HideAll(true, std::move(done));
    RefreshDebugText();
}

void ScreenManager::HideAll(bool current, Done done) {
    // A copy, because hiding can change _overlays. The current screen is added for the wait;
    // IsOpen looks at overlays, so the loop below passes over it.
    std::vector<ScreenPtr> leaving = _overlays;
    if (current && _currentScreen) leaving.push_back(_currentScreen);
    Write(base::CompositeFormat("SM:: SM waiting on {0} screens to close", leaving.size()));
    if (current && _currentScreen) {
        // Set before TakeOut, which runs TakenOut within the call when the screen has no exit
        // transition.
        _onTransitionComplete = [] {};  // show no screen afterwards
        TakeOut(_currentScreen, ScreenDirection::Backward);
    }
    for (const ScreenPtr& overlay : leaving) {
        if (IsOpen(overlay)) HideOverlay(overlay);
    }
    StartRoutine(WaitFor(std::move(leaving), std::move(done)));
}

// Takes its arguments by value because the coroutine outlives the call that started it. The
// condition is tested after the yield, so the callback does not run before the routine is resumed,
// even if nothing has to close.
engine::Routine ScreenManager::WaitFor(std::vector<ScreenPtr> leaving, Done done) {
    do {
        co_yield nullptr;
    } while (std::any_of(leaving.begin(), leaving.end(), [this](const ScreenPtr& screen) {
        return IsOpen(screen) || screen == _transitioningOut;
    }));
    HideBlockingScrim();
    Write(base::CompositeFormat(
        "SM:: WaitUntilTransitionsComplete is complete. ScreenStack: {0} Pending: {1} Overlays: "
        "{2}",
        _stack.size(), _pending.size(), _overlays.size()));
    if (done) done();
}

// Drops everything at once, without exit transitions or hide callbacks. The local list keeps the
// screens alive until both containers are empty and the asset handlers have been released. An exit
// still running ends in TakenOut, which sees that its screen is no longer current and just tears
// it down.
void ScreenManager::ClearStackandQueue() {
    _stack.clear();
    _pending.clear();
    _replaced.reset();
    _onTransitionComplete = nullptr;
    std::vector<ScreenPtr> dropped = std::exchange(_overlays, {});
    if (_currentScreen) dropped.push_back(std::exchange(_currentScreen, nullptr));
    _hiding.clear();
    _transitionScreen.reset();
    _screensContainer->Clear();
    _overlaysContainer->Clear();
    for (const ScreenPtr& screen : dropped) screen->AssetReferenceHandler->Release();
    SetState({});
    HideBlockingScrim();
}

// With Home as an anchor below Shop, asking for Mail drops Shop and opens Mail above Home; without
// an anchor the history is cleared and Mail opens once everything has left. If the id is already
// on the stack, its existing entry is used and the data passed in is ignored.
void ScreenManager::EnsureScreen(const std::string& id, const ScreenDataPtr& data) {
    if (StackContains(id)) return ClearToScreen(id);
    if (const std::string anchor = FindFirstAnchorInStack(); !anchor.empty()) {
        return ClearToScreenWith(anchor, id, data);
    }
    ClearToRoot([this, id, data] { ShowScreen(id, data); });
}

// An id that has no entry in _anchors gets Process.
AnchorBackBehaviour ScreenManager::CheckAnchor(const std::string& id) const {
    const auto anchor = _anchors.find(id);
    return anchor == _anchors.end() ? AnchorBackBehaviour::Process : anchor->second;
}

// Searches from the top, so the anchor nearest to the current screen wins. An empty result tells
// EnsureScreen that the stack holds no anchor.
std::string ScreenManager::FindFirstAnchorInStack() const {
    for (auto entry = _stack.rbegin(); entry != _stack.rend(); ++entry) {
        if (_anchors.contains(entry->Id)) return entry->Id;
    }
    return {};
}

}  // namespace ui
