/*
 * Keeps the catalog in use and turns keys into shared loads and bundle transfers. `Initialize`
 * picks a catalog on the device, `CheckForUpdate` compares it with the server's, and
 * `FetchCatalog` stores the server's, which takes effect in this run only through `Use`. Loads and
 * fetches are remembered by weak pointers, so their holders decide how long they live. Catalog
 * files are read and written on worker threads with copies of the settings, while `_catalog`
 * changes on the main thread, after a check that the system still exists.
 */
#include "engine/assets/AssetSystem.h"

#include <algorithm>
#include <set>

#include "base/Text.h"
#include "base/WorkerPool.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/LoadOperations.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

AssetSystem* current = nullptr;

// Size limits for the two catalog requests: 1 << 10 is 1,024 bytes, and 64 << 20 is 67,108,864
// bytes.
constexpr std::int64_t MaxHashBytes = 1 << 10, MaxCatalogBytes = 64 << 20;
constexpr char EmptyCatalog[] = R"({"bundles": [], "assets": []})";

std::filesystem::path HashFileOf(std::filesystem::path catalog) {
    return catalog.replace_extension("hash");
}

std::filesystem::path ShippedCatalog(const AssetSettings& settings) {
    return settings.ShippedFolder / "catalog.json";
}

/// Returns the path where the server's catalog is stored. It depends on the shipped catalog, so
/// that a newer version of the app starts with its own.
std::filesystem::path FetchedCatalog(const AssetSettings& settings) {
    // If the shipped hash file contains "ab12" and a line break, the result is
    // "catalog-ab12.json"; without the file it is "catalog-none.json".
    const auto shipped = base::ReadFileIfThere(settings.ShippedFolder / "catalog.hash");
    return settings.CacheFolder /
           ("catalog-" + std::string(base::Trim(shipped.value_or("none"))) + ".json");
}

void DeleteFetchedCatalogs(const std::filesystem::path& folder) {
    for (const auto& file : base::ListFiles(folder)) {
        // The prefix matches both the catalog and its hash file, for whichever app version they
        // were stored.
        if (file.Path.filename().string().starts_with("catalog-")) base::DeleteFile(file.Path);
    }
}

/// Returns null if there is no catalog, or if it is damaged.
std::shared_ptr<const Catalog> ReadCatalog(const std::filesystem::path& file,
                                           const AssetSettings& settings) {
    try {
        const auto text = base::ReadFileIfThere(file);
        if (!text) return nullptr;
        const std::string hash = Bundle::HashOf(*text);
        // A missing hash file counts as an empty hash, which doesn't match, so a catalog whose
        // hash was never written is rejected as damaged.
        if (base::Trim(base::ReadFileIfThere(HashFileOf(file)).value_or("")) != hash) {
            throw base::FormatError("the catalog is damaged");
        }
        return Catalog::Parse(*text, hash, file, settings.Url, settings.ShippedFolder);
    } catch (const base::Exception& error) {
        Log::Error(file.string() + ": " + error.what());
        return nullptr;
    }
}

/// Opens the bundle, after fetching it if there is a request.
base::Task<std::shared_ptr<const Bundle>> Open(LocationPtr bundle,
                                               std::shared_ptr<WebRequest> request,
                                               BundleCache cache, base::CancellationToken token) {
    // From here on the code runs off the main thread, so it works only with its parameters, which
    // the coroutine owns, and not with the asset system.
    co_await base::SwitchToWorker();
    const BundleOptions& version = *bundle->Options;
    try {
        if (request) {
            const auto incoming = cache.NewIncomingFile();
            WebRequestResult result = co_await WebRequest::Send(request, incoming, token);
            if (result.Kind == WebRequestResults::Success) {
                try {
                    cache.Adopt(incoming, version);
                } catch (const base::FormatError& error) {
                    // A damaged download is reported like a failed transfer. A `FormatError`
                    // leaving this function would instead mean that the copy on the device is
                    // damaged.
                    result.Kind = WebRequestResults::DataProcessingError;
                    result.Error = error.what();
                }
            }
            if (result.Kind != WebRequestResults::Success) {
                throw RemoteProviderException("asset bundle " + version.BundleName, bundle,
                                              std::move(result));
            }
        }
        const std::filesystem::path path =
            bundle->IsRemote() ? cache.PathOf(version) : std::filesystem::path(bundle->InternalId);
        co_return std::make_shared<const Bundle>(path);
    } catch (const base::IoError& error) {
        // Another load may have deleted the cached bundle because it was damaged. Report the same
        // error as for a damaged one, so that it is fetched again.
        if (!request && bundle->IsRemote() && !cache.Contains(version)) {
            throw base::FormatError(error.what());
        }
        throw ProviderException("Unable to store " + version.BundleName + ": " + error.what(),
                                bundle, std::current_exception());
    }
}

}  // namespace

// The members are initialized in the order of their declaration, so `_settings` is ready when the
// paths are derived from it. Starting with an empty catalog means that lookups before `Initialize`
// find nothing, rather than meeting a null pointer.
AssetSystem::AssetSystem(AssetSettings settings)
    : _settings(std::move(settings)),
      _fetchedCatalog(FetchedCatalog(_settings)),
      _cache(_settings.CacheFolder / "bundles"),
      _catalog(Catalog::Parse(EmptyCatalog, {}, {}, {}, {})),
      _manager(std::make_unique<AddressableManager>()) {
    current = this;
}

AssetSystem::~AssetSystem() {
    _lifetime.Cancel();
    // Operations are abandoned while `current` is still set, so their cleanup can call `Current`.
    // Handles that remain afterwards have a null result.
    AssetOperation::AbandonAll();
    current = nullptr;
}

AssetSystem& AssetSystem::Current() {
    if (!current) throw base::InvalidOperationError("The asset system isn't running");
    return *current;
}

base::Task<> AssetSystem::Initialize() {
    const auto lifetime = Lifetime();
    // Captures copies, because the asset system may be destroyed while the worker is reading.
    const auto read = [settings = _settings, fetched = _fetchedCatalog, cache = _cache] {
        const auto newest = ReadCatalog(fetched, settings);
        const auto shipped = ReadCatalog(ShippedCatalog(settings), settings);
        if (newest) {
            const std::shared_ptr<const engine::Catalog> both[] = {newest, shipped};
            // The choice between the catalogs is made below, so the bundles of both are kept. The
            // count of 1 leaves out a shipped catalog that is null.
            cache.KeepOnly(std::span(both, shipped ? 2 : 1));
        }
        // The fetched catalog can only be used once it has all the bundles that ship with the app,
        // in its own versions.
        const auto isComplete = [&](const engine::Catalog& catalog) {
            return std::all_of(
                catalog.Outdated().begin(), catalog.Outdated().end(),
                [&](const auto* bundle) { return cache.Contains(*bundle->Options); });
        };
        // If the fetched catalog lists three outdated bundles and only two are cached, the shipped
        // catalog is used. Without a shipped one, the fetched catalog is used even if it is
        // incomplete.
        if (newest && (!shipped || isComplete(*newest))) return newest;
        return shipped ? shipped : Catalog::Parse(EmptyCatalog, {}, {}, {}, {});
    };
    auto catalog = co_await base::RunOnWorker(read);
    // Must come before the assignment, because the object may be gone by now.
    lifetime.ThrowIfCancelled();
    _catalog = std::move(catalog);
}

base::Task<std::string> AssetSystem::Get(std::string name, std::int64_t maxBytes) {
    // The members are read before the first wait; after it, only locals are used, so a caller that
    // needs members has to check the lifetime itself.
    const auto request = WebRequest::Create(_settings.Url + "/" + name, maxBytes);
    const auto token = Lifetime();
    WebRequestResult result = co_await base::RunOnWorker(
        [request, token] { return WebRequest::Send(request, {}, token); });
    if (result.Kind != WebRequestResults::Success) {
        throw RemoteProviderException(name, nullptr, std::move(result));
    }
    co_return std::move(result.Body);
}

base::Task<bool> AssetSystem::CheckForUpdate() {
    if (_settings.Url.empty()) co_return false;
    const auto lifetime = Lifetime();
    const std::string hash = co_await Get("catalog.hash", MaxHashBytes);
    lifetime.ThrowIfCancelled();
    // Any difference counts, so a server that goes back to an older catalog also causes an update.
    if (base::Trim(hash) != _catalog->LocalHash()) co_return true;
    // While a fetched catalog is in use, nothing is deleted here, since its own files would be
    // among those removed.
    if (_catalog->Location() == ShippedCatalog(_settings)) {
        // The app is up to date: what its earlier versions have fetched isn't needed any more.
        const auto clear = [catalog = _catalog, cache = _cache, folder = _settings.CacheFolder] {
            DeleteFetchedCatalogs(folder);
            cache.KeepOnly({&catalog, 1});
        };
        // The answer doesn't wait for the cleanup, and a failure there is only logged.
        base::FireAndForget(base::RunOnWorker(clear), [](const std::exception_ptr& error) {
            Log::Exception(error, "Deleting bundles downloaded by older versions");
        });
    }
    co_return false;
}

base::Task<std::shared_ptr<const Catalog>> AssetSystem::FetchCatalog() {
    const auto store = [file = _fetchedCatalog, settings = _settings](const std::string& text) {
        const std::string hash = Bundle::HashOf(text);
        // Parsing comes before deleting, so text that can't be parsed throws and leaves the stored
        // catalog as it was.
        auto catalog = Catalog::Parse(text, hash, file, settings.Url, settings.ShippedFolder);
        // Delete the old hash first, because it must never be paired with the new text. This also
        // deletes the catalogs of earlier app versions.
        DeleteFetchedCatalogs(file.parent_path());
        base::WriteFile(file, text);
        // The hash is written last. If the app stops before this, the next start finds a catalog
        // without a hash and rejects it.
        base::WriteFile(HashFileOf(file), hash);
        return catalog;
    };
    const std::string text = co_await Get("catalog.json", MaxCatalogBytes);
    co_return co_await base::RunOnWorker([store, text] { return store(text); });
}

std::vector<LocationPtr> AssetSystem::Locate(std::span<const std::string> keys) const {
    std::vector<LocationPtr> locations;
    std::set<const AssetLocation*> seen;
    for (const std::string& key : keys) {
        for (LocationPtr& location : _catalog->Locate(key)) {
            // Keeps the order of first appearance: if one key gives X and Y and the next gives Y
            // and Z, the result is X, Y, Z. A key without locations is ignored as long as another
            // key has some.
            if (seen.insert(location.get()).second) locations.push_back(std::move(location));
        }
    }
    if (locations.empty()) throw InvalidKeyException(base::Join(keys, ", "));
    return locations;
}

AssetHandle<Object> AssetSystem::Load(const std::string& key) {
    const auto locations = _catalog->Locate(key);
    if (!locations.empty()) return Load(locations.front());
    // Unlike `Locate`, this doesn't throw for an unknown key; the error goes into the operation,
    // so callers handle it like other load failures.
    const auto error = std::make_exception_ptr(InvalidKeyException(key));
    return AssetHandle<Object>(AssetOperation::Start(std::make_shared<FailedOperation>(error)));
}

AssetHandle<Object> AssetSystem::Load(const LocationPtr& location) {
    auto& known = _loads[location.get()];
    // A failed or abandoned operation isn't shared, even if someone still holds it, so loading
    // again after a failure makes a real new attempt.
    if (const auto running = known.lock(); running && running->CanBeShared()) {
        return AssetHandle<Object>(running->Acquire());
    }
    const auto operation = std::make_shared<LoadAssetOperation>(location);
    // Recorded before `Start`, which executes the operation at once, so that a request for the
    // same location made meanwhile finds it.
    known = operation;
    return AssetHandle<Object>(AssetOperation::Start(operation));
}

AssetHandle<Scene> AssetSystem::LoadScene(const std::string& key, bool additive) {
    // Each call gets its own operation; scenes aren't shared as assets are.
    return AssetHandle<Scene>(
        AssetOperation::Start(std::make_shared<LoadSceneOperation>(key, additive)));
}

std::shared_ptr<BundleFetch> AssetSystem::Fetch(const LocationPtr& bundle) {
    const bool isThere = !bundle->IsRemote() || _cache.Contains(*bundle->Options);
    auto& known = _fetches[bundle->InternalId];
    if (auto fetch = known.lock()) {
        // A running fetch is shared. A finished one is shared only if it succeeded and the bundle
        // is still on the device; after an error or a deletion, a new fetch starts. So once a
        // damaged bundle has been deleted, the next call downloads it.
        if (!fetch->Opened.IsDone() || (isThere && !fetch->Opened.Error())) return fetch;
    }
    const auto fetch = std::make_shared<BundleFetch>();
    if (!isThere) {
        fetch->Request = WebRequest::Create(bundle->InternalId,
                                            std::max<std::int64_t>(1, bundle->Options->BundleSize));
    }
    // The task gets the request and a token, not the fetch itself. Otherwise it would keep the
    // fetch alive, and dropping the last reference would no longer cancel the transfer.
    fetch->Opened = Open(bundle, fetch->Request, _cache, fetch->_cancellation.Token());
    known = fetch;
    return fetch;
}

base::Task<> AssetSystem::RemoveDamagedBundles(std::vector<std::string> keys) {
    std::set<const AssetLocation*> bundles;  // the assets share most of them
    for (const std::string& key : keys) {
        for (const LocationPtr& location : _catalog->Locate(key)) {
            bundles.insert(location->Dependencies.begin(), location->Dependencies.end());
        }
    }
    std::vector<BundleOptions> versions;
    for (const AssetLocation* bundle : bundles) {
        // Bundles that ship with the app aren't in the cache, so there is nothing to delete for
        // them. The options are copied because `Use` may replace the catalog, and with it the
        // locations, while the worker runs.
        if (bundle->IsRemote()) versions.push_back(*bundle->Options);
    }
    co_await base::RunOnWorker([versions = std::move(versions), cache = _cache] {
        for (const BundleOptions& version : versions) cache.RemoveDamaged(version);
    });
}

}  // namespace engine
