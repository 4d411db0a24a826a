/*
 * Copies the state of a download into a progress bar's data once per frame, until the download
 * succeeds or the updater's token is cancelled. `Follow` is the loop and `Write` does the copying.
 */
#include "screens/boot/DownloadProgress.h"

#include <algorithm>
#include <cmath>

#include "base/MainThread.h"
#include "downloads/DownloadSize.h"
#include "ui/core/strings/CommonStrings.h"

namespace ui {

using downloads::DownloadState;
using downloads::DownloadSize::Format;

namespace {

void Write(DownloadProgressBarData& data, const downloads::IDownloadHandle& job) {
    std::string description;
    // While the total size is unknown the description stays empty, without even a speed.
    if (job.TotalBytes > 0) {
        description = StringUtils::Format(BootStrings::DownloadedOf, Format(job.DownloadedBytes, 1),
                                          Format(job.TotalBytes, 1));
        if (job.BytesPerSecond > 0) description += " (" + Format(job.BytesPerSecond, 1) + "/s)";
    }
    data.SetDownloadingTitle(StringUtils::Format(BootStrings::Downloading, job.Classification));
    data.SetDownloadingDescription(std::move(description));
    // Progress is a fraction of the whole, so the total is 1.
    data.SetDownloadTotal(1);
    data.SetDownloadProgress(job.Progress());
    data.SetIsDownloading(job.State() != DownloadState::Succeeded);
}

}  // namespace

void DownloadProgressBarData::UpdateComputedProperties() {
    // The lower bound of 1 prevents a division by zero. A progress of 0.256 with a total of 1
    // gives "26%".
    const float percentage = 100 * DownloadProgress() / std::max(DownloadTotal(), 1.f);
    const int rounded = static_cast<int>(std::nearbyint(std::clamp(percentage, 0.f, 100.f)));
    SetDownloadPercentageString(std::to_string(rounded) + "%");
}

DownloadProgressBarUpdater::DownloadProgressBarUpdater(
    std::shared_ptr<DownloadProgressBarData> data, Handle job) {
    base::FireAndForget(Follow(std::move(data), std::move(job), _end.Token()));
}

base::Task<> DownloadProgressBarUpdater::Follow(std::shared_ptr<DownloadProgressBarData> data,
                                                Handle job, base::CancellationToken end) {
    while (!end.IsCancelled()) {
        const auto* const manager = downloads::DownloadManager::Current();
        if (manager && job->IsTerminal() && job->State() != DownloadState::Succeeded) {
            // After a failure, the bar moves on to the newest download of the same classification.
            // If there is none, it keeps the old one and asks again next frame.
            if (Handle latest = manager->TryGetLatest(job->Classification)) job = std::move(latest);
        }
        // Writing comes before the check, so the final state still reaches the bar.
        Write(*data, *job);
        if (job->State() == DownloadState::Succeeded) co_return;
        co_await base::NextFrame();
    }
}

}  // namespace ui
