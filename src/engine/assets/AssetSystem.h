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
    /// The folder with the catalog and bundles that came with the app, if any.
    std::filesystem::path ShippedFolder;
    /// The server with newer catalogs and the other bundles; empty if there is none.
    std::string Url;
    /// The folder for everything that is downloaded.
    std::filesystem::path CacheFolder;
};

/// A bundle that is being fetched or opened, or is ready to use. It is shared by all who need the
/// bundle; when the last of them drops it, the transfer is canceled.
class BundleFetch {
public:
    /// Completes on a worker thread. Fails with a `FormatError` if the bundle on the device is
    /// damaged or missing, otherwise with a `ProviderException`.
    base::Task<std::shared_ptr<const Bundle>> Opened;
    /// Null if the bundle was already on the device.
    std::shared_ptr<WebRequest> Request;

    ~BundleFetch() { _cancellation.Cancel(); }

private:
    friend class AssetSystem;
    base::CancellationSource _cancellation;
};

/// Loads the assets of the catalog from bundles, and fetches those that aren't on the device yet.
/// The game loads through `AddressableManager`, which retries. `main` or a test creates the asset
/// system after the application, and only one can exist at a time. Main thread only.
class AssetSystem {
public:
    explicit AssetSystem(AssetSettings settings);
    ~AssetSystem();
    AssetSystem(const AssetSystem&) = delete;

    static AssetSystem& Current();
    AddressableManager& Manager() { return *_manager; }

    // The catalog. It is empty before `Initialize`.
    base::Task<> Initialize();
    const engine::Catalog& Catalog() const { return *_catalog; }
    /// Returns whether the server has a different catalog.
    base::Task<bool> CheckForUpdate();
    /// Downloads the server's catalog and stores it for the next start.
    base::Task<std::shared_ptr<const engine::Catalog>> FetchCatalog();
    void Use(std::shared_ptr<const engine::Catalog> catalog) { _catalog = std::move(catalog); }
    /// Canceled when the asset system is destroyed. Use it for work that continues in later frames.
    base::CancellationToken Lifetime() const { return _lifetime.Token(); }

    /// Returns the locations that have any of the keys, each once. Throws `InvalidKeyException` if
    /// there are none.
    std::vector<LocationPtr> Locate(std::span<const std::string> keys) const;

    /// Loads the first asset with the given key, without retrying. Further calls share the asset as
    /// long as it has holders.
    AssetHandle<Object> Load(const std::string& key);
    AssetHandle<Object> Load(const LocationPtr& location);

    /// Loads a scene and enters it. Its assets are released when the scene is unloaded, so the
    /// handle needn't be released.
    AssetHandle<Scene> LoadScene(const std::string& key, bool additive = false);

    // Bundles.
    const BundleCache& Cache() const { return _cache; }
    std::shared_ptr<BundleFetch> Fetch(const LocationPtr& bundle);
    /// Of the downloaded bundles that the assets with these keys need, deletes the damaged ones.
    /// Unknown keys are ignored.
    base::Task<> RemoveDamagedBundles(std::vector<std::string> keys);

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
