#pragma once

#include <memory>
#include <string>

#include "base/Cancellation.h"
#include "downloads/DownloadManager.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The progress of a download, as shown by a progress bar.
class DownloadProgressBarData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(bool, IsDownloading, false)
    UI_PROP(std::string, DownloadingTitle)
    UI_PROP(std::string, DownloadingDescription)
    /// From 0 to `DownloadTotal`.
    UI_PROP(float, DownloadProgress, 0)
    UI_PROP(float, DownloadTotal, 1)
    /// For example "42%".
    UI_PROP(std::string, DownloadPercentageString)
};

/// Updates the data with a job's progress once a frame, until the job succeeds or the updater is
/// destroyed. If the job fails, follows the job that replaces it. Main thread only.
class DownloadProgressBarUpdater {
public:
    using Handle = downloads::DownloadManager::Handle;

    DownloadProgressBarUpdater(std::shared_ptr<DownloadProgressBarData> data, Handle job);
    ~DownloadProgressBarUpdater() { _end.Cancel(); }

private:
    static base::Task<> Follow(std::shared_ptr<DownloadProgressBarData> data, Handle job,
                               base::CancellationToken end);

    base::CancellationSource _end;
};

/// Data of the screen that shows the download at launch.
class NewDownloadStatusScreenData : public ScreenData {
public:
    NewDownloadStatusScreenData() { BgType = "ABSTRACT"; }

    UI_PROP(std::shared_ptr<ui::DownloadProgressBarData>, DownloadProgressBarData)
    UI_PROP(bool, IsDownloading, false)
};

}  // namespace ui
