#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "engine/assets/AssetHandle.h"

namespace toolkit {
class Element;
}

namespace engine {

/// Returns a steady time in seconds, for measuring intervals.
namespace DownloadClock {
float Now();
}

enum class CatalogState {
    Initializing,
    /// The device's catalog is loaded, and the server is being asked for a newer one.
    Updating,
    Ready,         ///< the catalog is current
    StaleOffline,  ///< the device's catalog is in use, because no newer one could be fetched
};

struct CorvaneInitStats {
    double TotalSeconds = 0;
    double InitializeAsyncSeconds = 0;
    double CatalogCheckSeconds = 0;
    bool CatalogUpdated = false;
    double CatalogDownloadSeconds = 0;
    bool OfflineFallback = false;
    std::int32_t LocatorCount = 0;
    std::int32_t KeyCount = 0;
    std::int64_t CatalogSizeBytes = -1;  ///< -1 if there is no catalog file on the device
    std::string CatalogHash;
};

/// A layout document as an asset.
class LayoutDocument final : public Object {
public:
    explicit LayoutDocument(std::string text) : Text(std::move(text)) {}
    const std::string Text;

    /// Creates a new tree of the document's elements.
    std::shared_ptr<toolkit::Element> Instantiate() const { return Make(*this); }
    /// Creates the elements. Set by the user interface module.
    static inline std::function<std::shared_ptr<toolkit::Element>(const LayoutDocument&)> Make;
};

/// Loads the game's assets by address, GUID or label. Owned by the asset system. Main thread only.
class AddressableManager {
public:
    static constexpr float CatalogCheckTimeoutSeconds = 8;

    /// The first call starts the initialization.
    static AddressableManager& Instance();

    /// Loads the catalog on the device, and then a newer one if the server announces it in time.
    /// The download of a newer catalog has no time limit, because the game's other data already
    /// refers to the assets in it. All of this happens only once; all callers get the same task.
    base::Task<> EnsureInitializationStarted();
    /// True once the device's catalog has been loaded. From then on, assets can be loaded.
    bool Initialized() const { return _initialized.Value(); }
    bool IsCorvaneInitialized() const { return Initialized(); }
    base::Observable<bool> IsCorvaneInitializedAsObservable() const { return _initialized; }
    engine::CatalogState CatalogState() const { return _catalogState; }
    /// Empty until the initialization is complete.
    const std::optional<CorvaneInitStats>& InitStats() const { return _initStats; }
    base::Observable<CorvaneInitStats> InitializationCompleted() const { return _completed; }

    struct LoadFailure {
        std::string Address;
        std::exception_ptr Error;
        int Attempt = 0;  ///< counted from 1; 0 in `AssetLoadFailed`
    };
    /// Sent when a load has failed for good.
    base::Observable<LoadFailure> AssetLoadFailed() const { return _loadFailed; }
    /// Sent for each failed attempt, including those that are followed by another one.
    base::Observable<LoadFailure> AssetLoadAttemptFailed() const { return _attemptFailed; }

    /// Loads an asset, and retries while its bundles can't be fetched. `completed` gets null if
    /// loading fails. The caller has to release the handle.
    template <class T>
    AssetHandle<T> LoadAssetAsync(const std::string& address,
                                  std::function<void(T*)> completed = {}) {
        const AssetHandle<T> handle(StartLoad(address, [](const Object& asset) {
            return dynamic_cast<const T*>(&asset) != nullptr;
        }));
        if (completed) handle.OnDone(std::move(completed));
        return handle;
    }

    /// Loads an asset that is released together with the returned object.
    template <class T>
    [[nodiscard]] DisposableOperationHandleWrapper<T> LoadManagedAssetAsync(
        const std::string& address, std::function<void(T*)> completed = {}) {
        return DisposableOperationHandleWrapper<T>(
            LoadAssetAsync<T>(address, std::move(completed)));
    }

    static void WaitForCompletionAndRelease(const AnyAssetHandle& handle);

    /// Creates the elements of a layout document, or returns null if it can't be loaded. The
    /// document stays loaded until `ReleaseLayoutTemplateInstance` has been called once for each
    /// copy.
    std::shared_ptr<toolkit::Element> InstantiateLayoutTemplate(const std::string& address);
    void ReleaseLayoutTemplateInstance(const std::string& address);

    /// Loads a layout document and keeps it loaded as long as `owner` lives. Returns null if it
    /// can't be loaded.
    LayoutDocument* LoadAddressableLayoutTemplateSync(const std::string& address,
                                                      base::DisposableCollection& owner);

private:
    struct Document {
        AssetHandle<LayoutDocument> Handle;
        int Instances = 0;
    };

    AnyAssetHandle StartLoad(const std::string& address, bool (*accepts)(const Object&));
    base::Task<> Initialize();
    base::Task<> UpdateCatalog(CorvaneInitStats& stats);

    base::BehaviorSubject<bool> _initialized{false};
    base::Subject<CorvaneInitStats> _completed;
    base::Subject<LoadFailure> _loadFailed;
    base::Subject<LoadFailure> _attemptFailed;
    base::Task<> _initialization;
    engine::CatalogState _catalogState = CatalogState::Initializing;
    std::optional<CorvaneInitStats> _initStats;
    std::map<std::string, Document> _documents;
};

}  // namespace engine
