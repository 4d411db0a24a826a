#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Exception.h"
#include "downloads/DownloadManager.h"
#include "engine/core/Component.h"
#include "engine/core/GameServices.h"
#include "game/downloads/DownloadInfoManager.h"
#include "game/downloads/DownloadRequestRedirect.h"

namespace game {

/// Reports that a download job has finally failed.
class DownloadFailedException : public base::Exception {
public:
    using Base = base::Exception;
    explicit DownloadFailedException(const downloads::DownloadJobFailure& failure);

    const downloads::DownloadJobFailure Failure;
};

/// Runs the downloads of the game's content, sends telemetry about them and shows errors to the
/// player. The component's node outlives all scenes.
class DownloadGameService : public engine::Component, public engine::IGameService {
public:
    static constexpr const char* ServiceName = "DownloadGameService";

    static DownloadGameService& Create();
    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;
    void Update() override;

    /// Loads the catalog and determines which content is on the device. Only the first call has an
    /// effect.
    void StartInitialization();

    downloads::DownloadManager& Manager() const { return *_manager; }
    DownloadRequestRedirect RequestRedirect;

    /// Sets the server's download set that a job belongs to. Its name is used in reports.
    void SetDownloadEntry(const std::string& instanceId, AddressableDownload entry) {
        _downloadEntries[instanceId] = std::move(entry);
    }

private:
    using Stats = downloads::DownloadJobStats;

    static base::Task<> InitializeContent(engine::Ref<DownloadGameService> self);
    void OnInitialized(const engine::CorvaneInitStats& stats);

    void QueueTelemetry(std::string name, double seconds,
                        std::map<std::string, std::string> metadata);
    void FlushPendingTelemetry();
    void OnActivity(const downloads::DownloadActivity& activity);
    void StartDownloadTiming(const downloads::IDownloadHandle& job);
    void OnJobCompleted(const Stats& stats);
    void SendDownloadFailed(const Stats& stats) const;

    const std::shared_ptr<downloads::DownloadManager> _manager =
        std::make_shared<downloads::DownloadManager>();
    bool _isInitializationStarted = false;

    struct LoadTime {
        std::string Name;
        base::Ticks Duration;
        std::map<std::string, std::string> Metadata;
    };
    std::vector<LoadTime> _pendingTelemetry;  // held back until the platform is connected
    std::map<std::string, std::shared_ptr<AssetDownloadTiming>> _downloadTimings;  // by instance id
    std::map<std::string, AddressableDownload> _downloadEntries;                   // by instance id

    std::string _observedJob;
    base::Subscription _observedJobState;
    base::DisposableCollection _subs;
};

}  // namespace game
