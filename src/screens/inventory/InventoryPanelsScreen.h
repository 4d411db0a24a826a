#pragma once

#include "screens/inventory/InventoryPanelData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

class SideMenu;

/// Keeps how each panel was left, for whoever comes back.
struct InventoryPanelsScreenData : ScreenData {
    InventoryPanelsScreenData();

    using Panel = std::shared_ptr<InventoryPanelData>;
    /// In the order of the categories.
    std::vector<Panel> Panels;
    int Shown = 0;

    /// Goes on at once, or first asks whoever has ticked something to sell.
    void LeavePanel(std::function<void()> go);

private:
    ModalUtils::Question _question;
};

/// What a player has, to be put in order and sold: a `SideMenu` with a panel for each category.
class InventoryPanelsScreen : public Screen<InventoryPanelsScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
