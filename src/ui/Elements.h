#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds the game's elements and bindings, which layout documents name by their classes.
void RegisterElements(toolkit::ElementRegistry& registry);

}  // namespace ui
