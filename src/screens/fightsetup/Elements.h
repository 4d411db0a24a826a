/*
 * Declares the function that registers the fight setup elements.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterFightSetupElements(toolkit::ElementRegistry& registry);

}  // namespace ui
