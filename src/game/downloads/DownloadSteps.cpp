/*
 * Implements the game flow's download steps on top of the download manager held by the
 * DownloadGameService. Some steps start work and succeed at once, while others return a coroutine
 * that the flow waits for. Those coroutines share ownership of what they use instead of relying on
 * the step object. AwaitSucceeded carries the retry logic: it follows a job through its
 * replacements until one succeeds or is cancelled.
 */
#include "game/downloads/DownloadSteps.h"

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadGameService.h"
#include "game/downloads/FightDownloads.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"

namespace game {

using downloads::DownloadManager;
using downloads::DownloadPriority;
using downloads::DownloadState;

namespace {

DownloadGameService& Service() { return *engine::ServiceLocator::Resolve<DownloadGameService>(); }

}  // namespace

DownloadManager::Handle DownloadRetries::Next(DownloadManager& manager,
                                              const DownloadManager::Handle& job) {
    // Looking for a newer job first prevents a second download when something else has already
    // replaced the failed one. A failed foreground job with no successor is returned unchanged,
    // which tells the caller to keep waiting.
    const auto latest = manager.TryGetLatest(job->Classification);
    if (latest && latest != job) return latest;
    return job->Priority == DownloadPriority::Background
               ? manager.Download(job->Classification, DownloadPriority::Foreground, job->Keys)
               : job;
}

base::Task<> DownloadRetries::AwaitSucceeded(std::shared_ptr<DownloadManager> manager,
                                             DownloadManager::Handle job,
                                             std::shared_ptr<base::Stopwatch> waitingForRetry) {
    while (true) {
        // Poll instead of awaiting the task. Otherwise the job and this coroutine would keep each
        // other alive if the game ends first.
        co_await base::WaitUntil([&] { return job->Completion().IsDone(); });
        if (job->State() == DownloadState::Succeeded) co_return;
        if (job->State() == DownloadState::Cancelled) {
            throw base::Exception(base::CompositeFormat("Download '{0}' ({1}) was cancelled",
                                                        job->Classification, job->InstanceID));
        }
        waitingForRetry->Start();
        // `failed` stays fixed while `job` takes each result of Next. The first check comes before
        // any frame passes, so a failed background job is replaced immediately; a foreground job
        // is checked again every frame. The outer loop then waits for the replacement, with the
        // stopwatch stopped so that download time isn't counted.
        for (const auto failed = job; (job = Next(*manager, failed)) == failed;) {
            co_await base::NextFrame();
        }
        waitingForRetry->Stop();
    }
}

BehaviourStatus Behaviour_InitializeDownloads::OnUpdate(GameStateContext&) {
    Service().StartInitialization();
    return BehaviourStatus::Succeeded;
}

Behaviour_StartDownload::Behaviour_StartDownload(std::string classification,
                                                 DownloadPriority priority,
                                                 std::vector<std::string> keysAndLabels)
    : TrovTimedBehaviour("Behaviour_StartDownload"),
      _classification(std::move(classification)),
      _priority(priority),
      _keysAndLabels(std::move(keysAndLabels)) {}

BehaviourStatus Behaviour_StartDownload::OnUpdate(GameStateContext&) {
    // The handle is dropped, so a later failure of the download doesn't affect this step.
    Service().Manager().Download(_classification, _priority, _keysAndLabels);
    return BehaviourStatus::Succeeded;
}

Behaviour_EnsureDownload::Behaviour_EnsureDownload(std::string classification,
                                                   std::vector<std::string> keysAndLabels)
    : TrovAsyncBehaviour("Behaviour_EnsureDownload"),
      _classification(std::move(classification)),
      _keysAndLabels(std::move(keysAndLabels)) {}

base::AnyTask Behaviour_EnsureDownload::DoTask(GameStateContext&) {
    // The stopwatch belongs to the step and accumulates over retries, so a second run would
    // otherwise include the waiting time of the first.
    _waitingForRetry->Reset();
    DownloadManager& manager = Service().Manager();
    return DownloadRetries::AwaitSucceeded(
        manager.shared_from_this(),
        manager.Download(_classification, DownloadPriority::Foreground, _keysAndLabels),
        _waitingForRetry);
}

base::AnyTask Behaviour_RunStatusSweep::DoTask(GameStateContext&) { return Run(_stats); }

base::Task<> Behaviour_RunStatusSweep::Run(std::shared_ptr<SweepStats> stats) {
    const auto manager = Service().Manager().shared_from_this();
    *stats = co_await manager->RunStatusSweep();
    // Don't keep the platform's root alive during the wait: its destruction cancels the wait.
    const auto ready =
        ZEK::Instance().Root()->MustGetManagerOfType<DownloadInfoManager>().WaitUntilReady();
    // Temporaries in a co_await expression live until it resumes. Getting the task in a statement
    // of its own releases the pointer from Root() before the wait begins.
    co_await ready;
}

base::AnyTask Behaviour_PreDownloadFTE::DoTask(GameStateContext&) {
    // The root is a parameter, not a capture: the lambda object is destroyed when DoTask returns,
    // while parameters are kept in the coroutine's frame.
    return [](std::shared_ptr<platform::Root> root) -> base::Task<> {
        const auto setup =
            co_await root->MustGetManagerOfType<modes::FightingManager>().PreviewStandaloneFight(
                "standalonefight/fte");
        FightDownloads::DownloadFight(*setup);
    }(ZEK::Instance().Root());
}

}  // namespace game
