#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds the elements of all screens, for whoever makes the `UserInterface`.
void RegisterScreens(toolkit::ElementRegistry& registry);

/// Lets scenes name the components of screens. Part of the program's start.
void RegisterScreenComponents();

}  // namespace ui
