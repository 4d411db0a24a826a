/*
 * Gathers readiness reports from below an element and turns them into one overall state. An
 * emitter sends an event when its status changes; the handler on an ancestor records it per
 * sender, stops it there and recomputes the overall state. That state goes to the callback if
 * there is one, otherwise to the target's visibility. A repeating check drops senders that were
 * destroyed or left the panel, so they can't hold the result back.
 */
#include "ui/foundation/elements/Readiness.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"

using toolkit::Element;

namespace ui {

namespace {
constexpr double Patience = 1000;  // milliseconds
}

void ReadinessStatusEventEmitter::SetStatus(ReadinessState status) {
    if (status == _status) return;
    _status = status;
    _element.Send(ReadinessChangedEvent(status));
}

ReadinessStatusHandler::ReadinessStatusHandler(Element& target,
                                               VisualElementEnvironment environment)
    : _target(target) {
    _changes = target.On<ReadinessChangedEvent>([this](auto& event) { Take(event); });
    _detachChecker = target.Schedule([this](auto) { ForgetDetached(); })->Every(0);
    if (environment == VisualElementEnvironment::Runtime) {
        _timeout = target.Schedule([this](auto) { LogSlowOnes(); })->StartingIn(Patience);
    }
}

ReadinessStatusHandler::~ReadinessStatusHandler() {
    // The scheduled items capture `this`, so they must not run once the handler is gone.
    _detachChecker->Pause();
    if (_timeout) _timeout->Pause();
}

void ReadinessStatusHandler::Take(ReadinessChangedEvent& event) {
    const auto known = std::find_if(_tracked.begin(), _tracked.end(), [&](const Tracked& tracked) {
        return tracked.Element.lock().get() == event.Target();
    });
    if (known == _tracked.end()) {
        _tracked.push_back({event.Target()->weak_from_this(), event.Status});
    } else {
        known->State = event.Status;
    }
    event.StopPropagation();
    // Restarts the wait, so the log comes 1000 ms after the latest report rather than after the
    // handler's creation.
    if (_timeout) _timeout->ExecuteLater(Patience);
    Update();  // last, since the callback may throw, or destroy this handler
}

void ReadinessStatusHandler::ForgetDetached() {
    const size_t forgotten = std::erase_if(_tracked, [](const Tracked& tracked) {
        const auto element = tracked.Element.lock();
        return !element || !element->GetPanel();
    });
    if (forgotten) Update();
}

// With nothing tracked, all_of is true and the result is Ready, so forgetting the last unready
// element reveals the target. Uninitialized counts as not ready.
ReadinessState ReadinessStatusHandler::Overall() const {
    const bool ready = std::all_of(_tracked.begin(), _tracked.end(), [](const Tracked& tracked) {
        return tracked.State == ReadinessState::Ready;
    });
    return ready ? ReadinessState::Ready : ReadinessState::NotReady;
}

void ReadinessStatusHandler::Update() {
    const ReadinessState overall = Overall();
    // `_last` starts as Uninitialized, which Overall never returns, so the first update is always
    // passed on. Later ones are passed on only if the state differs.
    if (std::exchange(_last, overall) == overall) return;
    // Calls a copy, because the callback may destroy this handler and with it the original
    // function. Nothing here may touch members after the call.
    if (const auto told = OnReadinessStateChanged) return told(overall);
    _target.InlineStyle().SetVisibility(overall == ReadinessState::Ready
                                            ? toolkit::Visibility::Visible
                                            : toolkit::Visibility::Hidden);
}

void ReadinessStatusHandler::LogSlowOnes() const {
    if (Overall() == ReadinessState::Ready) return;
    std::string text =
        "ReadinessStatusHandler for '" + _target.Name() + "' has slow dependencies:\n";
    for (const auto& [weak, state] : _tracked) {
        if (state == ReadinessState::Ready) continue;
        const auto element = weak.lock();
        const std::string stateName = base::TextOf(state);
        if (const auto* own = dynamic_cast<VisualElementWithSubscriptions*>(element.get())) {
            text +=
                base::CompositeFormat("'{0}' [{1}] ({2}) is {3}\n", own->Name(), own->Identifier(),
                                      toolkit::TypeOf(*own).Text(), stateName);
        } else {
            text += base::CompositeFormat("(null) is {0}\n", stateName);
        }
    }
    engine::Log::Information(text);
}

void BasicReadinessStatusHandler::Bind() { _handler.emplace(*this, Environment()); }

void BasicReadinessStatusHandler::Dispose() {
    _handler.reset();
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
