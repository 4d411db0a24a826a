/*
 * Declares the function that registers the inventory's element types.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterInventoryScreens(toolkit::ElementRegistry& registry);

}  // namespace ui
