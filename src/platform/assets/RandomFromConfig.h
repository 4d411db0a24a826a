#pragma once

#include <cstdint>
#include <random>

#include "zek/assets/random/common/random.fwd.h"

namespace platform {

/// A random number generator that config data can seed. The same seed gives the same sequence on
/// every device and in every run. Without a config, or with the seed 0, each run is different.
class RandomFromConfig {
public:
    RandomFromConfig();
    explicit RandomFromConfig(const zek::assets::random::common::RandomConfig& config);

    /// Throws an `ArgumentError` if the bounds are in the wrong order.
    int32_t Range(int32_t minInclusive, int32_t maxExclusive);
    float Range(float minInclusive, float maxInclusive);

private:
    std::mt19937 _executor;
};

/// These functions use `random` or, if it is null, the engine's global generator.
namespace RandomUtils {

int32_t Range(RandomFromConfig* random, int32_t minInclusive, int32_t maxExclusive);
float Range(RandomFromConfig* random, float minInclusive, float maxInclusive);

}  // namespace RandomUtils

}  // namespace platform
