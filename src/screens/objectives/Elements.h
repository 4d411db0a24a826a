#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements of the objective screens.
void RegisterObjectivesElements(toolkit::ElementRegistry& registry);

}  // namespace ui
