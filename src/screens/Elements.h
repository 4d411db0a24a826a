#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements of all screens. Called when a `UserInterface` is created.
void RegisterScreens(toolkit::ElementRegistry& registry);

/// Registers the component classes of this module, so that scenes can refer to them by name. Called
/// once when the program starts.
void RegisterScreenComponents();

}  // namespace ui
