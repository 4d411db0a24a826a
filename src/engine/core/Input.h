#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "base/Observable.h"
#include "engine/math/Math.h"

namespace engine {

enum class TouchPhase { None, Began, Moved, Ended, Canceled, Stationary };

/// A finger on the screen. The mouse counts as finger 0 while its left button is down. Positions
/// are in pixels with y pointing up, times in seconds since the program started.
struct Finger {
    int Index = 0;
    Vector2 Position;
    TouchPhase Phase = TouchPhase::None;
    double StartTime = 0;
    double Time = 0;       ///< time of this event
    bool IsMouse = false;  ///< true for the mouse, which also sends its own events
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
    Vector2 Delta;  ///< in notches; y is positive away from the user
};
/// A key press or release. Codes are ASCII for keys that have a character. The others are 271
/// (Enter on the keypad), 273 to 276 (up, down, right, left), 277 (Insert), 278 (Home), 279 (End),
/// 280 and 281 (page up, page down), 282 to 293 (F1 to F12), and 303 to 308 (right and left Shift,
/// Control, Alt).
struct Key {
    int Code = 0;
    bool Down = false;
    bool Repeat = false;
    bool Shift = false, Control = false;
};
struct Text {
    std::string Typed;
};

/// User input. The window, or a test, queues events; the frame's `Events` step publishes them. Main
/// thread only.
class Input {
public:
    using Event = std::variant<Finger, MouseMove, MouseButton, Wheel, Key, Text>;

    /// Queues an event for the next `Dispatch`.
    void Push(Event event) { _queue.push_back(std::move(event)); }
    void Dispatch();

    const base::Observable<Finger>& FingerDown() const { return _fingerDown; }
    const base::Observable<Finger>& FingerMove() const { return _fingerMove; }
    /// Sent when a finger leaves the screen, or, with the phase `Canceled`, when the system takes
    /// the touch away.
    const base::Observable<Finger>& FingerUp() const { return _fingerUp; }
    /// All events, in the order in which they happened.
    const base::Observable<Event>& Events() const { return _events; }
    /// The device's back action: the back button, or Escape.
    const base::Observable<base::Unit>& Back() const { return _back; }

    /// The fingers on the screen, in the order in which they touched it.
    const std::vector<Finger>& Fingers() const { return _fingers; }
    Vector2 MousePosition() const { return _mousePosition; }

    /// The direction of gravity, in units of the earth's gravity. Empty if the device has no
    /// sensor.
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
