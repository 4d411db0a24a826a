#pragma once

#include "screens/inventory/InventoryPanelData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

class SideMenu;

/// Keeps the state of each panel for when the player returns.
struct InventoryPanelsScreenData : ScreenData {
    InventoryPanelsScreenData();

    using Panel = std::shared_ptr<InventoryPanelData>;
    /// In the order of the categories.
    std::vector<Panel> Panels;
    int Shown = 0;

    /// Calls `go` at once or, if the player has selected things to sell, after a confirmation.
    void LeavePanel(std::function<void()> go);

private:
    ModalUtils::Question _question;
};

/// The player's inventory, for sorting and selling: a `SideMenu` with a panel for each category.
class InventoryPanelsScreen : public Screen<InventoryPanelsScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
