#pragma once

#include <cstdint>
#include <random>

#include "zek/assets/random/common/random.fwd.h"

namespace platform {

/// Random numbers that a config asset may fix: the same seed gives the same sequence on every
/// device and in every run. Without a config, or with the seed 0, each run differs.
class RandomFromConfig {
public:
    RandomFromConfig();
    explicit RandomFromConfig(const zek::assets::random::common::RandomConfig& config);

    /// Throws an `ArgumentError` when the bounds are in the wrong order.
    int32_t Range(int32_t minInclusive, int32_t maxExclusive);
    float Range(float minInclusive, float maxInclusive);

private:
    std::mt19937 _executor;
};

/// These draw from `random` or, without one, from the engine's global source.
namespace RandomUtils {

int32_t Range(RandomFromConfig* random, int32_t minInclusive, int32_t maxExclusive);
float Range(RandomFromConfig* random, float minInclusive, float maxInclusive);

}  // namespace RandomUtils

}  // namespace platform
