/*
 * Declares the registration function, for which a forward-declared registry suffices.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterMissionSelectElements(toolkit::ElementRegistry& registry);

}  // namespace ui
