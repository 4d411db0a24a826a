/*
 * Declares the function that adds the prototype elements to a registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterPrototypeElements(toolkit::ElementRegistry& registry);

}  // namespace ui
