/*
 * Adds the element types of the inventory widgets to the given registry in one call; a new widget
 * type belongs in this list too.
 */
#include "ui/widgets/Elements.h"
#include "toolkit/controls/Documents.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/inventory/InventoryHeader.h"
#include "ui/widgets/inventory/InventoryItem.h"

namespace ui {

void RegisterInventoryElements(toolkit::ElementRegistry& registry) {
    registry.Add<FilterChip, InventoryFooter, InventoryHeader, InventoryItem, InventoryOverflow,
                 QuickFilterTab>();
}

}  // namespace ui
