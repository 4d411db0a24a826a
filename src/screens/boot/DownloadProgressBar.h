#pragma once

#include "screens/boot/DownloadProgress.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// Shows a download's progress in a `SimpleProgressBar` and in the texts that the document binds.
class DownloadProgressBar : public VisualElementWithSubscriptionsOf<DownloadProgressBarData> {
protected:
    void Bind() override;
};

/// Updates the data with the download manager's current activity, whichever job that is.
class DownloadProgressBarUpdaterAny {
public:
    explicit DownloadProgressBarUpdaterAny(std::shared_ptr<DownloadProgressBarData> data);

private:
    base::Subscription _activity;
};

/// Shows the download at launch.
class NewDownloadStatusScreen : public ScreenWithEditorConfigSwitch<NewDownloadStatusScreenData> {
protected:
    void Bind() override;
};

}  // namespace ui
