#include "engine/core/Ease.h"

#include "engine/math/Math.h"

namespace engine {
namespace {

using Curve = float (*)(float);

float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
float Expo(float t) { return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(std::max(0.f, 1 - t * t)); }
float Elastic(float t) {
    if (t <= 0 || t >= 1) return Clamp01(t);
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * Pi / 0.3f);
}
float SwingBack(float t, float by) { return t * t * ((by + 1) * t - by); }
float Back(float t) { return SwingBack(t, 1.70158f); }
// Swings back further than `Back`, because `InOutBack` halves the distance.
float HalfBack(float t) { return SwingBack(t, 1.70158f * 1.525f); }
float Bounce(float t) {
    t = 1 - t;
    float height;
    if (t < 1 / 2.75f) {
        height = 7.5625f * t * t;
    } else {
        const float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
        const float floor = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
        t -= middle / 2.75f;
        height = 7.5625f * t * t + floor;
    }
    return 1 - height;
}

// The In curves. Each Out curve is the mirror image of its In curve, and each InOut curve consists
// of half of each.
constexpr Curve InCurves[] = {Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce};

}  // namespace

float Evaluate(Ease ease, float t) {
    t = Clamp01(t);
    if (ease == Ease::Linear) return t;
    if (ease >= Ease::Flash) {
        // Swings out and back twice; the variants fade the swing in, out, or both.
        const float swing = PingPong(t * 2, 1);
        switch (ease) {
            case Ease::InFlash:
                return swing * t;
            case Ease::OutFlash:
                return swing * (1 - t);
            case Ease::InOutFlash:
                return swing * (1 - std::abs(2 * t - 1));
            default:
                return swing;
        }
    }
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const Curve in = ease == Ease::InOutBack ? HalfBack : InCurves[index / 3];
    switch (index % 3) {
        case 0:
            return in(t);
        case 1:
            return 1 - in(1 - t);
        default:
            return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}

}  // namespace engine
