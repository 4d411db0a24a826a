#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds this room's elements and bindings, which layout documents name by their classes.
void RegisterElements(toolkit::ElementRegistry& registry);

/// Lets scenes name the interface's components. Part of the program's start.
void RegisterComponents();

}  // namespace ui
