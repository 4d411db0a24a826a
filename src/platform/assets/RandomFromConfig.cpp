#include "platform/assets/RandomFromConfig.h"

#include "base/Exception.h"
#include "engine/math/Math.h"
#include "zek/assets/random/common/random.pb.h"

namespace platform {

RandomFromConfig::RandomFromConfig() : _executor(std::random_device()()) {}

RandomFromConfig::RandomFromConfig(const zek::assets::random::common::RandomConfig& config)
    : _executor(config.seed() != 0 ? static_cast<uint32_t>(config.seed())
                                   : std::random_device()()) {}

// The distributions of the standard library aren't used, because their results differ between
// implementations. The generators are the same everywhere.

int32_t RandomFromConfig::Range(int32_t minInclusive, int32_t maxExclusive) {
    if (minInclusive > maxExclusive)
        throw base::ArgumentError("minInclusive is above maxExclusive");
    const uint32_t count =
        static_cast<uint32_t>(maxExclusive) - static_cast<uint32_t>(minInclusive);
    if (count == 0) return minInclusive;
    // The result is the high half of the draw multiplied by `count`. Draws with a very small low
    // half would favor some results, so they are repeated.
    uint64_t scaled = 0;
    do {
        scaled = uint64_t{_executor()} * count;
    } while (static_cast<uint32_t>(scaled) < -count % count);
    return static_cast<int32_t>(static_cast<uint32_t>(minInclusive) +
                                static_cast<uint32_t>(scaled >> 32));
}

float RandomFromConfig::Range(float minInclusive, float maxInclusive) {
    const uint64_t high = _executor();
    const uint64_t bits = (high << 32 | _executor()) >> 11;
    const double share = static_cast<double>(bits) * 0x1p-53;
    // The small addition makes the upper bound itself possible.
    const double width = static_cast<double>(maxInclusive) - minInclusive + 0.000001;
    return static_cast<float>(width * share + minInclusive);
}

int32_t RandomUtils::Range(RandomFromConfig* random, int32_t minInclusive, int32_t maxExclusive) {
    return random ? random->Range(minInclusive, maxExclusive)
                  : engine::Random::Range(minInclusive, maxExclusive);
}

float RandomUtils::Range(RandomFromConfig* random, float minInclusive, float maxInclusive) {
    return random ? random->Range(minInclusive, maxInclusive)
                  : engine::Random::Range(minInclusive, maxInclusive);
}

}  // namespace platform
