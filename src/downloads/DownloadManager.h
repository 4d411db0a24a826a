#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "downloads/DownloadHandle.h"
#include "downloads/DownloadLedger.h"
#include "downloads/DownloadRequestTracer.h"
#include "downloads/DownloadSpeedTracker.h"
#include "engine/assets/BundleStatusModel.h"
#include "engine/assets/BundleSweep.h"

namespace downloads {

class DownloadWorker;

/// Downloads content, one job at a time. Foreground jobs run first, and interrupt background jobs.
/// A failed job is retried once, unless the device lacks the space for it. Create the manager with
/// `make_shared` and call `Tick` once a frame. Main thread only.
class DownloadManager : public std::enable_shared_from_this<DownloadManager> {
public:
    static constexpr const char* BundleClassification = "Bundle";
    static constexpr int MaxDownloadRetries = 1;
    static constexpr float ActivityProgressInterval = 0.25f;  ///< seconds
    /// A background job with no more than this left to download isn't interrupted.
    static constexpr std::int64_t PreemptionFinishOutBytes = 100 << 10;

    using Handle = std::shared_ptr<IDownloadHandle>;
    using Keys = std::vector<std::string>;  ///< addresses, GUIDs and labels

    DownloadManager();
    ~DownloadManager();
    DownloadManager(const DownloadManager&) = delete;

    void RegisterAsCurrent() { _current = this; }
    /// Returns null if none is registered.
    static DownloadManager* Current() { return _current; }

    void Tick();

    // Jobs. If an unfinished job already downloads the same keys, these functions return that job.
    /// Throws `ArgumentError` if `classification` is empty.
    Handle Download(const std::string& classification, DownloadPriority priority, const Keys& keys);
    /// These two return null if the bundle status model doesn't know the bundle or group.
    Handle DownloadBundle(const std::string& internalId, DownloadPriority priority);
    Handle DownloadBundleGroup(const std::string& groupKey, DownloadPriority priority);

    /// Returns a job whose size is known and that waits for `StartPrepared`.
    base::Task<Handle> PrepareDownload(std::string classification, DownloadPriority priority,
                                       Keys keys);
    /// Returns false if the job isn't waiting for approval.
    bool StartPrepared(const Handle& handle);

    /// Runs a failed job again, as a new job. Returns null for any other job.
    Handle Retry(const std::string& instanceId);
    void Cancel(const std::string& instanceId);

    /// Interrupts the active background job and doesn't start others until `ResumeBackground`.
    void PauseBackground();
    void ResumeBackground() { _backgroundPaused = false; }

    // Queries. `TryGetJob` and `TryGetLatest` return null if there is no such job.
    Handle TryGetJob(const std::string& instanceId) const;
    Handle TryGetLatest(const std::string& classification) const;
    std::vector<Handle> GetJobs(const std::string& classification) const;
    bool AreDownloaded(const Keys& keys) const { return _ledger.AreDownloaded(keys); }
    bool AnyFailed(const Keys& keys) const { return _ledger.AnyFailed(keys); }
    const std::string& GetLastFailureDetail() const { return _ledger.LastFailureDetail(); }

    /// Returns −1 if none of the keys is known.
    base::Task<std::int64_t> EstimateDownloadSizeAsync(Keys keys);
    base::Task<engine::BundleSweepStats> RunStatusSweep();

    const base::BehaviorSubject<DownloadActivity>& Activity() const { return _activity; }
    const base::Observable<DownloadJobFailure>& JobFailures() const { return _failures; }
    const base::Observable<DownloadJobStats>& JobCompleted() const { return _completed; }
    engine::BundleStatusModel& BundleStatus() { return *_bundleStatus; }

    void EnableRequestLogging() { _tracer.Install(); }
    void DisableRequestLogging() { _tracer.Uninstall(); }

private:
    using Job = std::shared_ptr<DownloadHandle>;
    using Queue = std::deque<Job>;

    Job FindOpen(const std::string& classification, const Keys& keys) const;
    Handle DownloadBundles(const Keys& internalIds, std::vector<engine::LocationPtr> bundles,
                           DownloadPriority priority);
    Queue& QueueFor(DownloadPriority priority);
    void Register(const Job& job);
    void Enqueue(const Job& job);
    void StartNextJob();
    void OnActiveFinished();
    base::Task<> RetryAfterRepair(Job job, bool first);
    void TryPreemptActiveBackground();
    void ReportCompleted(DownloadHandle& job);
    void PublishActivity();

    static DownloadManager* _current;

    Queue _foreground, _background;
    std::vector<Job> _jobs;
    std::map<std::string, Job> _jobsById;
    DownloadLedger _ledger;
    DownloadSpeedTracker _speed;
    const std::shared_ptr<engine::BundleStatusModel> _bundleStatus;
    DownloadRequestTracer _tracer;

    Job _active;
    std::shared_ptr<DownloadWorker> _worker;
    bool _backgroundPaused = false;

    base::BehaviorSubject<DownloadActivity> _activity;
    float _activityPublishedAt = 0;
    base::Subject<DownloadJobFailure> _failures;
    base::Subject<DownloadJobStats> _completed;
};

}  // namespace downloads
