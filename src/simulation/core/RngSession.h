#pragma once

#include "simulation/core/Types.h"

namespace simulation {

/// The frame's random numbers. It lives in the globals, so it rolls back with them; what is drawn
/// depends on the order of all draws before it.
struct [[gnu::packed, gnu::aligned(4)]] RngSession {
    uint64_t State = 0;
    FIELDS(RngSession, State)

    uint64_t NextUInt64();
    uint32_t NextUInt32() { return static_cast<uint32_t>(NextUInt64() >> 32); }
    /// `max` is never drawn; an empty range gives `min`.
    int32_t Next(int32_t min, int32_t max);
    FP Next(FP min, FP max);
    /// Both ends are drawn.
    FP NextInclusive(FP min, FP max);
};

}  // namespace simulation
