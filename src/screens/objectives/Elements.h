#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds what the objectives' screens are made of.
void RegisterObjectivesElements(toolkit::ElementRegistry& registry);

}  // namespace ui
