#pragma once

#include "economy/inventory/InventoryManager.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

struct SideDrawerUseConsumableData : SideDrawerBaseData {
    SideDrawerUseConsumableData();

    /// The item that the player picked, or null if there is none yet.
    economy::InventoryManager::ItemPtr SelectedItem;
};

/// Lets the player pick a consumable during a mission: healing, revives and combat boosts. A pick
/// closes the drawer.
class SideDrawerUseConsumable : public ScreenWithSideDrawer<SideDrawerUseConsumableData> {
protected:
    void Bind() override;

private:
    void ShowItems(const economy::InventoryManager::Items& items);
};

}  // namespace ui
