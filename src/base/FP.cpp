/*
 * Computes roots, sines, rotations, curve values and decimal text for fixed-point numbers with
 * integer arithmetic alone. Angles in degrees are first reduced to 2^32 steps per turn. The cosine
 * is then a sine a quarter turn further on, and the overflow of `uint32_t` does the wrapping.
 */
#include "base/FP.h"

#include <algorithm>
#include <array>
#include <bit>

namespace base {

namespace {

// Newton's method from above: the start is a power of two greater than the true root, so the
// guesses fall until they reach its floor. For 2^32 the start is 2^17 and the result 2^16.
uint64_t SqrtOf(uint64_t value) {
    if (value == 0) return 0;
    uint64_t root = uint64_t{1} << ((std::bit_width(value) + 1) / 2);
    for (;;) {
        const uint64_t next = (root + value / root) / 2;
        if (next >= root) return root;
        root = next;
    }
}

/// Returns the sine of an angle, given in steps of 1/2^32 of a full turn.
FP SinOfSteps(uint32_t steps) {
    const bool negative = steps >= 0x80000000u;
    uint32_t half = steps & 0x7FFFFFFFu;
    if (half > 0x40000000u) half = 0x80000000u - half;  // 2^30 is a quarter turn

    // An odd polynomial for sin(x * pi/2) with x from 0 to 1. Both have 30 fraction bits.
    constexpr std::array<int64_t, 7> kTerms = {1686629713, -693598668, 85569306, -5026995,
                                               172272,     -3864,      61};
    const int64_t x = half;
    const int64_t square = (x * x) >> 30;
    int64_t sum = 0;
    for (auto term = kTerms.rbegin(); term != kTerms.rend(); ++term) {
        sum = ((sum * square) >> 30) + *term;
    }
    // Rounds from 30 to 16 fraction bits. The sign is applied afterwards, so steps half a turn
    // apart give exactly opposite sines.
    const int64_t sine = (((sum * x) >> 30) + (1 << 13)) >> 14;
    return FP::FromRaw(negative ? -sine : sine);
}

uint32_t StepsOf(FP degrees) {
    constexpr int64_t kTurn = int64_t{360} << 16;
    int64_t rest = degrees.Raw() % kTurn;
    if (rest < 0) rest += kTurn;
    // `rest` is below 2^25, so the shift can't overflow. 90 degrees gives 2^30 steps.
    return static_cast<uint32_t>((static_cast<uint64_t>(rest) << 32) / kTurn);
}

}  // namespace

std::string FP::ToString() const {
    const bool negative = _raw < 0;
    // Negating as unsigned also works for INT64_MIN, which has no positive counterpart.
    const uint64_t magnitude = negative ? 0 - static_cast<uint64_t>(_raw) : _raw;
    const uint64_t fraction = magnitude & 0xFFFF;
    std::string text = (negative ? "-" : "") + std::to_string(magnitude >> 16);
    if (fraction == 0) return text;

    // Find the fewest digits that, rounded up, truncate back to the same fraction.
    uint64_t scale = 10;
    uint64_t digits = 0;
    for (;; scale *= 10) {
        // For 0.1 the fraction is 6553: one digit gives 1, and 65536 / 10 truncates to 6553 again,
        // so the search ends.
        digits = (fraction * scale + 0xFFFF) >> 16;
        if (digits < scale && (digits << 16) / scale == fraction) break;
    }
    // Adding `scale` keeps leading zeros: the digits 2 at scale 100000 become "100002" and then
    // ".00002".
    std::string tail = std::to_string(scale + digits);
    tail[0] = '.';
    return text + tail;
}

FP Sqrt(FP a) {
    if (a <= 0) return {};
    const auto raw = static_cast<uint64_t>(a.Raw());
    // From 2^48 on, shifting left by 16 would overflow, so the root is scaled by 2^8 instead, at
    // the cost of its low 8 bits.
    return FP::FromRaw(raw >> 48 ? SqrtOf(raw) << 8 : SqrtOf(raw << 16));
}

FP SinDegrees(FP degrees) { return SinOfSteps(StepsOf(degrees)); }
FP CosDegrees(FP degrees) { return SinOfSteps(StepsOf(degrees) + 0x40000000u); }

FPVector3 Normalize(FPVector3 a) {
    const FP length = a.Magnitude();
    return {a.X / length, a.Y / length, a.Z / length};
}

FPQuaternion FPQuaternion::Euler(FPVector3 degrees) {
    const auto half = [](FP angle) { return FP::FromRaw(angle.Raw() / 2); };
    const FPQuaternion x{SinDegrees(half(degrees.X)), 0, 0, CosDegrees(half(degrees.X))};
    const FPQuaternion y{0, SinDegrees(half(degrees.Y)), 0, CosDegrees(half(degrees.Y))};
    const FPQuaternion z{0, 0, SinDegrees(half(degrees.Z)), CosDegrees(half(degrees.Z))};
    return y * x * z;
}

FP FPAnimationCurve::Evaluate(FP time) const {
    if (Keys.empty()) return {};
    const auto after = std::upper_bound(Keys.begin(), Keys.end(), time,
                                        [](FP t, const Key& key) { return t < key.Time; });
    if (after == Keys.begin()) return Keys.front().Value;
    if (after == Keys.end()) return Keys.back().Value;

    // `from.Time <= time < to.Time` holds here, so `span` is positive even if several keys share a
    // time.
    const Key& from = after[-1];
    const Key& to = *after;
    const FP span = to.Time - from.Time;
    const FP t = (time - from.Time) / span;
    const FP t2 = t * t;
    const FP t3 = t2 * t;
    // Tangents are slopes per unit of time, while `t` runs from 0 to 1 across the span.
    const FP fromTangent = from.OutTangent * span;
    const FP toTangent = to.InTangent * span;
    return from.Value * (t3 * 2 - t2 * 3 + 1) + fromTangent * (t3 - t2 * 2 + t) +
           to.Value * (t2 * 3 - t3 * 2) + toTangent * (t3 - t2);
}

}  // namespace base
