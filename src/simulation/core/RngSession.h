#pragma once

#include "simulation/core/Types.h"

namespace simulation {

/// The random number generator of a frame. It is stored in the globals, so it rolls back with them.
/// Every result depends on all the draws before it, so their order matters.
struct [[gnu::packed, gnu::aligned(4)]] RngSession {
    uint64_t State = 0;
    FIELDS(RngSession, State)

    uint64_t NextUInt64();
    uint32_t NextUInt32() { return static_cast<uint32_t>(NextUInt64() >> 32); }
    /// Returns a number from `min` up to, but not including, `max`. Returns `min` if the range is
    /// empty.
    int32_t Next(int32_t min, int32_t max);
    FP Next(FP min, FP max);
    /// Returns a number from `min` to `max`, including both.
    FP NextInclusive(FP min, FP max);
};

}  // namespace simulation
