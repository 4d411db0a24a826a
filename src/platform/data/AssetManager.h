#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/ConcurrentMap.h"
#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "platform/core/storage/Cache.h"
#include "platform/data/Asset.h"
#include "zek/services/data/game/v1/assets.client.h"

namespace platform {

class ProcessedChunk;
struct ProcessedDataset;
struct ProcessedSystem;

/// Provides the config data. The server lists which assets exist and which chunks contain them. A
/// chunk is loaded once somebody observes one of its assets, and only observed assets are parsed.
/// Managers don't use this class directly but create a `TypedAssetBehaviorSubject`.
///
/// Everything is published on the main thread, chunks from `Update`.
class AssetManager : public Manager,
                     public LoginCallbacks,
                     public LoginDataCallbacks,
                     public IUpdateable {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;
    using AssetIds = std::vector<AssetId>;
    using Assets = std::vector<Asset>;

    explicit AssetManager(platform::Root& root);
    ~AssetManager() override;

    /// Returns a weak pointer to this manager, for callbacks that may outlive it.
    std::weak_ptr<AssetManager> Weak();

    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void OnLoginData(std::shared_ptr<const GetAssetsResponse> assets) override;
    void Update() override;

    /// Publishes the id of the current dataset and of each new one.
    base::Observable<std::string> DatasetID() const;

    /// Registers a message type. Assets of unregistered types are skipped.
    void AddType(const google::protobuf::Descriptor& type);
    /// Registers all top-level message types of a file.
    void AddTypes(const google::protobuf::FileDescriptor& file);

    /// Publishes the ids of the system's assets for each dataset, in the order of the index. If
    /// `type` isn't null, only ids of that type are included.
    base::Observable<AssetIds> ObserveAssetIds(
        std::string system, const google::protobuf::Descriptor* type = nullptr) const;

    /// Publishes the given assets whenever a new dataset or some of their chunks have loaded.
    base::Observable<Assets> ObserveAssets(std::string system, AssetIds assetIds);
    template <class T>
    base::Observable<std::vector<TypedAsset<T>>> ObserveTypedAssets(std::string system,
                                                                    AssetIds assetIds) {
        AddType(*T::descriptor());
        return ObserveAssets(std::move(system), std::move(assetIds)).Select(OfType<T>);
    }

    /// Reports that a quantity of the player has changed on which the config data may depend.
    /// `name` is "inv.item." or "inv.rss." followed by the id of an item or resource, "ent.ent."
    /// followed by the id of an entitlement (1 or 0), "player.level", or "battlepass.premium" (1 or
    /// 0). Thread-safe.
    void NotifyValueChanged(const std::string& name, float prev, float value);

    /// Requests a new index from the server in the next update. Thread-safe.
    void ForceRefresh();

    /// Completes when nothing has been loading for more than `minIdleFrames` consecutive frames.
    /// Cancelled by a shutdown.
    base::Task<> WaitUntilIdle(int32_t minIdleFrames);

private:
    using ChunkPtr = std::shared_ptr<ProcessedChunk>;
    using Chunks = std::vector<ChunkPtr>;
    using ChunksById = std::unordered_map<std::string, ChunkPtr>;
    using DatasetPtr = std::shared_ptr<const ProcessedDataset>;

    void BeginSession();
    void SetOutdated();
    base::Task<> FetchAssetsList();
    void Publish(std::shared_ptr<const GetAssetsResponse> index);

    base::Task<> LoadChunks(std::vector<std::string> batch);
    base::Task<> FetchChunks(std::vector<std::string> chunkIds);
    base::Task<ChunkPtr> DownloadChunk(std::shared_ptr<ICache> cache, std::string chunkId,
                                       std::string url);
    void Publish(const Chunks& chunks);
    /// Retries failed operations after a delay that grows with each consecutive failure.
    void RetryLater();

    base::Observable<ChunksById> ObserveChunks(const AssetIds& assetIds);
    Assets ParseAssets(const AssetIds& assetIds, const ChunksById& chunks,
                       const ProcessedSystem& system) const;

    const zek::services::data::game::v1::AssetsServiceClient _client;
    base::ConcurrentMap<std::string, const google::protobuf::Message*> _parsers;
    base::ConcurrentMap<std::string, ChunkPtr> _loaded;
    /// The download address of each chunk. The first known address is kept.
    base::ConcurrentMap<std::string, std::string> _chunkURLs;

    const base::BehaviorSubject<DatasetPtr> _dataset;  ///< null until the first dataset has arrived
    const base::Subject<Chunks> _chunks;

    base::Task<> _operation;  ///< the current operation; `Update` starts one at a time
    int _failures = 0;        ///< consecutive failures of such operations
    std::atomic<int64_t> _idleFrames = 0;

    mutable std::mutex _lock;  ///< guards the members below; never held while publishing
    std::shared_ptr<const GetAssetsResponse> _assetResponse;  ///< null while logged out
    int _logouts = 0;  ///< used to drop replies that arrive after a logout
    bool _isLoggedIn = false;
    bool _refreshAssetList = false;
    bool _forceFetch = false;  ///< fetch the index even if it hasn't expired
    std::vector<std::string> _requestedChunks;
    std::vector<std::string> _failedChunks;
    std::shared_ptr<ICache> _chunkCache;

    base::Subscription _fetchTimer;
    base::Subscription _retryTimer;
    base::Subscription _notificationSubscription;
};

}  // namespace platform
