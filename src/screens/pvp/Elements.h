/*
 * Declares the function that registers the PvP elements with a registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterPvPElements(toolkit::ElementRegistry& registry);

}  // namespace ui
