/*
 * Keeps the current asset index and publishes the dataset derived from it. Timers, notifications
 * and value changes only set flags under `_lock`, and `Update` turns these into one operation at a
 * time, with an index fetch going before requested chunks. A login either brings an index along or
 * fetches one. Each published dataset sets the timer for the next fetch, and a failed operation is
 * retried after a growing delay.
 */
#include "platform/data/AssetManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "platform/assets/Conditions.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/data/ProcessedDataset.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/conditions/common/conditions.pb.h"

namespace platform {

using namespace std::chrono_literals;
using zek::assets::data::common::NamespaceChangedNotification;

namespace {

/// An index is used for at least this long, even if it had expired before it arrived.
constexpr base::Ticks minIndexLife = 10s;

}  // namespace

AssetManager::AssetManager(platform::Root& root)
    : Manager(root, "assets"), _client{root.CallInvoker()} {}

AssetManager::~AssetManager() = default;

void AssetManager::Init() {
    const auto* const notifications = Root().GetManagerOfType<NotificationsManager>();
    if (!notifications) return;
    _notificationSubscription =
        notifications->ObserveNotification<NamespaceChangedNotification>().Subscribe(
            [weak = Weak()](const NamespaceChangedNotification& notification) {
                // The subscription may outlive the manager, so the callback holds only a weak
                // pointer and does nothing once the manager is gone.
                const auto self = weak.lock();
                if (!self) return;
                self->Logger().Logf(LogLevel::Trace, "Namespaced changed {0}", notification);
                self->SetOutdated();
            });
}

std::weak_ptr<AssetManager> AssetManager::Weak() {
    return std::static_pointer_cast<AssetManager>(shared_from_this());
}

base::Task<> AssetManager::Shut() {
    _notificationSubscription.End();
    return OnLogout();
}

// Storing the index here lets a following OnLogin find `_assetResponse` set and skip its own
// request.
void AssetManager::OnLoginData(std::shared_ptr<const GetAssetsResponse> assets) {
    BeginSession();
    Publish(std::move(assets));
}

base::Task<> AssetManager::OnLogin() {
    BeginSession();
    {
        const std::lock_guard lock(_lock);
        if (_assetResponse) co_return;
    }
    co_await FetchAssetsList();
}

/// A cache that was created while nobody was logged in lacks this player's encryption key, so it is
/// dropped.
void AssetManager::BeginSession() {
    const std::lock_guard lock(_lock);
    // Both login callbacks come here. The exchange lets only the first of them drop the cache, so
    // one created between the two calls is kept.
    if (!std::exchange(_isLoggedIn, true)) _chunkCache = nullptr;
}

base::Task<> AssetManager::OnLogout() {
    _fetchTimer.End();
    _retryTimer.End();
    const std::lock_guard lock(_lock);
    // FetchAssetsList compares this count before and after its request, which tells it that a
    // reply belongs to an ended session even if a new login has followed.
    ++_logouts;
    _requestedChunks.clear();
    _failedChunks.clear();
    _isLoggedIn = false;
    _refreshAssetList = _forceFetch = false;
    _assetResponse = nullptr;
    _chunkCache = nullptr;
    co_return;
}

void AssetManager::Update() {
    if (_operation && !_operation.IsDone()) {
        _idleFrames = 0;
        return;
    }
    // Clearing `_operation` before looking at the error ensures that a failure is counted and
    // thrown once, not again in each later frame.
    if (const auto ended = std::exchange(_operation, {})) {
        if (const auto error = ended.Error()) {
            RetryLater();
            std::rethrow_exception(error);
        }
        _failures = 0;
    }

    std::unique_lock lock(_lock);
    // The lock is released before an operation starts because FetchAssetsList takes this
    // non-recursive mutex itself. Chunks requested meanwhile stay queued for a later update.
    if (std::exchange(_refreshAssetList, false)) {
        lock.unlock();
        _operation = FetchAssetsList();
    } else if (!_requestedChunks.empty()) {
        const auto batch = std::exchange(_requestedChunks, {});
        lock.unlock();
        _operation = LoadChunks(batch);
    }
    if (_operation || !Root().IsIdle()) {
        _idleFrames = 0;
    } else {
        ++_idleFrames;
    }
}

void AssetManager::RetryLater() {
    // The delay doubles from 1 second: 1, 2, 4 and so on up to 64 from the seventh consecutive
    // failure. The cap also keeps the shift in range.
    const base::Ticks delay = 1s * (1 << std::min(_failures++, 6));
    _retryTimer = base::Clock::After(delay, [this] {
        const std::lock_guard lock(_lock);
        // FetchAssetsList sets `_forceFetch` again when it fails, so this repeats a failed index
        // fetch but requests none after a mere chunk failure.
        _refreshAssetList |= _forceFetch;
        _requestedChunks.insert(_requestedChunks.end(), _failedChunks.begin(), _failedChunks.end());
        _failedChunks.clear();
    });
}

base::Observable<std::string> AssetManager::DatasetID() const {
    return _dataset.WhereNotNull().Select(
        [](const DatasetPtr& dataset) { return dataset->Index->dataset_i_d(); });
}

base::Observable<AssetManager::AssetIds> AssetManager::ObserveAssetIds(
    std::string system, const google::protobuf::Descriptor* type) const {
    return _dataset.WhereNotNull().Select(
        [system = std::move(system), type](const DatasetPtr& dataset) {
            const AssetIds& all = dataset->GetSystem(system).AssetIds;
            if (!type) return all;
            AssetIds ids;
            std::ranges::copy_if(all, std::back_inserter(ids), [type](const AssetId& id) {
                return id.TypeId() == type->full_name();
            });
            return ids;
        });
}

void AssetManager::NotifyValueChanged(const std::string& name, float prev, float value) {
    using zek::assets::conditions::common::EvaluateWatch;
    const DatasetPtr dataset = _dataset.Value();
    if (!dataset) return;
    for (const auto& watch : dataset->Index->watches()) {
        // A new index is needed only if a watch's result differs between the old and new value.
        // One such watch is enough, so the search ends there.
        if (watch.name() == name && EvaluateWatch(watch, prev) != EvaluateWatch(watch, value)) {
            Logger().Logf(LogLevel::Trace, "{0} value changed, refreshing data", name);
            return SetOutdated();
        }
    }
}

void AssetManager::ForceRefresh() {
    Logger().Logf(LogLevel::Info, "force refreshing asset data");
    SetOutdated();
}

void AssetManager::SetOutdated() {
    const std::lock_guard lock(_lock);
    // Both flags are needed: the first makes `Update` start a fetch, the second keeps that fetch
    // from reusing an unexpired index.
    if (_isLoggedIn) _refreshAssetList = _forceFetch = true;
}

base::Task<> AssetManager::WaitUntilIdle(int32_t minIdleFrames) {
    const auto hold = Hold();
    int64_t start = _idleFrames;
    while (_idleFrames <= start + minIdleFrames) {
        co_await base::NextFrame();
        Root().Closing().ThrowIfCancelled();
        // A reset of the counter lowers the starting point too. With a start of 10 and a minimum
        // of 2 the wait ends at 13, but after a reset to 0 it ends at 3.
        start = std::min<int64_t>(start, _idleFrames);
    }
}

base::Task<> AssetManager::FetchAssetsList() {
    const auto hold = Hold();
    const base::UtcTime now = Root().MustGetManagerOfType<ClockManager>().ServerNow();
    std::shared_ptr<const GetAssetsResponse> index;
    int logouts;
    {
        const std::lock_guard lock(_lock);
        logouts = _logouts;
        // The dataset can run out before its index does. The stored index is then processed again
        // for the current time, without a request.
        if (!_forceFetch && _assetResponse && now < base::ToUtcTime(_assetResponse->expires_at())) {
            index = _assetResponse;
        }
        // Cleared before the request, so that a SetOutdated call during the download sets it again
        // and leads to another fetch.
        _forceFetch = false;
    }
    try {
        if (!index) {
            index = std::make_shared<const GetAssetsResponse>(co_await _client.GetAssets({}));
            Logger().Logf(LogLevel::Trace, "got asset list {0}", *index);
            const std::lock_guard lock(_lock);
            if (_logouts != logouts) co_return;
        }
        Publish(index);
    } catch (...) {
        const std::lock_guard lock(_lock);
        // The failed fetch has used up the flag, so it is restored for the retry, unless a logout
        // has made the fetch pointless.
        _forceFetch |= _logouts == logouts;
        throw;
    }
}

/// Makes `index` the current one and publishes the part of it that is valid now.
void AssetManager::Publish(std::shared_ptr<const GetAssetsResponse> index) {
    const base::UtcTime now = Root().MustGetManagerOfType<ClockManager>().ServerNow();
    const auto dataset = std::make_shared<const ProcessedDataset>(Process(index, now));
    for (const auto& list : index->chunk_lists()) {
        for (const auto& chunk : list.chunks()) {
            if (!chunk.chunk_url().empty()) {
                _chunkURLs.TryAdd(chunk.chunk_i_d(), chunk.chunk_url());
            }
        }
    }
    const bool expires = dataset->Expiry == base::ToUtcTime(index->expires_at());
    {
        const std::lock_guard lock(_lock);
        _assetResponse = std::move(index);
    }

    const base::Ticks span = dataset->Expiry - now;
    Logger().Logf(LogLevel::Info, "will refetch in {0} seconds",
                  std::chrono::duration<double>(span).count());
    // The minimum applies only if the index itself sets the expiry. One that ran out 5 seconds ago
    // gives a span of -5 and is used for 10 seconds, which prevents a rapid loop of fetches. An
    // earlier expiry of the dataset keeps its exact span.
    _fetchTimer = base::Clock::After(expires ? std::max(span, minIndexLife) : span, [this] {
        Logger().Logf(LogLevel::Info, "refetching asset list");
        const std::lock_guard lock(_lock);
        _refreshAssetList = true;
    });

    try {
        // An observer's exception is caught here so that it doesn't pass for a failed fetch and
        // cause a retry.
        _dataset.OnNext(dataset);
    } catch (...) {
        base::ReportUnhandled(std::current_exception(), "an observer of config data");
    }
}

}  // namespace platform
