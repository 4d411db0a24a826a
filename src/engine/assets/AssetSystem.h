#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/BundleCache.h"
#include "engine/assets/Catalog.h"
#include "engine/assets/WebRequest.h"

namespace engine {

class AddressableManager;
class Bundle;
class LoadAssetOperation;
class Scene;

struct AssetSettings {
    /// What came with the app: a catalog and bundles, if any.
    std::filesystem::path ShippedFolder;
    /// Where a newer catalog and the other bundles are; empty for nowhere.
    std::string Url;
    /// The folder in which what is fetched is kept.
    std::filesystem::path CacheFolder;
};

/// A bundle that is being fetched or opened, or is there. Whoever needs it holds it; when nobody
/// does, the transfer ends.
class BundleFetch {
public:
    /// Ends on a worker. Its errors are `ProviderException`s.
    base::Task<std::shared_ptr<const Bundle>> Opened;
    /// None for a bundle that was there.
    std::shared_ptr<WebRequest> Request;

    ~BundleFetch() { _cancellation.Cancel(); }

private:
    friend class AssetSystem;
    base::CancellationSource _cancellation;
};

/// Loads what the catalog names out of bundles, which it fetches where they aren't on the device
/// yet. The game loads through `AddressableManager`, which tries again. There is one at a time,
/// made by `main` or by a test after the application. Main thread only.
class AssetSystem {
public:
    explicit AssetSystem(AssetSettings settings);
    ~AssetSystem();
    AssetSystem(const AssetSystem&) = delete;

    static AssetSystem& Current();
    AddressableManager& Manager() { return *_manager; }

    // The catalog. Before `Initialize` there is an empty one.
    base::Task<> Initialize();
    const engine::Catalog& Catalog() const { return *_catalog; }
    /// Whether the server has another catalog.
    base::Task<bool> CheckForUpdate();
    /// Fetches it and keeps it for the next start.
    base::Task<std::shared_ptr<const engine::Catalog>> FetchCatalog();
    void Use(std::shared_ptr<const engine::Catalog> catalog) { _catalog = std::move(catalog); }
    /// Is cancelled when the system ends, for what goes on in later frames.
    base::CancellationToken Lifetime() const { return _lifetime.Token(); }

    /// What any of the keys names, each location once. Throws `InvalidKeyException` when there is
    /// nothing.
    std::vector<LocationPtr> Locate(std::span<const std::string> keys) const;

    /// Loads the first asset that has the key, in one attempt. Later loads share it for as long as
    /// somebody holds it.
    AssetHandle<Object> Load(const std::string& key);
    AssetHandle<Object> Load(const LocationPtr& location);

    /// Loads a scene and enters it. Its assets go when it is unloaded; the handle needn't be
    /// released.
    AssetHandle<Scene> LoadScene(const std::string& key, bool additive = false);

    // Bundles.
    const BundleCache& Cache() const { return _cache; }
    std::shared_ptr<BundleFetch> Fetch(const LocationPtr& bundle);
    /// Deletes the fetched bundles that the keys' assets need. Unknown keys are ignored.
    base::Task<> ClearCache(std::vector<std::string> keys);

private:
    base::Task<std::string> Get(std::string name, std::int64_t maxBytes);

    const AssetSettings _settings;
    const std::filesystem::path _fetchedCatalog;
    const BundleCache _cache;
    base::CancellationSource _lifetime;
    std::shared_ptr<const engine::Catalog> _catalog;
    std::map<std::string, std::weak_ptr<BundleFetch>> _fetches;  // by internal id
    std::map<const AssetLocation*, std::weak_ptr<LoadAssetOperation>> _loads;
    std::unique_ptr<AddressableManager> _manager;
};

}  // namespace engine
