#pragma once

#include <optional>

#include "base/Fields.h"
#include "fight/input/TouchDetector.h"

namespace fight {

enum class SwipeDirection { Left, Right, Up, Down };
ENUM_NAMES(SwipeDirection, Left, Right, Up, Down)

struct SwipeOutput {
    int SwipeCount = 0;  ///< 2 for one down with two fingers, on both halves of the screen
    SwipeDirection Direction = SwipeDirection::Left;
};

/// Knows a swipe by its speed. One down is told a moment later, since a second finger may follow.
class SwipeDetector {
public:
    explicit SwipeDetector(TouchDetector& touches);

    /// 0 needs a whole inch within 1/60 s, 1 a twentieth.
    float Sensitivity() const { return _sensitivity; }
    void SetSensitivity(float sensitivity);

    /// Once a frame; `now` is the real time.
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
