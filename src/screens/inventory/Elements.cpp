/*
 * Adds the inventory's panels, cards, screens and drawers to an element registry in a single call.
 */
#include "screens/inventory/Elements.h"

#include "screens/inventory/InventoryPanels.h"
#include "screens/inventory/InventoryPanelsScreen.h"
#include "screens/inventory/ReworkedInventoryScreen.h"
#include "screens/inventory/SideDrawerInventoryBulkSell.h"
#include "screens/inventory/SideDrawerInventoryItem.h"
#include "toolkit/controls/Documents.h"

namespace ui {

// The types are template arguments, so a new element needs both an entry in this list and the
// include of its header.
void RegisterInventoryScreens(toolkit::ElementRegistry& registry) {
    registry
        .Add<ConsumableUpgradeInventoryPanel, GearInventoryPanel, InventoryCard, InventoryMoveCard,
             InventoryPanelsScreen, InventoryStateView, ReworkedInventoryScreen,
             SideDrawerInventoryBulkSell, SideDrawerInventoryItem, SpecialInventoryPanel>();
}

}  // namespace ui
