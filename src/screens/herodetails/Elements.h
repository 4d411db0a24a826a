/*
 * Declares the function that registers the hero screens' element types.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterHeroDetailsElements(toolkit::ElementRegistry& registry);

}  // namespace ui
