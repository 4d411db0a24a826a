#pragma once

#include "fight/input/TouchDetector.h"

namespace fight {

struct FightButtonOutput {
    bool Pressed = false;
    bool LongPressed = false;
    bool Released = false;
    bool LongPressedReleased = false;  ///< `Released` after a long press
    float PressedTime = 0;             ///< in seconds
};

/// An invisible button that covers a part of the screen.
class FightButton {
public:
    FightButton(const TouchDetector& touches, float longPressThreshold,
                bool ignoresCompletedTouches)
        : LongPressThreshold(longPressThreshold),
          _touches(touches),
          _ignoresCompletedTouches(ignoresCompletedTouches) {}

    engine::Rect Bounds;  ///< in pixels, with y pointing up; the edges are part of the button
    float LongPressThreshold;

    FightButtonOutput Update(float delta);
    /// Ignores the finger on the button until it is lifted.
    void Cancel() { _press = {.IsFinished = true}; }
    /// Forgets the current press.
    void Reset() { _press = {}; }
    /// Describes the current press, for developers.
    std::string GetDebugString() const;

private:
    struct Press {
        bool IsPressed = false, IsLong = false;
        bool IsFinished = false;
        float Time = 0;
    };
    const TouchInstance* FindTouch() const;

    const TouchDetector& _touches;
    const bool _ignoresCompletedTouches;
    Press _press;
};

}  // namespace fight
