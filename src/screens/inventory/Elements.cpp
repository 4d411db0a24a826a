#include "screens/inventory/Elements.h"

#include "screens/inventory/ReworkedInventoryScreen.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterInventoryScreens(toolkit::ElementRegistry& registry) {
    registry.Add<InventoryStateView, ReworkedInventoryScreen>();
}

}  // namespace ui
