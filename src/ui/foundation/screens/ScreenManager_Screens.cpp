/*
 * Moves screens in and out one at a time. Requests go into _pending; ShowNextInQueue picks the
 * next entry from there or, if it is empty, from the top of _stack, and MakeCurrent loads it.
 * TakeIn and TakenIn begin and end the entrance, TakeOut and TakenOut the exit, and TakenOut
 * normally leads back to ShowNextInQueue. _onTransitionComplete, if set, replaces that step and is
 * used once. _currentState guards the cycle: no new screen is picked while a transition runs.
 */
#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

using Priority = ScreenTransition::PriorityType;

// Apart from what is showing, just the end of the queue that the new entry would join is checked.
// With A, B pending, queueing B is a duplicate but queueing A is not; for other priorities it is
// the reverse.
bool ScreenManager::IsDuplicate(const std::string& id, const ScreenData& data) {
    if (!data.IgnoreDuplicates) return false;
    if (IsShowing(id)) {
        Write("SM:: SM Ignored Show Screen because duplicates are set to ignore and " + id +
              " is showing.");
        return true;
    }
    if (_pending.empty()) return false;
    return (data.priority == Priority::Queue ? _pending.back() : _pending.front()).Id == id;
}

// The current screen gives way to an immediate one; with other priorities the new entry waits
// until the current screen closes. A screen that gives way keeps its stack entry: with A showing,
// an immediate B makes the stack A, B, and closing B brings A back.
void ScreenManager::ShowScreen(const std::string& id, const ScreenDataPtr& data) {
    Write("SM:: ShowScreen() ID:" + id + " data.BgType:" + data->BgType.value_or(""));
    SetRootBackgroundVisible(true);
    if (IsDuplicate(id, *data)) return;
    SetBackground(*data, ScreenDirection::Forward);
    if (data->priority == Priority::Queue) {
        Write("SM:: " + id + " added to end of Pending Queue.");
        _pending.push_back({id, data});
    } else {
        Write("SM:: " + id + " added to front of Pending Queue.");
        _pending.push_front({id, data});
    }

    if (!_currentScreen) {
        ShowNextInQueue(ScreenDirection::Forward);
    } else if (data->priority == Priority::Immediate) {
        // Set before TakeOut, which reports this id as the screen to follow.
        _transitionScreen = _pending.front();
        if (_currentState == ScreenStates::Idle || _currentState == ScreenStates::ShowingScreen) {
            Write("SM:: Immediate priority screen has forced transition out.");
            TakeOut(_currentScreen, ScreenDirection::Forward);
        } else {
            // TakenIn or TakenOut runs this when the current transition ends.
            _onTransitionComplete = [this] { ShowNextInQueue(ScreenDirection::Forward); };
            Write("SM:: SM is in transition, cannot show " + id + " until " + _currentScreen->Id() +
                  " completes.");
        }
    }
    RefreshDebugText();
}

// Tries entries until one can be shown. An entry that fails is dropped, and the loop ends with
// nothing shown once both the queue and the stack are empty.
void ScreenManager::ShowNextInQueue(ScreenDirection direction) {
    for (;;) {
        Write(base::CompositeFormat("SM:: Showing next in queue. Current queue count: {0}",
                                    _pending.size()));
        if (!_pending.empty() || !_stack.empty()) SetRootBackgroundVisible(true);
        // A transition is under way, so the entries stay where they are.
        if (_currentState != ScreenStates::Idle && _currentState != ScreenStates::ShowingScreen) {
            return;
        }
        if (!_pending.empty()) {
            // A copy, since pop_front destroys the queue's own entry.
            const ScreenStackEntry entry = _pending.front();
            _pending.pop_front();
            if (const ScreenPtr screen = MakeCurrent(entry, direction, true)) {
                SetBackground(*entry.Data, ScreenDirection::Forward);
                return TakeIn(screen, ScreenDirection::Forward, entry.Data->IncludeBlockingScrim);
            }
            WriteError("Screen type or sub-type not found in visual element!");
        } else {
            Write("SM:: Queue empty, returning to the stack");
            if (_stack.empty()) return;
            // The entry stays on the stack while its screen shows, which is why MakeCurrent is
            // told not to push it again.
            const ScreenStackEntry entry = _stack.back();
            if (const ScreenPtr screen = MakeCurrent(entry, direction, false)) {
                SetBackground(*entry.Data, direction);
                return TakeIn(screen, direction, true);
            }
            WriteError("Warning: popping the invalid screen off the stack!");
            _stack.pop_back();
        }
    }
}

// Loads and sets up a screen and makes it the current one, or returns null and leaves the current
// screen as it was. An exception from Setup is logged and treated like a failed load, so that
// ShowNextInQueue can go on to another entry.
ScreenManager::ScreenPtr ScreenManager::MakeCurrent(const ScreenStackEntry& entry,
                                                    ScreenDirection direction, bool push) {
    _transitionScreen.reset();
    // Taken whatever the outcome, so that a set-aside entry serves a single attempt.
    const auto replaced = std::exchange(_replaced, std::nullopt);
    ScreenPtr screen = Load(entry.Id);
    if (screen) {
        entry.Data->ScreenDirection = direction;
        try {
            screen->Setup(entry.Id, entry.Data, false);
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "The screen " + entry.Id);
            std::exchange(screen, nullptr)->TearDown();
        }
    }
    if (!screen) {
        // Restore the screen that was to be replaced.
        if (push && replaced) _stack.push_back(*replaced);
        return nullptr;
    }
    // Pushed before the entrance starts, because TakenIn takes the show callback from the top of
    // the stack.
    if (push) _stack.push_back(entry);
    _currentScreen = screen;
    Write("SM:: Current Screen is now " + entry.Id);
    RequestHeader(*entry.Data);
    return screen;
}

// Values set on the screen data override those in its HeaderData, which is modified in place.
// Without HeaderData a new one is built if HeaderState is set; with neither, the header stays as
// it is.
void ScreenManager::RequestHeader(const ScreenData& data) {
    if (const HeaderDataPtr& header = data.HeaderData) {
        if (!data.HeaderTitle.empty()) header->Title = data.HeaderTitle;
        if (data.HeaderState) header->State = *data.HeaderState;
        if (data.OnBackOverride) header->OnBackCallback = data.OnBackOverride;
        SetHeaderState(header);
    } else if (data.HeaderState) {
        SetHeaderState(
            std::make_shared<HeaderData>(*data.HeaderState, data.HeaderTitle, data.OnBackOverride));
    }
}

void ScreenManager::TakeIn(ScreenPtr screen, ScreenDirection direction, bool withScrim) {
    const std::string& id = screen->Id();
    Write("SM:: SM transitioning in screen " + id);
    // The same instance may come back while it is still leaving; TakenIn would ignore it if the
    // mark stayed.
    if (_transitioningOut == screen) _transitioningOut = nullptr;
    SetState({ScreenEventType::Screen, ScreenStates::TransitionIn, id, id, direction});
    // Checked after SetState because the observers it notifies may have cleared the manager.
    if (!_currentScreen) return Write("SM:: SM cannot transition In -- current screen is null");
    if (withScrim) ShowBlockingScrim();
    _screensContainer->Add(screen);
    SwapPanelSettings(_currentScreen->Id());
    if (!_currentScreen->TransitionIn) {
        screen->InlineStyle().SetTop(toolkit::Length(0));
        return TakenIn(screen);
    }
    try {
        screen->Show([this, screen] { TakenIn(screen); }, direction);
    } catch (const std::exception& error) {
        WriteError(base::CompositeFormat(
            "ScreenManager caught an exception during a screen({0}) Show call:\n{1}",
            toolkit::TypeOf(*screen).Text(), error.what()));
        throw;
    }
}

void ScreenManager::TakenIn(ScreenPtr screen) {
    // The entrance animation may end after the screen has started to close, or has been closed.
    if (screen != _currentScreen || screen == _transitioningOut) return;
    Write("SM:: SM Transition In Complete");
    // Restarted here so that the time shown leaves out the entrance.
    screen->ShowDurationStopwatch.Restart();
    _shownSince = engine::Time().time;
    SetState({ScreenEventType::Screen, ScreenStates::ShowingScreen, screen->Id()});
    if (!_stack.empty()) {
        // Copied because the listeners and the callback may change the stack.
        const ScreenDataPtr data = _stack.back().Data;
        if (ScreenListeners) ScreenListeners(*data);
        Write("SM:: SM invoking " + _stack.back().Id + " show callback");
        if (data->ShowCallback) data->ShowCallback();
    }
    // A screen requested during the entrance takes over now, without an exit transition for this
    // one. The conditions are tested again since the callbacks above may have closed this screen.
    // The member is cleared before the call, so the function can set a new one.
    if (_onTransitionComplete && screen == _currentScreen && screen != _transitioningOut) {
        screen->RemoveFromHierarchy();
        screen->TearDown();
        std::exchange(_onTransitionComplete, nullptr)();
    }
    screen->OnTransitionComplete(ScreenBase::TransitionType::TransitionIn);
}

// Without a TransitionOut, TakenOut runs before this returns, so callers must have updated the
// queue, the stack and _onTransitionComplete beforehand. A second request for a screen that is
// already leaving is ignored.
void ScreenManager::TakeOut(ScreenPtr screen, ScreenDirection direction) {
    if (screen == _transitioningOut) {
        return Write("SM:: ScreenTransitionOut " + screen->Id() +
                     " ignored, already transitioning out");
    }
    _transitioningOut = screen;
    screen->ShowDurationStopwatch.Stop();
    const base::Ticks shown = screen->ShowDurationStopwatch.Elapsed();
    Write(
        base::CompositeFormat("SM:: ScreenTransitionOut {0} - Shown for {1}", screen->Id(), shown));
    SetState({ScreenEventType::Screen, ScreenStates::TransitionOut, screen->Id(),
              _transitionScreen ? _transitionScreen->Id : std::string(), direction, shown});
    if (!screen->TransitionOut) return TakenOut(screen);
    screen->Hide([this, screen] { TakenOut(screen); }, direction);
}

void ScreenManager::TakenOut(ScreenPtr screen) {
    Write("SM:: Transition Out Complete. " + screen->Id());
    if (_transitioningOut == screen) _transitioningOut = nullptr;
    screen->RemoveFromHierarchy();
    if (screen != _currentScreen) return screen->TearDown();  // everything was cleared meanwhile

    // Cleared before the hide callback runs, so that a screen shown from there starts at once
    // instead of waiting for this one.
    _currentScreen = nullptr;
    _transitionScreen.reset();
    SetState({});
    screen->TearDown();
    if (const ScreenDataPtr data = screen->GetData()) {
        Write("SM:: SM invoking " + screen->Id() + " hide callback");
        if (data->HideCallback) data->HideCallback();
    }
    if (_onTransitionComplete) {
        std::exchange(_onTransitionComplete, nullptr)();
    } else {
        ShowNextInQueue(ScreenDirection::Backward);
    }
}

// With stack A, B and B showing, this disposes of B's data, takes B out and returns A's id, or an
// empty string if nothing lies below. A pending screen still comes before A, because
// ShowNextInQueue looks at the queue first. A further call pops another entry even while B is
// still leaving, which is why CloseScreen checks the top of the stack first.
std::string ScreenManager::GoBack() {
    std::string next;
    if (_currentScreen) {
        if (!_stack.empty()) {
            const ScreenDataPtr left = _stack.back().Data;
            _stack.pop_back();
            left->Dispose();
        }
        if (!_stack.empty()) {
            _transitionScreen = _stack.back();
            next = _stack.back().Id;
        }
        // The next screen appears once this one has disappeared.
        TakeOut(_currentScreen, ScreenDirection::Backward);
    } else if (!_stack.empty()) {
        ShowNextInQueue(ScreenDirection::Backward);
    }
    if (_stack.empty()) HideBlockingScrim();
    RefreshDebugText();
    return next;
}

void ScreenManager::TryGoBack() {
    if (!_stack.empty()) GoBack();
}

// With stack A, B, replacing B by C sets B's entry aside in _replaced and ends with A, C. If C
// cannot be loaded, MakeCurrent puts B back and the stack is A, B again. The new entry goes to the
// front of the queue whatever its priority.
void ScreenManager::ReplaceScreen(const std::string& id, const ScreenDataPtr& data) {
    _pending.push_front({id, data});
    if (_currentScreen) {
        if (!_stack.empty()) {
            _replaced = _stack.back();
            _stack.pop_back();
        }
        TakeOut(_currentScreen, ScreenDirection::Backward);
    } else {
        ShowNextInQueue(ScreenDirection::Forward);
    }
    RefreshDebugText();
}

void ScreenManager::Next() {
    if (_currentScreen) _currentScreen->Next();
}

void ScreenManager::GoTo(int index) {
    if (_currentScreen) _currentScreen->GoTo(index);
}

// The state is stored before observers are told, so that what they call on the manager sees the
// new value.
void ScreenManager::SetState(const ScreenStateInfo& info) {
    Write("SM:: Set State " + base::TextOf(info.ScreenState));
    _currentState = info.ScreenState;
    RefreshDebugText();
    _state.OnNext(info);
}

// A scrim that is already shown is left alone. If it is fading out, that fade is killed first,
// since its end would remove the scrim, and the scrim then fades in again from 0.
void ScreenManager::ShowBlockingScrim() {
    if (!_root || !_blockingScrim) return;
    const bool isLeaving = _scrimFade && _scrimFade->IsActive() && _blockingScrim->Parent();
    if (_blockingScrim->Parent() && !isLeaving) return;
    if (isLeaving) _scrimFade->Kill();
    _scrimFade = nullptr;
    // Index 0 puts the scrim behind the other children of the root.
    _root->Insert(0, _blockingScrim);
    _blockingScrim->InlineStyle().SetOpacity(0);
    MarbolenTween::FadeFromTo(*_blockingScrim, 0, 1, 0.25f);
}

// Fades from the present opacity, so a scrim caught halfway through its entrance does not jump to
// full. It stays in the tree until the fade ends, and calls made meanwhile do nothing.
void ScreenManager::HideBlockingScrim() {
    if (!_blockingScrim || !_blockingScrim->Parent()) return;
    if (_scrimFade && _scrimFade->IsActive()) return;
    _scrimFade = MarbolenTween::FadeFromTo(
        *_blockingScrim, _blockingScrim->ResolvedStyle().Opacity, 0, 0.15f, engine::Ease::OutCirc,
        0, [scrim = _blockingScrim] { scrim->RemoveFromHierarchy(); });
}

}  // namespace ui
