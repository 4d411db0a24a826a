/*
 * Declares the registration of the summon elements, needing only a forward declaration of the
 * registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterSummonElements(toolkit::ElementRegistry& registry);

}  // namespace ui
