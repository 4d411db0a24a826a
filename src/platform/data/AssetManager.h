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

/// Delivers the config data. The server tells which assets exist in which chunks; a chunk is loaded
/// once somebody observes an asset in it, and only observed assets are parsed. Managers don't use
/// this class directly but make a `TypedAssetBehaviorSubject`.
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

    /// The manager for callbacks that others hold.
    std::weak_ptr<AssetManager> Weak();

    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void OnLoginData(std::shared_ptr<const GetAssetsResponse> assets) override;
    void Update() override;

    /// The id of each dataset.
    base::Observable<std::string> DatasetID() const;

    /// Assets of types that nobody has added are left out.
    void AddType(const google::protobuf::Descriptor& type);
    /// All types that stand at the top of the file.
    void AddTypes(const google::protobuf::FileDescriptor& file);

    /// The ids of the system's assets in each dataset, in the order of the index; only those of one
    /// type unless that is null.
    base::Observable<AssetIds> ObserveAssetIds(
        std::string system, const google::protobuf::Descriptor* type = nullptr) const;

    /// The named assets whenever a dataset or some of their chunks arrive.
    base::Observable<Assets> ObserveAssets(std::string system, AssetIds assetIds);
    template <class T>
    base::Observable<std::vector<TypedAsset<T>>> ObserveTypedAssets(std::string system,
                                                                    AssetIds assetIds) {
        AddType(*T::descriptor());
        return ObserveAssets(std::move(system), std::move(assetIds)).Select(OfType<T>);
    }

    /// A quantity of the player has changed, on which the data may depend: "inv.item." or
    /// "inv.rss." with an item's or resource's id, "ent.ent." with an entitlement's id (1 or 0),
    /// "player.level", "battlepass.premium" (1 or 0). Any thread.
    void NotifyValueChanged(const std::string& name, float prev, float value);

    /// Asks the server for the index in the next update. Any thread.
    void ForceRefresh();

    /// Ends once nothing has been loading for more than `minIdleFrames` frames in a row. Cancelled
    /// by a shutdown.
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
    /// Starts again what has failed, after a time that grows with each failure in a row.
    void RetryLater();

    base::Observable<ChunksById> ObserveChunks(const AssetIds& assetIds);
    Assets ParseAssets(const AssetIds& assetIds, const ChunksById& chunks,
                       const ProcessedSystem& system) const;

    const zek::services::data::game::v1::AssetsServiceClient _client;
    base::ConcurrentMap<std::string, const google::protobuf::Message*> _parsers;
    base::ConcurrentMap<std::string, ChunkPtr> _loaded;
    /// A chunk keeps the first address that it had.
    base::ConcurrentMap<std::string, std::string> _chunkURLs;

    const base::BehaviorSubject<DatasetPtr> _dataset;  ///< null before the first
    const base::Subject<Chunks> _chunks;

    base::Task<> _operation;  ///< what `Update` has started: one thing at a time
    int _failures = 0;        ///< of these, in a row
    std::atomic<int64_t> _idleFrames = 0;

    mutable std::mutex _lock;  ///< for what follows; never held while something is published
    std::shared_ptr<const GetAssetsResponse> _assetResponse;  ///< none while logged out
    int _logouts = 0;  ///< a reply that comes after a logout is dropped
    bool _isLoggedIn = false;
    bool _refreshAssetList = false;
    bool _forceFetch = false;  ///< even if the index hasn't expired
    std::vector<std::string> _requestedChunks;
    std::vector<std::string> _failedChunks;
    std::shared_ptr<ICache> _chunkCache;

    base::Subscription _fetchTimer;
    base::Subscription _retryTimer;
    base::Subscription _notificationSubscription;
};

}  // namespace platform
