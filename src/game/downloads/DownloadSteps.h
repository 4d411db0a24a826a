#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Stopwatch.h"
#include "downloads/DownloadManager.h"
#include "engine/assets/BundleSweep.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

namespace DownloadRetries {

/// The job that takes the place of one that has ended without success: what the player has started
/// after a failure in the foreground. Of a failure in the background nobody is told, so its content
/// comes in the foreground then. The job itself while there is no other.
downloads::DownloadManager::Handle Next(downloads::DownloadManager& manager,
                                        const downloads::DownloadManager::Handle& job);

/// Ends once the job has succeeded. After a failure it waits for the `Next` one and adds that
/// time to `waitingForRetry`. Fails when the job is cancelled.
base::Task<> AwaitSucceeded(std::shared_ptr<downloads::DownloadManager> manager,
                            downloads::DownloadManager::Handle job,
                            std::shared_ptr<base::Stopwatch> waitingForRetry);

}  // namespace DownloadRetries

/// Starts to get the catalog and doesn't wait for it.
class Behaviour_InitializeDownloads : public TrovBehaviour {
public:
    Behaviour_InitializeDownloads() : TrovBehaviour("Behaviour_InitializeDownloads") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Asks for content and doesn't wait for it.
class Behaviour_StartDownload : public TrovTimedBehaviour {
public:
    Behaviour_StartDownload(std::string classification, downloads::DownloadPriority priority,
                            std::vector<std::string> keysAndLabels);

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const std::string _classification;
    const downloads::DownloadPriority _priority;
    const std::vector<std::string> _keysAndLabels;
};

/// Waits until the content is there.
class Behaviour_EnsureDownload : public TrovAsyncBehaviour {
public:
    Behaviour_EnsureDownload(std::string classification, std::vector<std::string> keysAndLabels);

    base::Ticks InteractiveTime() const override { return _waitingForRetry->Elapsed(); }

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    const std::string _classification;
    const std::vector<std::string> _keysAndLabels;
    const std::shared_ptr<base::Stopwatch> _waitingForRetry = std::make_shared<base::Stopwatch>();
};

/// Looks at what is on the device, and waits for the server's sets of content.
class Behaviour_RunStatusSweep : public TrovAsyncBehaviour {
public:
    using SweepStats = std::optional<engine::BundleSweepStats>;

    Behaviour_RunStatusSweep() : TrovAsyncBehaviour("Behaviour_RunStatusSweep") {}

    /// None before the step has ended once.
    const SweepStats& Stats() const { return *_stats; }

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Run(std::shared_ptr<SweepStats> stats);

    const std::shared_ptr<SweepStats> _stats = std::make_shared<SweepStats>();
};

/// Asks for what a new player's first fight needs, and doesn't wait for it.
class Behaviour_PreDownloadFTE : public TrovAsyncBehaviour {
public:
    Behaviour_PreDownloadFTE() : TrovAsyncBehaviour("Behaviour_PreDownloadFTE") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

}  // namespace game
