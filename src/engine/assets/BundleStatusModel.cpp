/*
 * Keeps a table of the catalog's bundles with their cache states and totals, and raises a version
 * number when it changes. RefreshAsync rebuilds the whole table through Scan, while
 * MarkDownloading and OnFetchEnded adjust single entries between scans. Lookups go through
 * _indices, which holds positions in _bundles, so the vector must not be reordered without
 * rebuilding the map.
 */
#include "engine/assets/BundleStatusModel.h"

#include <algorithm>
#include <tuple>

#include "engine/assets/AssetSystem.h"
#include "engine/assets/BundleNameUtils.h"
#include "engine/assets/BundleSweep.h"

namespace engine {

base::Task<> BundleStatusModel::RefreshAsync() {
    // Keeps the model alive while the coroutine is suspended, which requires that a shared_ptr
    // owns the model.
    const auto self = shared_from_this();
    const int generation = ++_refreshGeneration;
    co_await AddressableManager::Instance().EnsureInitializationStarted();
    // If a second call starts while the first waits, the counter goes from 1 to 2. The first then
    // finds 1 != 2 and leaves the scan to the second.
    if (generation == _refreshGeneration) Scan();
}

void BundleStatusModel::Scan() {
    _bundles.clear();
    _indices.clear();
    _vexaBadge.clear();
    _vexaEnvironment.clear();
    for (LocationPtr& location : BundleSweep::CollectBundleLocations()) {
        Entry entry;
        entry.InternalId = location->InternalId;
        entry.DisplayName = BundleNameUtils::DisplayName(*location);
        entry.GroupKey = BundleNameUtils::GroupKey(entry.DisplayName);
        entry.SizeBytes = location->Options->BundleSize;
        entry.Hash = location->Options->Hash;
        // Both values come from the same bundle, and the search ends at the first one with a
        // badge.
        if (_vexaBadge.empty()) {
            _vexaBadge = BundleNameUtils::TryGetBadge(*location).value_or("");
            _vexaEnvironment = BundleNameUtils::TryGetEnvironment(*location).value_or("");
        }
        // The lines above still read from location, so it is moved only now. CheckCache needs
        // entry.Location and has to follow.
        entry.Location = std::move(location);
        CheckCache(entry);
        _bundles.push_back(std::move(entry));
    }
    std::sort(_bundles.begin(), _bundles.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.GroupKey, a.DisplayName) < std::tie(b.GroupKey, b.DisplayName);
    });
    // The positions are final only after the sort. Each bundle gets two keys, and if two bundles
    // share a file name, the later one wins.
    for (size_t i = 0; i < _bundles.size(); ++i) {
        _indices[_bundles[i].InternalId] = i;
        _indices[BundleNameUtils::RequestFileName(_bundles[i].InternalId)] = i;
    }
    CountTotals();
    const AssetSystem& system = AssetSystem::Current();
    _catalogHash = system.Catalog().LocalHash();
    _catalogState = AddressableManager::Instance().CatalogState();
    _hasScanned = true;
    // Comes last, so that observers who read the model on a new version find the table, totals and
    // catalog fields in agreement.
    RaiseVersion();
}

// A bundle counts as either complete or wholly missing, so a partial transfer doesn't reduce
// RemainingBytes.
void BundleStatusModel::CheckCache(Entry& entry) {
    const bool isThere = BundleSweep::IsCachedOrLocal(*entry.Location);
    entry.State = isThere ? BundleState::Cached : BundleState::NeedsDownload;
    entry.RemainingBytes = isThere ? 0 : entry.SizeBytes;
}

void BundleStatusModel::CountTotals() {
    _bundlesCached = 0;
    _remainingBytes = 0;
    for (const Entry& entry : _bundles) {
        _bundlesCached += entry.State == BundleState::Cached;
        _remainingBytes += entry.RemainingBytes;
    }
}

// The pointer is valid only until the next Scan, which clears the vector.
const BundleStatusModel::Entry* BundleStatusModel::Find(const std::string& key) const {
    const auto found = _indices.find(key);
    return found == _indices.end() ? nullptr : &_bundles[found->second];
}

// Ids and file names are looked up in the map first, then display names and groups by a linear
// search. A group gives the hash of its first bundle in sorted order.
std::string BundleStatusModel::TryGetBundleHash(const std::string& key) const {
    if (const Entry* entry = Find(key)) return entry->Hash;
    const auto named = std::find_if(_bundles.begin(), _bundles.end(), [&](const Entry& entry) {
        return entry.DisplayName == key || entry.GroupKey == key;
    });
    return named == _bundles.end() ? "" : named->Hash;
}

bool BundleStatusModel::IsFileCached(const std::string& requestFileName) const {
    const Entry* entry = Find(requestFileName);
    return entry && entry->State == BundleState::Cached;
}

LocationPtr BundleStatusModel::TryGetLocation(const std::string& internalId) const {
    const Entry* entry = Find(internalId);
    return entry ? entry->Location : nullptr;
}

// Leaves the byte counts and totals alone until OnFetchEnded. The version rises at most once per
// call, and not at all if the known bundles were marked already.
void BundleStatusModel::MarkDownloading(const std::vector<LocationPtr>& bundles) {
    bool changed = false;
    for (const auto& bundle : bundles) {
        const auto found = _indices.find(bundle->InternalId);
        if (found == _indices.end()) continue;
        changed |= _bundles[found->second].State != BundleState::Downloading;
        _bundles[found->second].State = BundleState::Downloading;
    }
    if (changed) RaiseVersion();
}

void BundleStatusModel::OnFetchEnded(const std::vector<LocationPtr>& bundles) {
    bool changed = false;
    for (const auto& bundle : bundles) {
        const auto found = _indices.find(bundle->InternalId);
        if (found == _indices.end()) continue;
        // Asks the cache instead of assuming success, so this also suits failed or cancelled
        // fetches: their bundles go back to NeedsDownload.
        CheckCache(_bundles[found->second]);
        changed = true;
    }
    if (!changed) return;
    CountTotals();
    RaiseVersion();
}

}  // namespace engine
