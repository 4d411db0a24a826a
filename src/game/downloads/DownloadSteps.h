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

/// Returns the job that replaces one that ended without success, or `job` itself while there is
/// none. A failed foreground job is replaced when the player retries it. Background failures aren't
/// shown to the player, so their content is downloaded again in the foreground.
downloads::DownloadManager::Handle Next(downloads::DownloadManager& manager,
                                        const downloads::DownloadManager::Handle& job);

/// Completes when the job or one of its replacements has succeeded; see `Next`. The time spent
/// waiting for replacements is added to `waitingForRetry`. Fails if the job is canceled.
base::Task<> AwaitSucceeded(std::shared_ptr<downloads::DownloadManager> manager,
                            downloads::DownloadManager::Handle job,
                            std::shared_ptr<base::Stopwatch> waitingForRetry);

}  // namespace DownloadRetries

/// Starts to load the catalog and doesn't wait for it.
class Behaviour_InitializeDownloads : public TrovBehaviour {
public:
    Behaviour_InitializeDownloads() : TrovBehaviour("Behaviour_InitializeDownloads") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Starts a download and doesn't wait for it.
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

/// Downloads content and waits until it is available.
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

/// Determines which content is on the device, and waits for the server's download sets.
class Behaviour_RunStatusSweep : public TrovAsyncBehaviour {
public:
    using SweepStats = std::optional<engine::BundleSweepStats>;

    Behaviour_RunStatusSweep() : TrovAsyncBehaviour("Behaviour_RunStatusSweep") {}

    /// Returns nothing until the step has ended for the first time.
    const SweepStats& Stats() const { return *_stats; }

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Run(std::shared_ptr<SweepStats> stats);

    const std::shared_ptr<SweepStats> _stats = std::make_shared<SweepStats>();
};

/// Starts to download the content of a new player's first fight and doesn't wait for it.
class Behaviour_PreDownloadFTE : public TrovAsyncBehaviour {
public:
    Behaviour_PreDownloadFTE() : TrovAsyncBehaviour("Behaviour_PreDownloadFTE") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

}  // namespace game
