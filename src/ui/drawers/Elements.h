/*
 * Declares the call that adds the drawer elements to a registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterDrawerElements(toolkit::ElementRegistry& registry);

}  // namespace ui
