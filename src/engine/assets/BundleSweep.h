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

/// Finds out which bundles there are, and which of them aren't on the device.
namespace BundleSweep {

/// Returns whether the bundle is on the device. If not, all its bytes are still to be fetched.
bool IsCachedOrLocal(const AssetLocation& bundle);
/// Returns the number of bytes that are still to be fetched.
std::int64_t RemainingBytes(const std::vector<LocationPtr>& bundles);

/// Returns the bundles that the locations need, each once.
std::vector<LocationPtr> CollectBundlesFrom(const std::vector<LocationPtr>& locations);
/// Returns all bundles of the catalog.
std::vector<LocationPtr> CollectBundleLocations();

BundleSweepStats Run();

}  // namespace BundleSweep
}  // namespace engine
