/*
 * Evaluates keyed curves and gradients and looks up layer numbers. Both kinds of keys are searched
 * in the same way: a binary search finds the first key after the given time, and the value comes
 * from that key and the one before it. This relies on the keys being sorted by time. Curves blend
 * with the keys' slopes, gradients in a straight line.
 */
#include "engine/core/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    const float slope = (endValue - startValue) / (endTime - startTime);
    return {{{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}}};
}

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    const auto next = std::upper_bound(Keys.begin(), Keys.end(), time,
                                       [](float t, const Key& key) { return t < key.Time; });
    if (next == Keys.begin()) return Keys.front().Value;
    if (next == Keys.end()) return Keys.back().Value;
    // Here `a.Time <= time < b.Time`, so `length` is above 0 even if several keys share a time.
    const Key &a = next[-1], &b = *next;
    if (!std::isfinite(a.OutTangent) || !std::isfinite(b.InTangent)) return a.Value;
    const float length = b.Time - a.Time, t = (time - a.Time) / length;
    const float t2 = t * t, t3 = t2 * t;
    // Cubic Hermite blend; slopes are per unit of time, hence the factor `length`. From (0, 0) to
    // (2, 4) with slopes of 2, time 1 gives 0.5 + 2 - 0.5 = 2.
    return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.OutTangent +
           (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * b.InTangent;
}

namespace {

template <class Key, class Value>
Value Between(const std::vector<Key>& keys, float time, Value otherwise) {
    if (keys.empty()) return otherwise;
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float t, const Key& key) { return t < key.Time; });
    if (next == keys.begin()) return keys.front().Value;
    if (next == keys.end()) return keys.back().Value;
    return Lerp(next[-1].Value, next->Value, InverseLerp(next[-1].Time, next->Time, time));
}

}  // namespace

Color Gradient::Evaluate(float time) const {
    Color color = Between(Colors, time, Color::White);
    // Replaces whatever alpha the color keys carry.
    color.a = Between(Alphas, time, 1.f);
    return color;
}

int LayerByName(std::string_view name) {
    static constexpr std::pair<std::string_view, int> Layers[] = {
        {"Default", 0}, {"UI", 5}, {"BakedReflection", 6}, {"RealtimeReflection", 7}};
    for (const auto& [layer, number] : Layers) {
        if (layer == name) return number;
    }
    return -1;
}

}  // namespace engine
