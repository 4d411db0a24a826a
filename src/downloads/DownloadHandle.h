#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/Catalog.h"

namespace downloads {

enum class DownloadPriority {
    Foreground,  ///< runs first, and interrupts background jobs
    Background,
};

enum class DownloadState {
    Queued,
    Resolving,
    Downloading,
    Paused,  ///< interrupted by a foreground job; becomes `Queued` again at once
    Succeeded,
    Failed,  ///< retried once, unless storage was the problem
    Cancelled,
    PendingApproval,  ///< the size is known; waits for `StartPrepared`
};

/// A download job. Only the scheduler modifies it; all others use it as `IDownloadHandle`. It
/// exists as long as anyone holds it, including the scheduler. Main thread only.
class DownloadHandle {
public:
    DownloadHandle(std::string classification, DownloadPriority priority,
                   std::vector<std::string> keys, DownloadState state);

    const std::string Classification;  ///< what the download is for; also its name in telemetry
    const std::string InstanceID;      ///< 32 hexadecimal digits
    const DownloadPriority Priority;
    const std::vector<std::string> Keys;

    DownloadState State() const { return _state.Value(); }
    const base::Observable<DownloadState>& StateChanged() const { return _state; }
    void SetState(DownloadState state) { _state.SetValue(state); }
    bool IsTerminal() const;

    /// Completes when the job has ended for good, that is after its retry if there is one. Succeeds
    /// whatever the job's outcome.
    base::Task<> Completion() const { return _completion.Task(); }
    void Complete() { _completion.TrySetResult(); }

    float Progress() const;
    /// True if everything was already on the device.
    bool CacheHit() const { return TotalBytes == 0; }

    std::int64_t TotalBytes = 0, DownloadedBytes = 0;
    std::int64_t BytesPerSecond = 0;
    std::int32_t BundleCount = 0;
    std::int32_t RetryCount = 0;
    /// If set, these bundles are downloaded instead of those that the keys require.
    std::optional<std::vector<engine::LocationPtr>> ExplicitBundles;

    /// Empty unless the job has failed. Phases: "resolve", "storage", "download". Kinds:
    /// "integrity", "network", "storage", "unknown".
    std::string FailurePhase, FailureKind, FailureDetail;
    std::exception_ptr FailureException;

    // The first three are times of the `DownloadClock`. All values are in seconds.
    float EnqueuedAt = 0, StartedAt = 0, PauseStartedAt = 0;
    double QueueWaitSeconds = 0, ResolveSeconds = 0, NetworkSeconds = 0, DecompressSeconds = 0;
    double ElapsedSeconds = 0, PausedSeconds = 0;
    std::int32_t PausedCount = 0;

private:
    base::BehaviorSubject<DownloadState> _state;
    base::TaskCompletionSource<> _completion;
};

using IDownloadHandle = const DownloadHandle;

/// The scheduler's current activity.
struct DownloadActivity {
    engine::CatalogState Catalog = engine::CatalogState::Initializing;
    bool IsDownloading = false;
    // The active job; empty if there is none.
    std::string ActiveClassification, ActiveInstanceID;
    DownloadPriority ActivePriority = DownloadPriority::Foreground;
    float Progress = 0;
    std::int64_t DownloadedBytes = 0, TotalBytes = 0, BytesPerSecond = 0;
    std::int32_t QueuedForeground = 0, QueuedBackground = 0;
};

/// A job that has failed for good.
struct DownloadJobFailure {
    std::string Classification, InstanceID;
    DownloadPriority Priority;
    std::string FailurePhase, FailureKind, Detail;
    std::exception_ptr Exception;
};

/// A job that has ended.
struct DownloadJobStats {
    explicit DownloadJobStats(const DownloadHandle& job);

    std::string Classification, InstanceID;
    DownloadPriority Priority;
    bool Success, Cancelled, CacheHit;
    std::int32_t KeyCount, BundleCount;
    std::int64_t TotalBytes, DownloadedBytes;
    double ElapsedSeconds, QueueWaitSeconds, ResolveSeconds, NetworkSeconds, DecompressSeconds;
    std::int32_t RetryCount;
    std::string FailurePhase, FailureKind;
    std::int32_t PausedCount;
    double PausedSeconds;
};

}  // namespace downloads
