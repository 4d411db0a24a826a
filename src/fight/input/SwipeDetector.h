#pragma once

#include <optional>

#include "base/Fields.h"
#include "fight/input/TouchDetector.h"

namespace fight {

enum class SwipeDirection { Left, Right, Up, Down };
ENUM_NAMES(SwipeDirection, Left, Right, Up, Down)

struct SwipeOutput {
    int SwipeCount = 0;  ///< 2 for a downward swipe with one finger on each half of the screen
    SwipeDirection Direction = SwipeDirection::Left;
};

/// Recognizes swipes by their speed. A downward swipe is reported a moment later, since a second
/// finger may follow.
class SwipeDetector {
public:
    explicit SwipeDetector(TouchDetector& touches);

    /// With 0, a swipe must cover a whole inch within 1/60 s, with 1 only a twentieth of an inch.
    float Sensitivity() const { return _sensitivity; }
    void SetSensitivity(float sensitivity);

    /// Called once a frame. `now` is the real time in seconds.
    SwipeOutput Update(double now);
    bool HasPendingSwipeDown() const { return _pendingDown.has_value(); }
    void Cancel() { _pendingDown.reset(); }

private:
    struct PendingSwipe {
        float X;  // of the finger
        double CaptureTime;
    };
    TouchDetector& _touches;
    float _sensitivity = 0;
    float _pixelsThreshold = 0;
    std::optional<PendingSwipe> _pendingDown;
};

}  // namespace fight
