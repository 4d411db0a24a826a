/*
 * Derives a download job's outcome and progress from its state and byte counters, and copies its
 * results into `DownloadJobStats`, a record that doesn't depend on the job's lifetime.
 */
#include "downloads/DownloadHandle.h"

#include "base/Guid.h"
#include "base/Text.h"

namespace downloads {

// Without its four hyphens, a GUID of 36 characters leaves the 32 digits of `InstanceID`.
DownloadHandle::DownloadHandle(std::string classification, DownloadPriority priority,
                               std::vector<std::string> keys, DownloadState state)
    : Classification(std::move(classification)),
      InstanceID(base::ReplaceAll(base::NewGuid(), "-", "")),
      Priority(priority),
      Keys(std::move(keys)),
      _state(state) {}

// `Failed` counts even though a retry may follow, so use `Completion` to learn that a job has
// ended for good.
bool DownloadHandle::IsTerminal() const {
    const DownloadState state = State();
    return state == DownloadState::Succeeded || state == DownloadState::Failed ||
           state == DownloadState::Cancelled;
}

// Success gives 1 even if there was nothing to download. Otherwise a total of 0 gives 0, which
// avoids a division by zero; 30 of 120 bytes give 0.25.
float DownloadHandle::Progress() const {
    if (State() == DownloadState::Succeeded) return 1;
    return TotalBytes > 0 ? static_cast<float>(DownloadedBytes) / static_cast<float>(TotalBytes)
                          : 0;
}

// Takes a snapshot, so create it after the job has ended. `Success` and `Cancelled` are then both
// false for a failed job.
DownloadJobStats::DownloadJobStats(const DownloadHandle& job)
    : Classification(job.Classification),
      InstanceID(job.InstanceID),
      Priority(job.Priority),
      Success(job.State() == DownloadState::Succeeded),
      Cancelled(job.State() == DownloadState::Cancelled),
      CacheHit(job.CacheHit()),
      KeyCount(static_cast<std::int32_t>(job.Keys.size())),
      BundleCount(job.BundleCount),
      TotalBytes(job.TotalBytes),
      DownloadedBytes(job.DownloadedBytes),
      ElapsedSeconds(job.ElapsedSeconds),
      QueueWaitSeconds(job.QueueWaitSeconds),
      ResolveSeconds(job.ResolveSeconds),
      NetworkSeconds(job.NetworkSeconds),
      DecompressSeconds(job.DecompressSeconds),
      RetryCount(job.RetryCount),
      FailurePhase(job.FailurePhase),
      FailureKind(job.FailureKind),
      PausedCount(job.PausedCount),
      PausedSeconds(job.PausedSeconds) {}

}  // namespace downloads
