#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "base/Observable.h"
#include "engine/math/Math.h"

namespace engine {

enum class TouchPhase { None, Began, Moved, Ended, Canceled, Stationary };

/// A finger on the screen; the mouse with its left button down is finger 0. Positions are in
/// pixels, y up; times in seconds since the program started.
struct Finger {
    int Index = 0;
    Vector2 Position;
    TouchPhase Phase = TouchPhase::None;
    double StartTime = 0;
    double Time = 0;       ///< of this event
    bool IsMouse = false;  ///< which also tells of itself by its own events
};

struct MouseMove {
    Vector2 Position;
};
struct MouseButton {
    int Button = 0;  ///< 0 left, 1 right, 2 middle
    bool Down = false;
    Vector2 Position;
};
struct Wheel {
    Vector2 Position;
    Vector2 Delta;  ///< in notches; y away from the user
};
/// Codes are ASCII for keys that have a character, and above that 271 (enter on the keypad), 273 to
/// 276 (up, down, right, left), 277 insert, 278 home, 279 end, 280 and 281 (page up, page down),
/// 282 to 293 (F1 to F12), 303 to 308 (right and left shift, control, alt).
struct Key {
    int Code = 0;
    bool Down = false;
    bool Repeat = false;
    bool Shift = false, Control = false;
};
struct Text {
    std::string Typed;
};

/// What the user does. Events come from the window, or from a test, wait for the frame's event step
/// and are published there. Main thread only.
class Input {
public:
    using Event = std::variant<Finger, MouseMove, MouseButton, Wheel, Key, Text>;

    /// Queues an event for the next `Dispatch`.
    void Push(Event event) { _queue.push_back(std::move(event)); }
    void Dispatch();

    const base::Observable<Finger>& FingerDown() const { return _fingerDown; }
    const base::Observable<Finger>& FingerMove() const { return _fingerMove; }
    /// Comes when a finger has left, also when the system took it away: its phase is `Canceled`.
    const base::Observable<Finger>& FingerUp() const { return _fingerUp; }
    /// Everything, in the order in which it happened.
    const base::Observable<Event>& Events() const { return _events; }
    /// The device's back action: the back button, or Escape.
    const base::Observable<base::Unit>& Back() const { return _back; }

    /// The fingers on the screen, in the order in which they went down.
    const std::vector<Finger>& Fingers() const { return _fingers; }
    Vector2 MousePosition() const { return _mousePosition; }

    /// Where down is, in units of the earth's gravity; none where there is no sensor.
    std::optional<Vector3> Gravity;

private:
    void Track(const Finger& finger);

    std::vector<Event> _queue;
    std::vector<Event> _dispatching;
    std::vector<Finger> _fingers;
    Vector2 _mousePosition;
    base::Subject<Finger> _fingerDown, _fingerMove, _fingerUp;
    base::Subject<Event> _events;
    base::Subject<base::Unit> _back;
};

}  // namespace engine
