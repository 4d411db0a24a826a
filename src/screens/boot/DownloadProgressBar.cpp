/*
 * Carries download figures from their source to the screen. The bar copies progress and total from
 * its data into the data of the inner SimpleProgressBar through change callbacks. The updater
 * fills such data from the download manager's activity, and the launch screen hands the bar data
 * it holds to its bar.
 */
#include "screens/boot/DownloadProgressBar.h"

#include "ui/widgets/texts/SimpleProgressBar.h"

namespace ui {

void DownloadProgressBar::Bind() {
    auto* const bar = Q<SimpleProgressBar>();
    if (!bar) return;
    const auto shown = std::make_shared<SimpleProgressBarData>();
    bar->SetDataSource(shown);
    RegisterPropertyChangeCallback("DownloadProgress", [shown](DownloadProgressBarData& data) {
        shown->SetValue(data.DownloadProgress());
    });
    RegisterPropertyChangeCallback("DownloadTotal", [shown](DownloadProgressBarData& data) {
        shown->SetMaxValue(data.DownloadTotal());
    });
}

DownloadProgressBarUpdaterAny::DownloadProgressBarUpdaterAny(
    std::shared_ptr<DownloadProgressBarData> data) {
    const auto* const manager = downloads::DownloadManager::Current();
    if (!manager) return;
    _activity = manager->Activity().Subscribe([data](const downloads::DownloadActivity& activity) {
        // Both conditions count: a download whose total is still 0 bytes isn't reported as
        // running, so IsDownloading turns true only once there is a total to measure progress
        // against.
        data->SetIsDownloading(activity.IsDownloading && activity.TotalBytes > 0);
        data->SetDownloadTotal(static_cast<float>(activity.TotalBytes));
        data->SetDownloadProgress(static_cast<float>(activity.DownloadedBytes));
        data->SetDownloadingTitle(activity.ActiveClassification);
    });
}

void NewDownloadStatusScreen::Bind() {
    RegisterPropertyChangeCallback("DownloadProgressBarData",
                                   [this](NewDownloadStatusScreenData& data) {
                                       if (auto* const bar = Q<DownloadProgressBar>()) {
                                           bar->SetDataSource(data.DownloadProgressBarData());
                                       }
                                   });
}

}  // namespace ui
