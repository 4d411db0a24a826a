/*
 * Declares the inbox's registration function, needing only a forward declaration of the registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterInboxElements(toolkit::ElementRegistry& registry);

}  // namespace ui
