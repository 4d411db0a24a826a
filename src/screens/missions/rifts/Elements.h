/*
 * Declares the registration of the rift elements, forward-declaring the registry it takes.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterRiftElements(toolkit::ElementRegistry& registry);

}  // namespace ui
