#include "fight/input/FightButton.h"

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
    if (touch && !_finished) {
        isNew = !_pressed;
        if (_pressed && !touch->IsLifted) _pressedTime += delta;
        _pressed = true;
        _longPressed = _longPressed || _pressedTime >= LongPressThreshold;
    }
    if (touch && !touch->IsLifted) return {.Pressed = _pressed, .LongPressed = _longPressed};
    // Who comes and goes in one frame has pressed it for that frame.
    const FightButtonOutput output{
        .Pressed = isNew, .Released = _pressed, .LongPressedReleased = _longPressed};
    _pressed = _longPressed = _finished = false;
    _pressedTime = 0;
    return output;
}

void FightButton::Cancel() {
    _pressed = _longPressed = false;
    _finished = true;
    _pressedTime = 0;
}

}  // namespace fight
