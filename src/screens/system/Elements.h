#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements of the settings, the profile and related screens.
void RegisterSystemElements(toolkit::ElementRegistry& registry);

}  // namespace ui
