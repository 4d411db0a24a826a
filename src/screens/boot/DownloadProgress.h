#pragma once

#include <memory>
#include <string>

#include "base/Cancellation.h"
#include "downloads/DownloadManager.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// How far a download is, as a bar shows it.
class DownloadProgressBarData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(bool, IsDownloading, false)
    UI_PROP(std::string, DownloadingTitle)
    UI_PROP(std::string, DownloadingDescription)
    /// Of `DownloadTotal`.
    UI_PROP(float, DownloadProgress, 0)
    UI_PROP(float, DownloadTotal, 1)
    /// "42%"
    UI_PROP(std::string, DownloadPercentageString)
};

/// Writes the progress of one job into the data once a frame, and of the job that takes its place
/// after a failure, until the end of either. Main thread.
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

/// Shown during the launch's download.
class NewDownloadStatusScreenData : public ScreenData {
public:
    NewDownloadStatusScreenData() { BgType = "ABSTRACT"; }

    UI_PROP(std::shared_ptr<ui::DownloadProgressBarData>, DownloadProgressBarData)
    UI_PROP(bool, IsDownloading, false)
};

}  // namespace ui
