#pragma once

#include "screens/boot/DownloadProgress.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// Shows how far a download is, in a `SimpleProgressBar` and the texts that its document binds.
class DownloadProgressBar : public VisualElementWithSubscriptionsOf<DownloadProgressBarData> {
protected:
    void Bind() override;
};

/// Writes into the data what the download manager is doing, whatever that is.
class DownloadProgressBarUpdaterAny {
public:
    explicit DownloadProgressBarUpdaterAny(std::shared_ptr<DownloadProgressBarData> data);

private:
    base::Subscription _activity;
};

/// The launch's download.
class NewDownloadStatusScreen : public ScreenWithEditorConfigSwitch<NewDownloadStatusScreenData> {
protected:
    void Bind() override;
};

}  // namespace ui
