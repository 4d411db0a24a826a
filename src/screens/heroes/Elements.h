/*
 * Declares the function that registers hero card elements and their providers.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterHeroCardElements(toolkit::ElementRegistry& registry);

}  // namespace ui
