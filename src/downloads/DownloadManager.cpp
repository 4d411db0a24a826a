/*
 * Runs download jobs one at a time from two queues. The public functions register a job and queue
 * it; `Tick` then collects a finished worker, starts the next job and publishes the activity. The
 * state in which a worker leaves its job decides what follows: a paused job returns to its queue,
 * a failed one may run again after the cache has been repaired, and the rest are reported as
 * completed. Setting a state notifies subscribers, who may call back into the manager, so the code
 * checks the state again before it queues a job. Ended jobs stay registered for queries and
 * `Retry`.
 */
#include "downloads/DownloadManager.h"

#include <algorithm>
#include <tuple>

#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "downloads/DownloadSize.h"
#include "downloads/DownloadWorker.h"
#include "engine/assets/AssetErrors.h"
#include "engine/device/Log.h"

namespace downloads {
namespace {

using engine::DownloadClock::Now;

void LogLine(const std::string& text) { engine::Log::Information("[DownloadManager] " + text); }

// Returns a text such as "'Home' (0123…, Background)".
std::string Describe(const DownloadHandle& job) {
    const bool isForeground = job.Priority == DownloadPriority::Foreground;
    return "'" + job.Classification + "' (" + job.InstanceID + ", " +
           (isForeground ? "Foreground" : "Background") + ")";
}

std::string CountKeys(const DownloadHandle& job) {
    return " with " + std::to_string(job.Keys.size()) + " keys";
}

void CheckClassification(const std::string& classification) {
    if (!classification.empty()) return;
    throw base::ArgumentError(
        "A download job needs a classification (fixed vocabulary; it names the telemetry metric). "
        "(classification)");
}

}  // namespace

DownloadManager* DownloadManager::_current = nullptr;

// The tracer's callback holds its own reference to the status model instead of `this`. The header
// declares `_bundleStatus` before `_tracer`, so the model exists when the callback copies the
// pointer; swapping the two members would break this.
DownloadManager::DownloadManager()
    : _bundleStatus(std::make_shared<engine::BundleStatusModel>()),
      _tracer([status = _bundleStatus](const std::string& file) {
          return status->IsFileCached(file);
      }) {}

DownloadManager::~DownloadManager() {
    if (_worker) _worker->Abort();
    // Another manager may have been registered since, and must stay the current one.
    if (_current == this) _current = nullptr;
}

void DownloadManager::Tick() {
    if (_worker) {
        _worker->TickProgress(_speed);
        // A finished job is collected before the next one is chosen, so the next job can start in
        // the same tick.
        if (_worker->IsDone()) OnActiveFinished();
    }
    if (!_active) StartNextJob();
    _tracer.Tick();
    PublishActivity();
}

void DownloadManager::StartNextJob() {
    // While background work is paused this picks `_foreground` even if it is empty, and the next
    // line then returns without starting anything.
    Queue& queue = _foreground.empty() && !_backgroundPaused ? _background : _foreground;
    if (queue.empty()) return;
    _active = queue.front();
    queue.pop_front();

    _active->StartedAt = Now();
    // A wait above 0 is kept from the first start. `EnqueuedAt` isn't renewed after a pause or an
    // automatic retry, so computing the wait again would count the earlier run as waiting.
    if (_active->QueueWaitSeconds <= 0) {
        _active->QueueWaitSeconds = _active->StartedAt - _active->EnqueuedAt;
    }
    // The pause lasts from the request to pause until this restart: requested at 10 s and
    // restarted at 14 s, it adds 4 s. Zero means that no pause is open.
    if (_active->PauseStartedAt > 0) {
        _active->PausedSeconds += _active->StartedAt - _active->PauseStartedAt;
        _active->PauseStartedAt = 0;
    }
    // Samples of the previous job would distort the speed of this one.
    _speed.Reset();
    _worker = std::make_shared<DownloadWorker>(_active, _bundleStatus);
    // Nothing awaits the worker. `Tick` polls `IsDone` instead and handles the result there.
    base::FireAndForget(_worker->RunAsync());
}

void DownloadManager::OnActiveFinished() {
    // Both members are cleared before any state changes. A subscriber that calls `Cancel` from a
    // notification below then finds the job no longer active, and it is cancelled like a waiting
    // job instead of through a worker that has ended.
    const Job job = std::exchange(_active, nullptr);
    const auto worker = std::exchange(_worker, nullptr);
    switch (job->State()) {
        case DownloadState::Paused:
            // A cancel that arrived while the worker was stopping for a pause wins over the pause.
            if (worker->IsAborted()) {
                job->SetState(DownloadState::Cancelled);
                break;
            }
            ++job->PausedCount;
            job->SetState(DownloadState::Queued);
            // At the front, the job resumes before background jobs that were queued after it. The
            // queue needs no look at the priority, since `TryPreemptActiveBackground` pauses
            // background jobs only.
            if (!job->IsTerminal()) _background.push_front(job);  // a subscriber may cancel it
            return;
        case DownloadState::Failed:
            // The order of the operands matters: a storage failure uses up no retry. With a limit
            // of 1, the first failure of a key finds a count of 0 and is granted a retry; the
            // second finds 1 and, unless another key of the job has a retry left, the job fails
            // for good.
            if (job->FailureKind != "storage" &&
                _ledger.TryConsumeRetry(job->Keys, MaxDownloadRetries)) {
                // `Cancel` only aborts the worker while the job is active, so an abort has to be
                // noticed here. Otherwise the job would be queued again.
                if (worker->IsAborted()) {
                    job->SetState(DownloadState::Cancelled);
                    break;
                }
                engine::Log::Warning("[DownloadManager] Retrying '" + job->Classification + "' (" +
                                     job->InstanceID + ") after failure: " + job->FailureDetail);
                ++job->RetryCount;
                // From here until the repair ends the job is `Queued` but in neither queue.
                // `Cancel` can still end it, which `RetryAfterRepair` detects by the state.
                job->SetState(DownloadState::Queued);
                base::FireAndForget(RetryAfterRepair(job, true));
                return;
            }
            // The ledger is updated before subscribers are told, so `AnyFailed` and
            // `GetLastFailureDetail` already reflect this failure when they ask.
            _ledger.MarkFailed(job->Keys, job->FailureDetail);
            _failures.OnNext({job->Classification, job->InstanceID, job->Priority,
                              job->FailurePhase, job->FailureKind, job->FailureDetail,
                              job->FailureException});
            break;
        case DownloadState::Succeeded:
            _ledger.MarkDownloaded(job->Keys);
            break;
        default:
            break;
    }
    ReportCompleted(*job);
}

/// Deletes the job's damaged bundles and then puts the job into its queue. Intact bundles are kept:
/// the player may be using them, and mustn't have to download them again over a bad connection.
base::Task<> DownloadManager::RetryAfterRepair(Job job, bool first) {
    // The callers don't wait for this coroutine, so it keeps the manager alive itself while it is
    // suspended.
    const auto self = shared_from_this();
    co_await engine::AssetSystem::Current().RemoveDamagedBundles(job->Keys).Ended();
    if (job->State() == DownloadState::Queued) {  // it may have been cancelled meanwhile
        Queue& queue = QueueFor(job->Priority);
        queue.insert(first ? queue.begin() : queue.end(), job);
        if (!first && job->Priority == DownloadPriority::Foreground) TryPreemptActiveBackground();
    }
    // The repair may have deleted bundles, so the status is read again, even if the job was
    // cancelled in the meantime.
    co_await _bundleStatus->RefreshAsync();
}

void DownloadManager::TryPreemptActiveBackground() {
    // `_active` is set whenever `_worker` is, so checking the worker first makes the other two
    // tests valid. A terminal job has ended and just waits for `Tick` to collect it.
    if (!_worker || _active->Priority != DownloadPriority::Background || _active->IsTerminal()) {
        return;
    }
    // The limit is 102,400 bytes. A job with 900,000 of 1,000,000 bytes done has 100,000 left and
    // may finish; with 850,000 done it is paused. A remainder of 0 or less gives no such reprieve.
    const std::int64_t remaining = _active->TotalBytes - _active->DownloadedBytes;
    if (_active->State() == DownloadState::Downloading && remaining >= 1 &&
        remaining <= PreemptionFinishOutBytes) {
        LogLine("Letting background job '" + _active->Classification + "' finish out (" +
                std::to_string(remaining) + " bytes left)");
        return;
    }
    LogLine("Pausing background job '" + _active->Classification + "' (" + _active->InstanceID +
            ") for foreground work");
    _active->PauseStartedAt = Now();
    // This only asks the worker to stop. The job stays active, and the foreground job waits, until
    // a tick finds the worker done.
    _worker->AbortForPause();
}

// The last step of a job, called after its final state is set, so whoever waits for the completion
// sees that state.
void DownloadManager::ReportCompleted(DownloadHandle& job) {
    job.Complete();
    _completed.OnNext(DownloadJobStats(job));
}

// Publishes at once if the catalog state, the active job or a queue length has changed. Mere
// progress is published at most once per `ActivityProgressInterval`: with ticks 0.1 s apart, on
// every third one.
void DownloadManager::PublishActivity() {
    DownloadActivity now;
    now.Catalog = engine::AddressableManager::Instance().CatalogState();
    if (_active) {
        now.IsDownloading = true;
        now.ActiveClassification = _active->Classification;
        now.ActiveInstanceID = _active->InstanceID;
        now.ActivePriority = _active->Priority;
        now.Progress = _active->Progress();
        now.DownloadedBytes = _active->DownloadedBytes;
        now.TotalBytes = _active->TotalBytes;
        now.BytesPerSecond = _active->BytesPerSecond;
    }
    now.QueuedForeground = static_cast<std::int32_t>(_foreground.size());
    now.QueuedBackground = static_cast<std::int32_t>(_background.size());

    // The tuples hold references into both activities, so nothing is copied for the comparison.
    // Progress, bytes and speed are left out because they can change with each tick and would
    // defeat the interval.
    const auto whatCounts = [](const DownloadActivity& a) {
        return std::tie(a.Catalog, a.IsDownloading, a.ActiveInstanceID, a.QueuedForeground,
                        a.QueuedBackground);
    };
    const float time = Now();
    const bool isDue = whatCounts(now) != whatCounts(*_activity.Latest()) ||
                       (_active && time - _activityPublishedAt >= ActivityProgressInterval);
    if (!isDue) return;
    _activityPublishedAt = time;
    _activity.OnNext(std::move(now));
}

// Compares keys regardless of their order, so {a, b} finds a job for {b, a}. The priority isn't
// compared: a foreground request may get a background job, which keeps its priority. Jobs that
// wait for approval are skipped, since a caller who wants a download now would otherwise wait for
// someone's consent.
DownloadManager::Job DownloadManager::FindOpen(const std::string& classification,
                                               const Keys& keys) const {
    for (const Job& job : _jobs) {
        if (job->Classification == classification && job->Keys.size() == keys.size() &&
            !job->IsTerminal() && job->State() != DownloadState::PendingApproval &&
            std::all_of(keys.begin(), keys.end(), [&](const std::string& key) {
                return std::find(job->Keys.begin(), job->Keys.end(), key) != job->Keys.end();
            })) {
            return job;
        }
    }
    return nullptr;
}

DownloadManager::Queue& DownloadManager::QueueFor(DownloadPriority priority) {
    return priority == DownloadPriority::Foreground ? _foreground : _background;
}

// Appending keeps `_jobs` in the order of registration, on which `TryGetLatest` relies.
void DownloadManager::Register(const Job& job) {
    _jobsById[job->InstanceID] = job;
    _jobs.push_back(job);
}

// A new request gets its full retry allowance, even if an earlier job used up the retries of the
// same keys. The job is in its queue before the active one is asked to make way.
void DownloadManager::Enqueue(const Job& job) {
    job->EnqueuedAt = Now();
    _ledger.BeginFreshAttempt(job->Keys);
    QueueFor(job->Priority).push_back(job);
    if (job->Priority == DownloadPriority::Foreground) TryPreemptActiveBackground();
}

DownloadManager::Handle DownloadManager::Download(const std::string& classification,
                                                  DownloadPriority priority, const Keys& keys) {
    CheckClassification(classification);
    if (Job open = FindOpen(classification, keys)) return open;
    const auto job =
        std::make_shared<DownloadHandle>(classification, priority, keys, DownloadState::Queued);
    Register(job);
    LogLine("Queued " + Describe(*job) + CountKeys(*job));
    Enqueue(job);
    return job;
}

DownloadManager::Handle DownloadManager::DownloadBundle(const std::string& internalId,
                                                        DownloadPriority priority) {
    const auto bundle = _bundleStatus->TryGetLocation(internalId);
    if (bundle) return DownloadBundles({internalId}, {bundle}, priority);
    engine::Log::Warning("[DownloadManager] DownloadBundle: no scanned bundle for '" + internalId +
                         "'");
    return nullptr;
}

// The bundle IDs serve as the job's keys. A group of one bundle therefore leads to the same open
// job as `DownloadBundle` with that bundle's ID.
DownloadManager::Handle DownloadManager::DownloadBundleGroup(const std::string& groupKey,
                                                             DownloadPriority priority) {
    Keys ids;
    std::vector<engine::LocationPtr> bundles;
    for (const auto& entry : _bundleStatus->Bundles()) {
        if (entry.GroupKey != groupKey) continue;
        ids.push_back(entry.InternalId);
        bundles.push_back(entry.Location);
    }
    if (!bundles.empty()) return DownloadBundles(ids, std::move(bundles), priority);
    engine::Log::Warning("[DownloadManager] DownloadBundleGroup: no scanned bundles for group '" +
                         groupKey + "'");
    return nullptr;
}

DownloadManager::Handle DownloadManager::DownloadBundles(const Keys& internalIds,
                                                         std::vector<engine::LocationPtr> bundles,
                                                         DownloadPriority priority) {
    if (Job open = FindOpen(BundleClassification, internalIds)) return open;
    const auto job = std::make_shared<DownloadHandle>(BundleClassification, priority, internalIds,
                                                      DownloadState::Queued);
    job->ExplicitBundles = std::move(bundles);
    Register(job);
    LogLine("Queued " + Describe(*job) + CountKeys(*job));
    Enqueue(job);
    return job;
}

// The parameters are taken by value because the coroutine can outlive the caller's arguments while
// it is suspended.
base::Task<DownloadManager::Handle> DownloadManager::PrepareDownload(std::string classification,
                                                                     DownloadPriority priority,
                                                                     Keys keys) {
    const auto self = shared_from_this();
    CheckClassification(classification);
    if (Job open = FindOpen(classification, keys)) co_return open;
    const auto job = std::make_shared<DownloadHandle>(classification, priority, std::move(keys),
                                                      DownloadState::PendingApproval);
    // Registered before the first wait, so the job can already be found and cancelled during it.
    // That is why the state is checked right afterwards.
    Register(job);
    co_await engine::AddressableManager::Instance().EnsureInitializationStarted();
    if (job->IsTerminal()) co_return job;
    try {
        job->ExplicitBundles = engine::BundleSweep::CollectBundlesFrom(
            engine::AssetSystem::Current().Locate(job->Keys));
    } catch (const engine::InvalidKeyException& error) {
        // The details are filled in before the state changes, so a subscriber to `Failed` can read
        // them.
        job->FailurePhase = "resolve";
        job->FailureKind = "unknown";
        job->FailureException = std::current_exception();
        job->FailureDetail = std::string("resolve failure while preparing: ") + error.what();
        engine::Log::Error("[DownloadManager] Prepare '" + job->Classification + "' (" +
                           job->InstanceID + ") " + job->FailureDetail);
        job->SetState(DownloadState::Failed);
        ReportCompleted(*job);
        co_return job;
    }
    // Counts only what isn't cached yet, so the size is 0 if all bundles are there.
    job->TotalBytes = engine::BundleSweep::RemainingBytes(*job->ExplicitBundles);
    job->BundleCount = static_cast<std::int32_t>(job->ExplicitBundles->size());
    LogLine("Prepared " + Describe(*job) + ": " + std::to_string(job->BundleCount) + " bundles, " +
            DownloadSize::Format(job->TotalBytes, 1) + " uncached — awaiting approval");
    co_return job;
}

bool DownloadManager::StartPrepared(const Handle& handle) {
    // A null handle or one of an unknown job ends up as `end()`, and the state is read only after
    // that has been ruled out.
    const auto found = handle ? _jobsById.find(handle->InstanceID) : _jobsById.end();
    if (found == _jobsById.end() || handle->State() != DownloadState::PendingApproval) return false;
    const Job& job = found->second;
    job->SetState(DownloadState::Queued);
    LogLine("Approved " + Describe(*job) + CountKeys(*job) + ", " +
            DownloadSize::Format(job->TotalBytes, 1));
    // A subscriber may have cancelled the job on hearing `Queued`. It was waiting for approval all
    // the same, so the result stays true.
    if (!job->IsTerminal()) Enqueue(job);
    return true;
}

DownloadManager::Handle DownloadManager::Retry(const std::string& instanceId) {
    const auto found = _jobsById.find(instanceId);
    if (found == _jobsById.end() || found->second->State() != DownloadState::Failed) return nullptr;
    // The reference stays valid when the new job is registered, because inserting into a
    // `std::map` moves no entries and the old job isn't removed.
    const DownloadHandle& failed = *found->second;
    if (Job open = FindOpen(failed.Classification, failed.Keys)) return open;
    const auto job = std::make_shared<DownloadHandle>(failed.Classification, failed.Priority,
                                                      failed.Keys, DownloadState::Queued);
    job->ExplicitBundles = failed.ExplicitBundles;
    // These two steps of `Enqueue` are done here because the job bypasses it: `RetryAfterRepair`
    // puts the job at the end of its queue once the cache is repaired.
    job->EnqueuedAt = Now();
    _ledger.BeginFreshAttempt(job->Keys);
    Register(job);
    LogLine("Retrying failed job '" + failed.Classification + "' (" + instanceId +
            ") as new job (" + job->InstanceID + ")");
    base::FireAndForget(RetryAfterRepair(job, false));
    return job;
}

// An active job is only aborted here; `OnActiveFinished` sets its final state and reports it in a
// later tick. Any other unfinished job is ended and reported at once.
void DownloadManager::Cancel(const std::string& instanceId) {
    const auto found = _jobsById.find(instanceId);
    if (found == _jobsById.end()) return;
    const Job job = found->second;
    if (job == _active) return _worker->Abort();  // also if it has just failed and would be retried
    if (job->IsTerminal()) return;
    // Neither queue holds a job that waits for approval or for a cache repair. Its state alone
    // then keeps it from running, as `StartPrepared` and `RetryAfterRepair` both check it.
    std::erase(_foreground, job);
    std::erase(_background, job);
    job->SetState(DownloadState::Cancelled);
    ReportCompleted(*job);
}

void DownloadManager::PauseBackground() {
    // The flag keeps `StartNextJob` from taking the interrupted job straight back from the front
    // of the queue.
    _backgroundPaused = true;
    TryPreemptActiveBackground();
}

DownloadManager::Handle DownloadManager::TryGetJob(const std::string& instanceId) const {
    const auto found = _jobsById.find(instanceId);
    return found == _jobsById.end() ? nullptr : found->second;
}

DownloadManager::Handle DownloadManager::TryGetLatest(const std::string& classification) const {
    const auto jobs = GetJobs(classification);
    return jobs.empty() ? nullptr : jobs.back();
}

std::vector<DownloadManager::Handle> DownloadManager::GetJobs(
    const std::string& classification) const {
    std::vector<Handle> jobs;
    for (const Job& job : _jobs) {
        if (job->Classification == classification) jobs.push_back(job);
    }
    return jobs;
}

base::Task<std::int64_t> DownloadManager::EstimateDownloadSizeAsync(Keys keys) {
    co_await base::SwitchToMainThread();
    co_await engine::AddressableManager::Instance().EnsureInitializationStarted();
    try {
        co_return engine::BundleSweep::RemainingBytes(
            engine::BundleSweep::CollectBundlesFrom(engine::AssetSystem::Current().Locate(keys)));
    } catch (const engine::InvalidKeyException&) {
        // The value −1 keeps unknown keys apart from 0, which means that everything is cached.
        co_return -1;
    }
}

base::Task<engine::BundleSweepStats> DownloadManager::RunStatusSweep() {
    co_await engine::AddressableManager::Instance().EnsureInitializationStarted();
    co_return engine::BundleSweep::Run();
}

}  // namespace downloads
