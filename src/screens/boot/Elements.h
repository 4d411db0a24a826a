/*
 * Declares the function that adds the boot elements to a registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterBootElements(toolkit::ElementRegistry& registry);

}  // namespace ui
