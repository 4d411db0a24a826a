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
    Foreground,  ///< first, and in the place of background work that is under way
    Background,
};

enum class DownloadState {
    Queued,
    Resolving,
    Downloading,
    Paused,  ///< for foreground work; queued again at once
    Succeeded,
    Failed,  ///< queued again once, except for want of room
    Cancelled,
    PendingApproval,  ///< its size is known; it waits for `StartPrepared`
};

/// A download job. The scheduler writes it; everybody else sees it as `IDownloadHandle`. It lives
/// as long as somebody holds it, the scheduler among them. Main thread only.
class DownloadHandle {
public:
    DownloadHandle(std::string classification, DownloadPriority priority,
                   std::vector<std::string> keys, DownloadState state);

    const std::string Classification;  ///< what it is for; names its telemetry too
    const std::string InstanceID;      ///< 32 hexadecimal digits
    const DownloadPriority Priority;
    const std::vector<std::string> Keys;

    DownloadState State() const { return _state.Value(); }
    const base::Observable<DownloadState>& StateChanged() const { return _state; }
    void SetState(DownloadState state) { _state.SetValue(state); }
    bool IsTerminal() const;

    /// Ends when the job has ended for good, after a retry if there is one, however it ended.
    base::Task<> Completion() const { return _completion.Task(); }
    void Complete() { _completion.TrySetResult(); }

    float Progress() const;
    /// Everything was on the device.
    bool CacheHit() const { return TotalBytes == 0; }

    std::int64_t TotalBytes = 0, DownloadedBytes = 0;
    std::int64_t BytesPerSecond = 0;
    std::int32_t BundleCount = 0;
    std::int32_t RetryCount = 0;
    /// Bundles that are downloaded in the place of what the keys need.
    std::optional<std::vector<engine::LocationPtr>> ExplicitBundles;

    /// Empty while it hasn't failed. Phases: "resolve", "storage", "download". Kinds: "integrity",
    /// "network", "storage", "unknown".
    std::string FailurePhase, FailureKind, FailureDetail;
    std::exception_ptr FailureException;

    // Moments of the `DownloadClock`, and seconds.
    float EnqueuedAt = 0, StartedAt = 0, PauseStartedAt = 0;
    double QueueWaitSeconds = 0, ResolveSeconds = 0, NetworkSeconds = 0, DecompressSeconds = 0;
    double ElapsedSeconds = 0, PausedSeconds = 0;
    std::int32_t PausedCount = 0;

private:
    base::BehaviorSubject<DownloadState> _state;
    base::TaskCompletionSource<> _completion;
};

using IDownloadHandle = const DownloadHandle;

/// What the scheduler is doing now.
struct DownloadActivity {
    engine::CatalogState Catalog = engine::CatalogState::Initializing;
    bool IsDownloading = false;
    // Of the job under way; empty without one.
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
