/*
 * Picks swipes out of the finger movements that TouchDetector has gathered since its last
 * EndSampling, so Update must run before that call. A touch whose fastest move exceeds a pixel
 * threshold is completed and turned into a direction. Left, right and up are reported at once,
 * while a downward swipe waits in _pendingDown for a partner on the other half of the screen.
 */
#include "fight/input/SwipeDetector.h"

#include "engine/device/Device.h"

namespace fight {
namespace {

SwipeDirection GetSwipeDirection(engine::Vector2 displacement) {
    constexpr float kCos45 = 0.70710677f;
    const engine::Vector2 way = displacement.Normalized();
    if (way.y >= kCos45) return SwipeDirection::Up;
    if (way.y <= -kCos45) return SwipeDirection::Down;
    return way.x <= -kCos45 ? SwipeDirection::Left : SwipeDirection::Right;
}

bool AreOnBothHalves(float a, float b) {
    const float middle = static_cast<float>(engine::Device::Current().ScreenWidth) / 2;
    // Negative only if the two lie on opposite sides; a finger exactly in the middle is on
    // neither.
    return (a - middle) * (b - middle) < 0;
}

}  // namespace

SwipeDetector::SwipeDetector(TouchDetector& touches) : _touches(touches) { SetSensitivity(0.8f); }

void SwipeDetector::SetSensitivity(float sensitivity) {
    constexpr float dpiOfPhones = 300;
    _sensitivity = sensitivity;
    const float dpi = engine::Device::Current().Dpi;
    const float slowness = 1 - engine::Clamp01(sensitivity);
    // A sensitivity of 0.8 gives 0.2 * 0.2 * 0.95 + 0.05 = 0.088 inches, or 26.4 pixels at 300
    // dpi.
    _pixelsThreshold = (slowness * slowness * 0.95f + 0.05f) * (dpi > 0 ? dpi : dpiOfPhones);
}

SwipeOutput SwipeDetector::Update(double now) {
    constexpr double kDoubleSwipeThreshold = 0.05;
    SwipeOutput output;
    const auto& touches = _touches.ActiveTouches();
    for (size_t i = 0; i < touches.size(); ++i) {
        const TouchInstance& touch = touches[i];
        if (touch.Completed || touch.FastestMove.Length() <= _pixelsThreshold) continue;
        _touches.CompleteTouch(i);
        const SwipeDirection direction = GetSwipeDirection(touch.FastestMove);
        const float x = touch.CurrentPosition.x;
        if (direction != SwipeDirection::Down) {
            output = {1, direction};
            _pendingDown.reset();
        } else if (_pendingDown && AreOnBothHalves(_pendingDown->X, x)) {
            output = {2, direction};
            _pendingDown.reset();
        } else {
            _pendingDown = {x, now};
        }
    }
    // A swipe captured in this call has an age of 0, so it waits for at least one more call.
    if (_pendingDown && now - _pendingDown->CaptureTime >= kDoubleSwipeThreshold) {
        output = {1, SwipeDirection::Down};
        _pendingDown.reset();
    }
    return output;
}

}  // namespace fight
