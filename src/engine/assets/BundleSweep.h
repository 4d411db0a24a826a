#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/Catalog.h"

namespace engine {

struct BundleSweepStats {
    double DurationSeconds = 0;
    std::int32_t BundlesTotal = 0;
    std::int32_t BundlesCached = 0;
    std::int32_t BundlesRemaining = 0;
    std::int64_t RemainingBytes = 0;
};

/// Which bundles there are, and which of them aren't on the device.
namespace BundleSweep {

/// Otherwise all its bytes are still to be fetched.
bool IsCachedOrLocal(const AssetLocation& bundle);
/// The bytes that are still to be fetched.
std::int64_t RemainingBytes(const std::vector<LocationPtr>& bundles);

/// What the locations need, each bundle once.
std::vector<LocationPtr> CollectBundlesFrom(const std::vector<LocationPtr>& locations);
/// All bundles of the catalog.
std::vector<LocationPtr> CollectBundleLocations();

BundleSweepStats Run();

}  // namespace BundleSweep
}  // namespace engine
