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

/// A part of the screen that is a button, without a picture.
class FightButton {
public:
    FightButton(const TouchDetector& touches, float longPressThreshold,
                bool ignoresCompletedTouches)
        : LongPressThreshold(longPressThreshold),
          _touches(touches),
          _ignoresCompletedTouches(ignoresCompletedTouches) {}

    engine::Rect Bounds;  ///< in pixels, y up; its sides belong to it
    float LongPressThreshold;

    FightButtonOutput Update(float delta);
    /// The finger on it does nothing any more.
    void Cancel() { _press = {.IsFinished = true}; }
    /// No finger has been on it.
    void Reset() { _press = {}; }
    /// For developers.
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
