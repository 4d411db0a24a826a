#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/Catalog.h"

namespace engine {

enum class BundleState { Unknown, Cached, NeedsDownload, Downloading };

/// The state of every bundle in the catalog, for screens and downloads. Main thread only.
class BundleStatusModel : public std::enable_shared_from_this<BundleStatusModel> {
public:
    struct Entry {
        LocationPtr Location;
        std::string InternalId, DisplayName, GroupKey;
        std::int64_t SizeBytes = 0;
        std::string Hash;
        std::int64_t RemainingBytes = 0;
        BundleState State = BundleState::Unknown;
    };

    /// Increases with every change.
    const base::BehaviorSubject<std::int32_t>& Version() const { return _version; }

    /// All bundles, sorted by group and then by name.
    const std::vector<Entry>& Bundles() const { return _bundles; }
    std::int32_t BundlesTotal() const { return static_cast<std::int32_t>(_bundles.size()); }
    std::int32_t BundlesCached() const { return _bundlesCached; }
    std::int64_t RemainingBytes() const { return _remainingBytes; }
    const std::string& VexaBadge() const { return _vexaBadge; }
    const std::string& VexaEnvironment() const { return _vexaEnvironment; }
    const std::string& CatalogHash() const { return _catalogHash; }
    engine::CatalogState CatalogState() const { return _catalogState; }
    bool HasScanned() const { return _hasScanned; }

    /// Updates all states from the catalog and the cache. A new call replaces one that is still
    /// waiting for the catalog.
    base::Task<> RefreshAsync();

    /// `key` is an internal id, a file name, a display name or a group. Returns an empty string if
    /// it is unknown.
    std::string TryGetBundleHash(const std::string& key) const;
    bool IsFileCached(const std::string& requestFileName) const;
    /// Returns null for an unknown bundle.
    LocationPtr TryGetLocation(const std::string& internalId) const;

    void MarkDownloading(const std::vector<LocationPtr>& bundles);
    void OnFetchEnded(const std::vector<LocationPtr>& bundles);

private:
    const Entry* Find(const std::string& key) const;
    void Scan();
    void CheckCache(Entry& entry);
    void CountTotals();
    void RaiseVersion() { _version.OnNext(_version.Value() + 1); }

    base::BehaviorSubject<std::int32_t> _version{0};
    std::vector<Entry> _bundles;
    std::map<std::string, size_t> _indices;  // by internal id and by file name
    int _refreshGeneration = 0;
    std::int32_t _bundlesCached = 0;
    std::int64_t _remainingBytes = 0;
    std::string _vexaBadge, _vexaEnvironment, _catalogHash;
    engine::CatalogState _catalogState = engine::CatalogState::Initializing;
    bool _hasScanned = false;
};

}  // namespace engine
