#pragma once

#include "economy/inventory/InventoryManager.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

struct SideDrawerUseConsumableData : SideDrawerBaseData {
    SideDrawerUseConsumableData();

    /// What the player has picked; null until then.
    economy::InventoryManager::ItemPtr SelectedItem;
};

/// The player's power-ups, to pick one during a mission: what heals, and what makes stronger. A
/// pick closes the drawer.
class SideDrawerUseConsumable : public ScreenWithSideDrawer<SideDrawerUseConsumableData> {
protected:
    void Bind() override;

private:
    void ShowItems(const economy::InventoryManager::Items& items);
};

}  // namespace ui
