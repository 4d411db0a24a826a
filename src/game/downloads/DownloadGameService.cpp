/*
 * Runs the download manager for the game and reports what it does. `Initialize` subscribes to the
 * manager's events, `Update` drives it once a frame, and `StartInitialization` prepares the
 * content in the background. A job is timed from its first download state in `OnActivity` to its
 * end in `OnJobCompleted`, with its instance ID as the key in the shared maps. Load times wait in
 * a queue until the platform is connected, and failures go to `AssetDownloadTelemetry`, which has
 * its own queue.
 */
#include "game/downloads/DownloadGameService.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/diagnostics/LoadTimeTelemetry.h"
#include "game/downloads/AssetDownloadTelemetry.h"
#include "game/operators/ErrorOperator.h"
#include "platform/core/Root.h"

namespace game {

using base::CompositeFormat;
using downloads::DownloadPriority;
using downloads::DownloadState;
using engine::Log::Information;
using enum AssetDownloadTelemetry::AssetDownloadFailureSource;

namespace {

// Equals 1,048,576, so the "MB" in the log are binary units. The telemetry sends plain bytes
// instead.
constexpr double Megabyte = 1 << 20;

// Three decimals give a resolution of a millisecond: 1.5 becomes "1.500".
std::string Seconds(double seconds) { return CompositeFormat("{0:F3}", seconds); }
std::string YesNo(bool value) { return value ? "true" : "false"; }
const char* NameOf(DownloadPriority priority) {
    return priority == DownloadPriority::Foreground ? "foreground" : "background";
}

/// Returns the details of a job's end that all reports share.
DownloadMetadata DescribeEnd(const downloads::DownloadJobStats& stats) {
    DownloadMetadata metadata;
    // A job that was never paused gets no pause entries, instead of entries with zeros.
    if (stats.PausedCount > 0) {
        metadata.emplace_back("paused_count", std::to_string(stats.PausedCount));
        metadata.emplace_back("paused_s", Seconds(stats.PausedSeconds));
    }
    // A cancelled job is not a failed one, so it gets no failure details. A successful job adds
    // neither.
    if (stats.Cancelled) {
        metadata.emplace_back("cancelled", "true");
    } else if (!stats.Success) {
        metadata.emplace_back("failure_phase", stats.FailurePhase);
        metadata.emplace_back("failure_kind", stats.FailureKind);
    }
    return metadata;
}

void OnLoadAttemptFailed(const engine::AddressableManager::LoadFailure& failure) {
    // Attempts are counted from 1, so with a limit of 3 the fourth and later ones of the same load
    // are left out. This keeps one broken asset from using up the session's events.
    if (failure.Attempt > AssetDownloadTelemetry::MaxReportedAttempts) return;
    AssetDownloadTelemetry::SendLoadFailed(
        {.Source = LoadAsset, .AssetKey = failure.Address, .Attempt = failure.Attempt},
        failure.Error);
}

}  // namespace

// Passes the original error on as the inner one, so a chain of errors can still be followed from
// here. The copy in `Failure` gives handlers the details without parsing the text.
DownloadFailedException::DownloadFailedException(const downloads::DownloadJobFailure& failure)
    : Exception(CompositeFormat("Download '{0}' failed ({1}/{2}): {3}", failure.Classification,
                                failure.FailurePhase, failure.FailureKind, failure.Detail),
                failure.Exception),
      Failure(failure) {}

DownloadGameService& DownloadGameService::Create() {
    return engine::CreateKept<DownloadGameService>("DownloadGameService");
}

void DownloadGameService::Initialize(engine::IGameServiceProvider&) {
    // Comes before the subscriptions, so the manager is registered by the time the first event
    // arrives.
    _manager->RegisterAsCurrent();
    _manager->EnableRequestLogging();
    RequestRedirect.Install();
    _subs.Add(_manager->Activity().Subscribe(
        [this](const downloads::DownloadActivity& activity) { OnActivity(activity); }));
    _subs.Add(_manager->JobCompleted().Subscribe([this](const Stats& s) { OnJobCompleted(s); }));
    _subs.Add(_manager->JobFailures().Subscribe([](const downloads::DownloadJobFailure& failure) {
        // Wraps the failure in an exception because the operator takes one. The processing runs on
        // its own, so the manager's event doesn't wait for it.
        base::FireAndForget(ErrorOperator::Instance().Process(
            std::make_exception_ptr(DownloadFailedException(failure))));
    }));
}

// Undoes `Initialize`. `_observedJobState` is kept outside `_subs` and must be ended separately,
// since its handler uses this object.
void DownloadGameService::Shutdown() {
    RequestRedirect.Uninstall();
    _manager->DisableRequestLogging();
    _subs.Clear();
    _observedJobState.End();
    // Destroys the node that this component belongs to, so it must stay the last statement.
    engine::DestroyNow(SceneNode());
}

void DownloadGameService::Update() {
    // Runs first, so that reports caused by this tick can go out in the same frame.
    _manager->Tick();
    FlushPendingTelemetry();
    AssetDownloadTelemetry::FlushPending();
}

void DownloadGameService::StartInitialization() {
    // `exchange` returns the old value, so only the first call gets past this line. A second one
    // would subscribe twice and report each failed attempt double.
    if (std::exchange(_isInitializationStarted, true)) return;
    // Subscribes before the initialization starts, so that failures during it are reported too.
    _subs.Add(engine::AddressableManager::Instance().AssetLoadAttemptFailed().Subscribe(
        OnLoadAttemptFailed));
    base::FireAndForget(InitializeContent(this));
}

// Takes a reference that can be tested instead of using `this`, because the service may be
// destroyed during a wait. It's tested again after each one.
base::Task<> DownloadGameService::InitializeContent(engine::Ref<DownloadGameService> self) {
    // This copy keeps the manager alive on its own. `status` below refers to a part of it and
    // stays valid even if the service is gone.
    const auto manager = self->_manager;
    engine::AddressableManager& assets = engine::AddressableManager::Instance();
    co_await assets.EnsureInitializationStarted();
    // The statistics can be missing, and then only this report is left out. The status sweep runs
    // in either case.
    if (self && assets.InitStats()) self->OnInitialized(*assets.InitStats());

    // Started after the initialization, so the reported time covers only the sweep. A sweep of
    // 0.25 seconds is logged as 250 ms.
    base::Stopwatch stopwatch;
    stopwatch.Start();
    engine::BundleStatusModel& status = manager->BundleStatus();
    co_await status.RefreshAsync();
    if (!self) co_return;
    const double seconds = std::chrono::duration<double>(stopwatch.Elapsed()).count();
    Information(
        CompositeFormat("[DownloadGameService] Status sweep: {0}/{1} bundles cached, "
                        "{2:F1} MB remaining ({3:F0} ms)",
                        status.BundlesCached(), status.BundlesTotal(),
                        static_cast<double>(status.RemainingBytes()) / Megabyte, seconds * 1000));
    self->QueueTelemetry(
        "bundle_status_sweep", seconds,
        {{"bundles_total", std::to_string(status.BundlesTotal())},
         {"bundles_cached", std::to_string(status.BundlesCached())},
         {"bundles_remaining", std::to_string(status.BundlesTotal() - status.BundlesCached())},
         {"remaining_bytes", std::to_string(status.RemainingBytes())}});
}

void DownloadGameService::OnInitialized(const engine::CorvaneInitStats& stats) {
    QueueTelemetry("corvane_init", stats.TotalSeconds,
                   {{"catalog_check_s", Seconds(stats.CatalogCheckSeconds)},
                    {"catalog_updated", YesNo(stats.CatalogUpdated)},
                    {"catalog_download_s", Seconds(stats.CatalogDownloadSeconds)},
                    {"offline_fallback", YesNo(stats.OfflineFallback)}});
    // Falling back to the cached catalog is reported as a failure as well, in addition to the load
    // time. It isn't marked as fatal, because the game goes on with the older catalog.
    if (!stats.OfflineFallback) return;
    AssetDownloadTelemetry::SendFailed(
        {.Source = CatalogUpdate,
         .AssetKey = "catalog",
         .ElapsedMilliseconds = static_cast<int64_t>(stats.CatalogCheckSeconds * 1000),
         .Metadata = {{"catalog_updated", YesNo(stats.CatalogUpdated)},
                      {"catalog_download_s", Seconds(stats.CatalogDownloadSeconds)}}},
        "Network", "catalog check failed or timed out; running on cached catalog");
}

// Only stores the entry, so it can be called before the platform is connected. The cast to ticks
// cuts off what is finer than one tick.
void DownloadGameService::QueueTelemetry(std::string name, double seconds,
                                         std::map<std::string, std::string> metadata) {
    _pendingTelemetry.push_back(
        {std::move(name),
         std::chrono::duration_cast<base::Ticks>(std::chrono::duration<double>(seconds)),
         std::move(metadata)});
}

void DownloadGameService::FlushPendingTelemetry() {
    if (_pendingTelemetry.empty() || !ZEK::CurrentRoot()) return;
    // Swaps in an empty queue before sending, so an entry that is added meanwhile waits for the
    // next frame and doesn't invalidate the loop.
    for (const LoadTime& entry : std::exchange(_pendingTelemetry, {})) {
        LoadTimeTelemetry::SendLoadTimeTelemetry(entry.Name, entry.Duration, {}, entry.Metadata);
    }
}

/// Starts to measure a job when its download begins, so that the time in the queue doesn't count.
void DownloadGameService::OnActivity(const downloads::DownloadActivity& activity) {
    // Activity is reported repeatedly for the same job, and without this check each report would
    // replace the subscription.
    if (activity.ActiveInstanceID == _observedJob) return;
    _observedJob = activity.ActiveInstanceID;
    // Ends the watch on the previous job. If that job hadn't begun to download, it's watched again
    // when it becomes the active one.
    _observedJobState.End();
    const auto job = _manager->TryGetJob(_observedJob);
    // There may be no active job, or the job was timed earlier and is active again. A second
    // timing would replace the one that is running.
    if (!job || _downloadTimings.contains(_observedJob)) return;
    // `First` ends the subscription after one match, so a job that pauses and resumes isn't timed
    // anew. The handler holds the job, which therefore exists when it's used.
    _observedJobState =
        job->StateChanged()
            .Where([](DownloadState state) { return state == DownloadState::Downloading; })
            .First()
            .Subscribe([this, job] { StartDownloadTiming(*job); });
}

void DownloadGameService::StartDownloadTiming(const downloads::IDownloadHandle& job) {
    // Takes the entry out of the map, since it's needed only once. Jobs without an entry get
    // `nullopt`.
    const auto entry = _downloadEntries.extract(job.InstanceID);
    auto* const info = FindManager<DownloadInfoManager>();
    // Without the info manager the job isn't timed, and `OnJobCompleted` then finds nothing to
    // complete.
    if (!info) return;
    _downloadTimings[job.InstanceID] = info->StartAssetDownload(
        "DownloadDependencies", entry ? std::optional(entry.mapped()) : std::nullopt, job.Keys,
        job.TotalBytes,
        {{"classification", job.Classification},
         {"priority", NameOf(job.Priority)},
         {"instance_id", job.InstanceID}});
}

void DownloadGameService::OnJobCompleted(const Stats& stats) {
    // Success is looked at first, so "Cancelled" and "Failed" apply only to jobs that didn't
    // succeed.
    const std::string outcome =
        stats.Success ? "Succeeded" : (stats.Cancelled ? "Cancelled" : "Failed");
    Information(
        CompositeFormat("[DownloadGameService] Job '{0}' ({1}) {2} — {3} bundles, {4:F1} "
                        "MB in {5:F1}s (cacheHit={6})",
                        stats.Classification, stats.InstanceID, outcome, stats.BundleCount,
                        static_cast<double>(stats.DownloadedBytes) / Megabyte, stats.ElapsedSeconds,
                        stats.CacheHit));
    // A cancellation is intended and not reported as a failure.
    if (!stats.Success && !stats.Cancelled) SendDownloadFailed(stats);

    const DownloadMetadata end = DescribeEnd(stats);
    // Very short network times give 0 instead of a division by zero or an absurd speed, for
    // example when everything came from the cache. Otherwise 10,485,760 bytes in 2 seconds give
    // 5,242,880 bytes per second.
    const double speed = stats.NetworkSeconds > 0.001
                             ? static_cast<double>(stats.DownloadedBytes) / stats.NetworkSeconds
                             : 0;
    std::map<std::string, std::string> metadata = {
        {"success", YesNo(stats.Success)},
        {"cache_hit", YesNo(stats.CacheHit)},
        {"key_count", std::to_string(stats.KeyCount)},
        {"total_bytes", std::to_string(stats.TotalBytes)},
        {"downloaded_bytes", std::to_string(stats.DownloadedBytes)},
        {"network_s", Seconds(stats.NetworkSeconds)},
        {"decompress_s", Seconds(stats.DecompressSeconds)},
        {"priority", NameOf(stats.Priority)},
        {"queue_wait_s", Seconds(stats.QueueWaitSeconds)},
        {"resolve_s", Seconds(stats.ResolveSeconds)},
        {"bundle_count", std::to_string(stats.BundleCount)},
        {"bytes_per_sec_avg", std::to_string(static_cast<int64_t>(speed))},
        {"retry_count", std::to_string(stats.RetryCount)},
        {"instance_id", stats.InstanceID}};
    // `insert` doesn't overwrite keys that exist already, so a new key in `DescribeEnd` must
    // differ from those above.
    metadata.insert(end.begin(), end.end());
    const bool isForeground = stats.Priority == DownloadPriority::Foreground;
    // The priority chooses the prefix and the classification the rest: a foreground job "Boot" is
    // sent as "bundle_download_boot", a background one as "bundle_predownload_boot".
    QueueTelemetry((isForeground ? "bundle_download_" : "bundle_predownload_") +
                       base::ToLowerAscii(stats.Classification),
                   stats.ElapsedSeconds, std::move(metadata));

    // Removes the entry of a job that ended without downloading, such as one cancelled in the
    // queue. For the others `StartDownloadTiming` has already taken it.
    _downloadEntries.erase(stats.InstanceID);
    // Taking the timing out of the map ensures that it's completed only once. Jobs that never
    // began to download have none.
    if (const auto timing = _downloadTimings.extract(stats.InstanceID)) {
        DownloadMetadata all = {{"classification", stats.Classification},
                                {"instance_id", stats.InstanceID}};
        all.insert(all.end(), end.begin(), end.end());
        timing.mapped()->Complete(stats.Success, stats.DownloadedBytes, stats.RetryCount, all);
    }
}

void DownloadGameService::SendDownloadFailed(const Stats& stats) const {
    const AssetDownloadTelemetry::Failure failure{
        .Source = DownloadJob,
        .AssetKey = stats.Classification,
        .Fatal = stats.Priority == DownloadPriority::Foreground,
        .ElapsedMilliseconds = static_cast<int64_t>(stats.ElapsedSeconds * 1000),
        .Attempt = stats.RetryCount + 1,
        .Metadata = {{"instance_id", stats.InstanceID},
                     {"failure_phase", stats.FailurePhase},
                     {"failure_kind", stats.FailureKind},
                     {"key_count", std::to_string(stats.KeyCount)},
                     {"bundle_count", std::to_string(stats.BundleCount)},
                     {"total_bytes", std::to_string(stats.TotalBytes)},
                     {"downloaded_bytes", std::to_string(stats.DownloadedBytes)}}};
    // The job may no longer be known to the manager, so both uses below allow for null.
    const auto job = _manager->TryGetJob(stats.InstanceID);
    // The original exception says more than the kind of failure, since the category, the URL and
    // the HTTP status can be derived from its chain.
    if (job && job->FailureException) {
        return AssetDownloadTelemetry::SendLoadFailed(failure, job->FailureException);
    }
    const std::string& kind = stats.FailureKind;
    // Translates the manager's kinds into the categories that `AssetDownloadTelemetry` uses for
    // exceptions too, so both ways of reporting can be counted together. Without a detail the
    // message is put together from the parts: phase "fetch" and kind "network" give "fetch network
    // failure".
    AssetDownloadTelemetry::SendFailed(failure,
                                       kind == "network"     ? "Network"
                                       : kind == "integrity" ? "Integrity"
                                       : kind == "storage"   ? "DiskFull"
                                                             : "Unknown",
                                       job && !job->FailureDetail.empty()
                                           ? job->FailureDetail
                                           : stats.FailurePhase + " " + kind + " failure");
}

}  // namespace game
