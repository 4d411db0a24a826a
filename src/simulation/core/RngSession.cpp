/*
 * A SplitMix64 generator: the state advances by a fixed step, and each result is a scrambled copy
 * of it.
 */
#include "simulation/core/RngSession.h"

namespace simulation {

namespace {

/// Scales a random 64-bit number to the range from 0 to `count` - 1.
int64_t Scale(uint64_t random, uint64_t count) {
    // Takes the upper half of the 128-bit product, so 2^63 with a count of 10 gives 5.
    return static_cast<int64_t>(static_cast<unsigned __int128>(random) * count >> 64);
}

}  // namespace

uint64_t RngSession::NextUInt64() {
    State += 0x9E3779B97F4A7C15u;
    uint64_t value = State;
    value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9u;
    value = (value ^ (value >> 27)) * 0x94D049BB133111EBu;
    return value ^ (value >> 31);
}

int32_t RngSession::Next(int32_t min, int32_t max) {
    // Draw even if the range is empty, so that later results don't depend on the limits.
    const uint64_t random = NextUInt64();
    if (max <= min) return min;
    return static_cast<int32_t>(min + Scale(random, int64_t{max} - min));
}

FP RngSession::Next(FP min, FP max) {
    const uint64_t random = NextUInt64();
    if (max <= min) return min;
    return min + FP::FromRaw(Scale(random, (max - min).Raw()));
}

FP RngSession::NextInclusive(FP min, FP max) { return Next(min, max + FP::FromRaw(1)); }

}  // namespace simulation
