#pragma once

#include <map>

#include "engine/assets/BundleStatusModel.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/foundation/screens/Screen.h"

namespace downloads {
struct DownloadActivity;
}

namespace ui {

/// The state of a group of bundles.
class DownloadBundleRowData : public ItemVisualElementData {
    UI_PROP(std::string, GroupKey)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, StatusText)
    UI_PROP(engine::BundleState, State, engine::BundleState::Unknown)
};

/// One row of the list, with the button "download-bundle-row__download".
class DownloadBundleRow : public VisualElementWithSubscriptionsOf<DownloadBundleRowData> {
protected:
    void Bind() override;

private:
    void OnDownloadPressed();
};

class DownloadStatusScreenData : public ScreenData {
    UI_PROP(std::string, IdentityText)
    UI_PROP(std::string, TotalsText)
    UI_PROP(std::string, ActiveJobText)
    UI_PROP(toolkit::ItemsPtr, Bundles)
};

/// Lists the game's content and how much of it is on the device, for support and diagnostics. The
/// document binds the texts and the list. The button "download-status-screen__close" closes the
/// screen.
class DownloadStatusScreen : public Screen<DownloadStatusScreenData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    void ApplyModel(const engine::BundleStatusModel& model);
    void ApplyActivity(const downloads::DownloadActivity& activity);

    std::map<std::string, std::shared_ptr<DownloadBundleRowData>> _rowsByGroup;
};

}  // namespace ui
