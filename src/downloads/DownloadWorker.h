#pragma once

#include <memory>
#include <string>
#include <vector>

#include "downloads/DownloadHandle.h"
#include "downloads/DownloadSpeedTracker.h"
#include "engine/assets/BundleDownload.h"
#include "engine/assets/BundleStatusModel.h"

namespace downloads {

/// Runs a job once. The result, errors included, is stored in the job. Main thread only.
class DownloadWorker : public std::enable_shared_from_this<DownloadWorker> {
public:
    DownloadWorker(std::shared_ptr<DownloadHandle> job,
                   std::shared_ptr<engine::BundleStatusModel> status)
        : _job(std::move(job)), _status(std::move(status)) {}

    base::Task<> RunAsync();
    bool IsDone() const { return _isDone; }
    bool IsAborted() const { return _aborted; }

    /// Copies the download's progress to the job. Call once a frame.
    void TickProgress(DownloadSpeedTracker& speed);

    // These two stop the download. `IsDone` becomes true in a later frame.
    void Abort();
    void AbortForPause();

private:
    base::Task<> Download();
    bool IsStopped() const { return _aborted || _pausedForPreemption; }
    void End(const std::exception_ptr& error);
    void Fail(std::string phase, std::string kind, std::string detail);
    void StampTimes();
    double Elapsed() const;

    const std::shared_ptr<DownloadHandle> _job;
    const std::shared_ptr<engine::BundleStatusModel> _status;
    base::Ticks _start{0};
    const char* _phase = "download";
    std::vector<engine::LocationPtr> _fetching;
    std::unique_ptr<engine::BundleDownload> _download;
    double _networkCompleteSeconds = 0;  // 0 until all bytes have been received
    bool _aborted = false;
    bool _pausedForPreemption = false;
    bool _isDone = false;
};

/// Returns "integrity", "network" or "unknown", judging by an error message.
std::string ClassifyFailure(std::string_view message);

/// Returns the message of the error and those of up to four nested errors.
std::string FlattenExceptionMessages(std::exception_ptr error);

}  // namespace downloads
