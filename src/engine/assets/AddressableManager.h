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

/// Seconds since the program began to measure time.
namespace DownloadClock {
float Now();
}

enum class CatalogState {
    Initializing,
    Updating,      ///< the device's catalog is loaded; whether there is a newer one isn't known yet
    Ready,         ///< the catalog is current
    StaleOffline,  ///< the device's catalog has to do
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
    std::int64_t CatalogSizeBytes = -1;  ///< −1 without a file on the device
    std::string CatalogHash;
};

/// A layout document as an asset.
class LayoutDocument final : public Object {
public:
    explicit LayoutDocument(std::string text) : Text(std::move(text)) {}
    const std::string Text;

    /// A new tree of its elements.
    std::shared_ptr<toolkit::Element> Instantiate() const { return Make(*this); }
    /// Set by the user interface.
    static inline std::function<std::shared_ptr<toolkit::Element>(const LayoutDocument&)> Make;
};

/// Where the game loads its assets by address, GUID or label. It belongs to the asset system.
/// Main thread only.
class AddressableManager {
public:
    static constexpr float CatalogCheckTimeoutSeconds = 8;
    /// A newer catalog that takes longer is for the next start.
    static constexpr float CatalogDownloadTimeoutSeconds = 20;

    /// The first call starts the initialisation.
    static AddressableManager& Instance();

    /// Loads the catalog on the device and then a newer one, if there is one in time. One run; all
    /// callers get its task.
    base::Task<> EnsureInitializationStarted();
    /// True as soon as the device's catalog is loaded: assets can be loaded then.
    bool Initialized() const { return _initialized.Value(); }
    bool IsCorvaneInitialized() const { return Initialized(); }
    base::Observable<bool> IsCorvaneInitializedAsObservable() const { return _initialized; }
    engine::CatalogState CatalogState() const { return _catalogState; }
    /// None until the initialisation is complete.
    const std::optional<CorvaneInitStats>& InitStats() const { return _initStats; }
    base::Observable<CorvaneInitStats> InitializationCompleted() const { return _completed; }

    struct LoadFailure {
        std::string Address;
        std::exception_ptr Error;
        int Attempt = 0;  ///< counted from 1
    };
    /// Each load that has failed for good.
    base::Observable<LoadFailure> AssetLoadFailed() const { return _loadFailed; }
    /// Each failed attempt, of loads that go on too.
    base::Observable<LoadFailure> AssetLoadAttemptFailed() const { return _attemptFailed; }

    /// Loads an asset, trying again while its bundles can't be fetched. The callback gets null
    /// after a failure. The caller releases the handle.
    template <class T>
    AssetHandle<T> LoadAssetAsync(const std::string& address,
                                  std::function<void(T*)> completed = {}) {
        const AssetHandle<T> handle(StartLoad(address, [](const Object& asset) {
            return dynamic_cast<const T*>(&asset) != nullptr;
        }));
        if (completed) handle.OnDone(std::move(completed));
        return handle;
    }

    /// Loads an asset, which goes with the returned object.
    template <class T>
    [[nodiscard]] DisposableOperationHandleWrapper<T> LoadManagedAssetAsync(
        const std::string& address, std::function<void(T*)> completed = {}) {
        return DisposableOperationHandleWrapper<T>(
            LoadAssetAsync<T>(address, std::move(completed)));
    }

    static void WaitForCompletionAndRelease(const AnyAssetHandle& handle);

    /// A new copy of a layout document's elements; null when it can't be loaded. The document stays
    /// loaded until each copy has been given back with `ReleaseLayoutTemplateInstance`.
    std::shared_ptr<toolkit::Element> InstantiateLayoutTemplate(const std::string& address);
    void ReleaseLayoutTemplateInstance(const std::string& address);

    /// Loads a layout document, which goes with `owner`; null when it can't be loaded.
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
