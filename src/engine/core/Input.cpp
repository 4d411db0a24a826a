/*
 * Publishes the queued input events in order and keeps the state that can be polled between them.
 * Fingers and the mouse position are updated before an event goes out to the general subscribers,
 * so these see the new state. A finger event reaches the finger subjects first.
 */
#include "engine/core/Input.h"

#include <algorithm>

#include "engine/device/Log.h"

namespace engine {
namespace {

constexpr int Escape = 27;

// An exception in one subscriber must not keep the event from the others.
template <class T>
void Publish(const base::Subject<T>& subject, const T& value) {
    try {
        subject.OnNext(value);
    } catch (...) {
        Log::Exception(std::current_exception(), "Input");
    }
}

}  // namespace

void Input::Dispatch() {
    // Events that subscribers push meanwhile wait for the next frame.
    _dispatching.swap(_queue);
    for (const Event& event : _dispatching) {
        if (const auto* finger = std::get_if<Finger>(&event)) Track(*finger);
        if (const auto* move = std::get_if<MouseMove>(&event)) _mousePosition = move->Position;
        if (const auto* button = std::get_if<MouseButton>(&event)) {
            _mousePosition = button->Position;
        }
        Publish(_events, event);
        const auto* key = std::get_if<Key>(&event);
        // Holding Escape down goes back only once, as repeats are ignored.
        if (key && key->Code == Escape && key->Down && !key->Repeat) Publish(_back, {});
    }
    _dispatching.clear();
}

void Input::Track(const Finger& event) {
    const auto known = std::find_if(_fingers.begin(), _fingers.end(),
                                    [&](const Finger& f) { return f.Index == event.Index; });
    if (event.Phase == TouchPhase::Began) {
        Finger finger = event;
        finger.StartTime = event.Time;
        // A finger that begins again without having ended is replaced and moves to the end of the
        // list, without a `FingerUp`.
        if (known != _fingers.end()) _fingers.erase(known);
        _fingers.push_back(finger);
        Publish(_fingerDown, finger);
        return;
    }
    if (known == _fingers.end()) return;
    Finger finger = event;
    // Keeps the time of the first touch: a finger down at 2.0 and up at 2.3 reports a start of
    // 2.0.
    finger.StartTime = known->StartTime;
    if (event.Phase == TouchPhase::Moved) {
        *known = finger;
        Publish(_fingerMove, finger);
    } else {
        // Removed first, so `Fingers` no longer contains it when subscribers hear of the release.
        _fingers.erase(known);
        Publish(_fingerUp, finger);
    }
}

}  // namespace engine
