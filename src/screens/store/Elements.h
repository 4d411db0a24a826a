/*
 * Declares the call that adds the store's elements to a registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterStoreScreens(toolkit::ElementRegistry& registry);

}  // namespace ui
