/*
 * Starts the asset system, brings its catalog up to date and hands out assets. `Instance` sets off
 * the initialization, which first makes the local catalog usable and then looks for a newer one,
 * carrying on with the old one if that fails. Loads go through a retrying operation that reports
 * its failures to subscribers. Layout documents are shared by address and counted, so each
 * instantiation needs a matching release.
 */
#include "engine/assets/AddressableManager.h"

#include <filesystem>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/RetryingLoadAssetOperation.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

double SecondsSince(base::Ticks start) {
    return std::chrono::duration<double>(base::Clock::Uptime() - start).count();
}

}  // namespace

float DownloadClock::Now() { return std::chrono::duration<float>(base::Clock::Uptime()).count(); }

AddressableManager& AddressableManager::Instance() {
    AddressableManager& manager = AssetSystem::Current().Manager();
    if (!manager._initialization) base::FireAndForget(manager.EnsureInitializationStarted());
    return manager;
}

base::Task<> AddressableManager::EnsureInitializationStarted() {
    // Later calls get the same task, so the initialization runs only once.
    if (!_initialization) _initialization = Initialize();
    return _initialization;
}

base::Task<> AddressableManager::Initialize() {
    AssetSystem& system = AssetSystem::Current();
    CorvaneInitStats stats;
    const base::Ticks start = base::Clock::Uptime();
    // Fetched before the first wait and checked after the waits below, so that a coroutine resumed
    // after the system's end stops before it touches any members.
    const auto lifetime = system.Lifetime();
    co_await system.Initialize();
    lifetime.ThrowIfCancelled();
    stats.InitializeAsyncSeconds = SecondsSince(start);
    _catalogState = CatalogState::Updating;
    // Announced before the catalog check, so that whoever waits for this doesn't have to wait for
    // the network.
    _initialized.SetValue(true);

    co_await UpdateCatalog(stats);
    lifetime.ThrowIfCancelled();
    stats.TotalSeconds = SecondsSince(start);

    // Read only now, because `UpdateCatalog` may have put another catalog into use.
    const Catalog& catalog = system.Catalog();
    stats.LocatorCount = 1;
    stats.KeyCount = static_cast<std::int32_t>(catalog.Keys().size());
    stats.CatalogHash = catalog.LocalHash();
    std::error_code error;
    // With an error code this doesn't throw: if the file can't be measured, the size in the
    // statistics just stays unset.
    const auto size = std::filesystem::file_size(catalog.Location(), error);
    if (!error) stats.CatalogSizeBytes = static_cast<std::int64_t>(size);

    _initStats = stats;
    Log::Information(
        base::CompositeFormat("[AddressableManager] Initialized in {0:F2}s", stats.TotalSeconds) +
        base::CompositeFormat(" (initialize {0:F2}s, catalog check {1:F2}s,",
                              stats.InitializeAsyncSeconds, stats.CatalogCheckSeconds) +
        base::CompositeFormat(" catalog download {0:F2}s, updated={1},",
                              stats.CatalogDownloadSeconds, stats.CatalogUpdated) +
        base::CompositeFormat(" offlineFallback={0})", stats.OfflineFallback) +
        base::CompositeFormat(" — {0} locators, {1} keys,", stats.LocatorCount, stats.KeyCount) +
        base::CompositeFormat(" catalog {0} bytes, hash {1}", stats.CatalogSizeBytes,
                              stats.CatalogHash));
    _completed.OnNext(stats);
}

base::Task<> AddressableManager::UpdateCatalog(CorvaneInitStats& stats) {
    AssetSystem& system = AssetSystem::Current();
    // Assume the worst: a check that times out or fails leaves this set, and the current catalog
    // stays in use.
    stats.OfflineFallback = true;
    const base::Ticks start = base::Clock::Uptime();
    const float clockStart = DownloadClock::Now();
    const auto lifetime = system.Lifetime();
    const base::Task<bool> check = system.CheckForUpdate();
    // Polls once per frame instead of awaiting the check, which could take longer than the time
    // limit.
    while (!check.IsDone() && DownloadClock::Now() - clockStart < CatalogCheckTimeoutSeconds) {
        co_await base::NextFrame();
        lifetime.ThrowIfCancelled();
    }
    stats.CatalogCheckSeconds = SecondsSince(start);

    if (check.IsDone() && !check.Error()) {
        stats.OfflineFallback = false;
        // Doesn't throw, as the error was ruled out above. The result tells whether there is a
        // newer catalog; if not, the current one counts as `Ready`.
        if (co_await check) {
            const base::Ticks updateStart = base::Clock::Uptime();
            const auto update = system.FetchCatalog();
            co_await update.Ended();
            lifetime.ThrowIfCancelled();
            stats.CatalogDownloadSeconds = SecondsSince(updateStart);
            // A failed download isn't fatal: the old catalog stays and the state becomes
            // `StaleOffline`.
            stats.CatalogUpdated = !update.Error();
            stats.OfflineFallback = !stats.CatalogUpdated;
            if (stats.CatalogUpdated) system.Use(update.Get());
        }
    }
    _catalogState = stats.OfflineFallback ? CatalogState::StaleOffline : CatalogState::Ready;
}

AnyAssetHandle AddressableManager::StartLoad(const std::string& address,
                                             bool (*accepts)(const Object&)) {
    // Reports each failed attempt, whereas `_loadFailed` below is raised once, when the whole
    // operation has failed.
    const auto attemptFailed = [this](const std::string& key, const std::exception_ptr& error,
                                      int attempt) {
        _attemptFailed.OnNext({key, error, attempt});
    };
    const AssetHandle<Object> handle(AssetOperation::Start(
        std::make_shared<RetryingLoadAssetOperation>(address, accepts, attemptFailed)));
    handle.OnDone([this, handle, address](Object*) {
        if (handle.Status() != AssetStatus::Failed) return;
        Log::Error(
            base::CompositeFormat("Failed to load asset async with key ({0})! Exception: {1}",
                                  address, base::MessageOf(handle.Error())));
        _loadFailed.OnNext({address, handle.Error()});
    });
    return handle;
}

void AddressableManager::WaitForCompletionAndRelease(const AnyAssetHandle& handle) {
    handle.Wait();
    handle.Release();
}

// Blocks on the first call for an address; later calls reuse the loaded document and only raise
// its count. Returns null if loading fails.
std::shared_ptr<toolkit::Element> AddressableManager::InstantiateLayoutTemplate(
    const std::string& address) {
    const auto [entry, isNew] = _documents.try_emplace(address);
    Document& document = entry->second;
    if (isNew) {
        document.Handle = LoadAssetAsync<LayoutDocument>(address);
        document.Handle.Wait();
    }
    const LayoutDocument* const loaded = document.Handle.Result();
    // Dropping the entry keeps a failure from being remembered.
    if (!loaded) {  // the next call tries again
        document.Handle.Release();
        _documents.erase(entry);
        return nullptr;
    }
    ++document.Instances;
    return loaded->Instantiate();
}

void AddressableManager::ReleaseLayoutTemplateInstance(const std::string& address) {
    const auto entry = _documents.find(address);
    if (entry == _documents.end()) {
        Log::Error("Attempting to release visual tree asset instance <" + address +
                   "> with a reference count of 0");
        return;
    }
    // After two instantiations, the first release lowers the count to 1 and returns; the second
    // reaches 0 and lets go of the document.
    if (--entry->second.Instances > 0) return;
    entry->second.Handle.Release();
    _documents.erase(entry);
}

// Blocks until the document is loaded. On success `owner` takes over the load, so the pointer must
// not be used after `owner` has disposed of it. On failure nothing is added to `owner`.
LayoutDocument* AddressableManager::LoadAddressableLayoutTemplateSync(
    const std::string& address, base::DisposableCollection& owner) {
    auto loaded = LoadManagedAssetAsync<LayoutDocument>(address);
    loaded.Handle().Wait();
    // Must be read before `loaded` is moved away below.
    LayoutDocument* const document = loaded.Handle().Result();
    if (!document) {
        Log::Error("Failed to load addressable visual tree asset with key: " + address);
        return nullptr;
    }
    owner.Add(std::move(loaded));
    return document;
}

}  // namespace engine
