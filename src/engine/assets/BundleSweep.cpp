/*
 * Gathers the bundles that assets depend on and checks each against the cache.
 * CollectBundleLocations lists the assets under every key and lets CollectBundlesFrom drop the
 * duplicates; Run turns that list into statistics. Nothing is stored between calls, so each one
 * reflects the current catalog and cache.
 */
#include "engine/assets/BundleSweep.h"

#include <set>

#include "base/Clock.h"
#include "engine/assets/AssetSystem.h"

namespace engine {

bool BundleSweep::IsCachedOrLocal(const AssetLocation& bundle) {
    // Options is read only for remote bundles, which must have it.
    return !bundle.IsRemote() || AssetSystem::Current().Cache().Contains(*bundle.Options);
}

std::int64_t BundleSweep::RemainingBytes(const std::vector<LocationPtr>& bundles) {
    std::int64_t bytes = 0;
    for (const auto& bundle : bundles) {
        if (!IsCachedOrLocal(*bundle)) bytes += bundle->Options->BundleSize;
    }
    return bytes;
}

std::vector<LocationPtr> BundleSweep::CollectBundlesFrom(
    const std::vector<LocationPtr>& locations) {
    std::vector<LocationPtr> bundles;
    std::set<const AssetLocation*> seen;
    for (const auto& location : locations) {
        for (const AssetLocation* bundle : location->Dependencies) {
            // A catalog has one AssetLocation per bundle, so comparing pointers is enough: assets
            // needing {1, 2} and {2, 3} give 1, 2, 3. The new pointer shares ownership with the
            // asset's location and so keeps the catalog alive.
            if (seen.insert(bundle).second) bundles.emplace_back(location, bundle);
        }
    }
    return bundles;
}

// An asset with three keys is located three times here. Bundles are reached only through assets,
// so one that no asset depends on isn't listed.
std::vector<LocationPtr> BundleSweep::CollectBundleLocations() {
    const Catalog& catalog = AssetSystem::Current().Catalog();
    std::vector<LocationPtr> locations;
    for (const auto& [key, unused] : catalog.Keys()) {
        for (auto& location : catalog.Locate(key)) locations.push_back(std::move(location));
    }
    return CollectBundlesFrom(locations);
}

BundleSweepStats BundleSweep::Run() {
    const base::Ticks start = base::Clock::Uptime();
    const auto bundles = CollectBundleLocations();
    BundleSweepStats stats;
    stats.BundlesTotal = static_cast<std::int32_t>(bundles.size());
    for (const auto& bundle : bundles) stats.BundlesCached += IsCachedOrLocal(*bundle);
    stats.BundlesRemaining = stats.BundlesTotal - stats.BundlesCached;
    stats.RemainingBytes = RemainingBytes(bundles);
    stats.DurationSeconds = std::chrono::duration<double>(base::Clock::Uptime() - start).count();
    return stats;
}

}  // namespace engine
