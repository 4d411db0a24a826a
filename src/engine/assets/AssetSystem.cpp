#include "engine/assets/AssetSystem.h"

#include <algorithm>
#include <set>

#include "base/Text.h"
#include "base/WorkerPool.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/LoadOperations.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

AssetSystem* current = nullptr;

constexpr char EmptyCatalog[] = R"({"bundles": [], "assets": []})";

std::filesystem::path HashFileOf(std::filesystem::path catalog) {
    return catalog.replace_extension("hash");
}

/// Fetches the bundle if there is a request.
base::Task<std::shared_ptr<const Bundle>> Open(LocationPtr bundle,
                                               std::shared_ptr<WebRequest> request,
                                               BundleCache cache, base::CancellationToken token) {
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
        throw ProviderException("Unable to keep " + version.BundleName + ": " + error.what(),
                                bundle, std::current_exception());
    }
}

}  // namespace

AssetSystem::AssetSystem(AssetSettings settings)
    : _settings(std::move(settings)),
      _cache(_settings.CacheFolder / "bundles"),
      _catalog(Catalog::Parse(EmptyCatalog, {}, {}, {}, {})),
      _manager(std::make_unique<AddressableManager>()) {
    current = this;
}

AssetSystem::~AssetSystem() {
    AssetOperation::AbandonAll();
    current = nullptr;
}

AssetSystem& AssetSystem::Current() {
    if (!current) throw base::InvalidOperationError("There is no asset system");
    return *current;
}

/// A newer app begins with the catalog that it brings along.
std::filesystem::path AssetSystem::FetchedCatalog() const {
    return _settings.CacheFolder / ("catalog-" + Device::Current().AppVersion + ".json");
}

base::Task<> AssetSystem::Initialize() {
    const auto read = [settings = _settings, fetched = FetchedCatalog()] {
        for (const auto& file : {fetched, settings.ShippedFolder / "catalog.json"}) {
            const auto text = base::ReadFileIfThere(file);
            if (!text) continue;
            const auto hash = base::ReadFileIfThere(HashFileOf(file)).value_or("");
            try {
                return Catalog::Parse(*text, std::string(base::Trim(hash)), file, settings.Url,
                                      settings.ShippedFolder);
            } catch (const base::FormatError& error) {
                Log::Error(file.string() + ": " + error.what());
            }
        }
        return Catalog::Parse(EmptyCatalog, {}, {}, {}, {});
    };
    _catalog = co_await base::RunOnWorker(read);
}

base::Task<std::string> AssetSystem::Get(std::string name) {
    const auto request = WebRequest::Create(_settings.Url + "/" + name);
    WebRequestResult result =
        co_await base::RunOnWorker([request] { return WebRequest::Send(request, {}, {}); });
    if (result.Kind != WebRequestResults::Success) {
        throw RemoteProviderException(name, nullptr, std::move(result));
    }
    co_return std::move(result.Body);
}

base::Task<bool> AssetSystem::CheckForUpdate() {
    if (_settings.Url.empty()) co_return false;
    const std::string hash = co_await Get("catalog.hash");
    co_return base::Trim(hash) != _catalog->LocalHash();
}

base::Task<> AssetSystem::UpdateCatalog() {
    std::string text = co_await Get("catalog.json");
    const auto file = FetchedCatalog();
    _catalog = co_await base::RunOnWorker([text = std::move(text), file, settings = _settings] {
        const std::string hash = Bundle::HashOf(text);
        auto catalog = Catalog::Parse(text, hash, file, settings.Url, settings.ShippedFolder);
        base::DeleteFile(HashFileOf(file));  // never beside another catalog's text
        base::WriteFile(file, text);
        base::WriteFile(HashFileOf(file), hash);
        return catalog;
    });
}

std::vector<LocationPtr> AssetSystem::Locate(std::span<const std::string> keys) const {
    std::vector<LocationPtr> locations;
    std::set<const AssetLocation*> seen;
    for (const std::string& key : keys) {
        for (LocationPtr& location : _catalog->Locate(key)) {
            if (seen.insert(location.get()).second) locations.push_back(std::move(location));
        }
    }
    if (locations.empty()) throw InvalidKeyException(base::Join(keys, ", "));
    return locations;
}

AssetHandle<Object> AssetSystem::Load(const std::string& key) {
    const auto locations = _catalog->Locate(key);
    if (!locations.empty()) return Load(locations.front());
    const auto error = std::make_exception_ptr(InvalidKeyException(key));
    return AssetHandle<Object>(AssetOperation::Start(std::make_shared<FailedOperation>(error)));
}

AssetHandle<Object> AssetSystem::Load(const LocationPtr& location) {
    auto& known = _loads[location.get()];
    if (const auto running = known.lock(); running && running->CanBeShared()) {
        return AssetHandle<Object>(running->Acquire());
    }
    const auto operation = std::make_shared<LoadAssetOperation>(location);
    known = operation;
    return AssetHandle<Object>(AssetOperation::Start(operation));
}

AssetHandle<Scene> AssetSystem::LoadScene(const std::string& key, bool additive) {
    return AssetHandle<Scene>(
        AssetOperation::Start(std::make_shared<LoadSceneOperation>(key, additive)));
}

std::shared_ptr<BundleFetch> AssetSystem::Fetch(const LocationPtr& bundle) {
    const bool isThere = !bundle->IsRemote() || _cache.Contains(*bundle->Options);
    auto& known = _fetches[bundle->InternalId];
    if (auto fetch = known.lock()) {
        if (!fetch->Opened.IsDone() || (isThere && !fetch->Opened.Error())) return fetch;
    }
    const auto fetch = std::make_shared<BundleFetch>();
    if (!isThere) fetch->Request = WebRequest::Create(bundle->InternalId);
    fetch->Opened = Open(bundle, fetch->Request, _cache, fetch->_cancellation.Token());
    known = fetch;
    return fetch;
}

base::Task<> AssetSystem::ClearCache(std::vector<std::string> keys) {
    std::vector<BundleOptions> versions;
    for (const std::string& key : keys) {
        for (const LocationPtr& location : _catalog->Locate(key)) {
            for (const AssetLocation* bundle : location->Dependencies) {
                if (bundle->IsRemote()) versions.push_back(*bundle->Options);
            }
        }
    }
    co_await base::RunOnWorker([versions = std::move(versions), cache = _cache] {
        for (const BundleOptions& version : versions) cache.Remove(version);
    });
}

}  // namespace engine
