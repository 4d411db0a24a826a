/*
 * Turns the touches within a rectangle into press, hold and release. `Update` keeps the press in
 * `_press` from frame to frame until the finger lifts, disappears or leaves the bounds, then
 * reports the release and starts over.
 */
#include "fight/input/FightButton.h"

#include "base/CompositeFormat.h"

namespace fight {

const TouchInstance* FightButton::FindTouch() const {
    for (const TouchInstance& touch : _touches.ActiveTouches()) {
        const engine::Vector2 at = touch.CurrentPosition;
        const bool isInBounds = at.x >= Bounds.x && at.y >= Bounds.y && at.x <= Bounds.Right() &&
                                at.y <= Bounds.Bottom();
        if (isInBounds && !(_ignoresCompletedTouches && touch.Completed)) return &touch;
    }
    return nullptr;
}

FightButtonOutput FightButton::Update(float delta) {
    const TouchInstance* const touch = FindTouch();
    bool isNew = false;
    // After `Cancel`, nothing is recorded while the finger stays, so its lift doesn't report a
    // release either.
    if (touch && !_press.IsFinished) {
        isNew = !_press.IsPressed;
        // The first frame counts as 0 seconds, and the frame of the lift adds nothing. With a
        // threshold of 0.2 at 60 frames per second, a press becomes long 12 frames after it began.
        if (!isNew && !touch->IsLifted) _press.Time += delta;
        _press.IsPressed = true;
        _press.IsLong = _press.IsLong || _press.Time >= LongPressThreshold;
    }
    if (touch && !touch->IsLifted) {
        return {
            .Pressed = _press.IsPressed, .LongPressed = _press.IsLong, .PressedTime = _press.Time};
    }
    // A finger that comes and goes within a frame has pressed the button for that frame.
    const FightButtonOutput output{.Pressed = isNew,
                                   .Released = _press.IsPressed,
                                   .LongPressedReleased = _press.IsLong,
                                   .PressedTime = _press.Time};
    Reset();
    return output;
}

std::string FightButton::GetDebugString() const {
    return base::CompositeFormat("Finished {0} LP {1} P {2} PT {3}", _press.IsFinished,
                                 _press.IsLong, _press.IsPressed, _press.Time);
}

}  // namespace fight
