/*
 * Declares the entry point that registers the mission map's elements.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterMissionMapElements(toolkit::ElementRegistry& registry);

}  // namespace ui
