#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// What the documents of a fight's HUD name.
void RegisterHudElements(toolkit::ElementRegistry& registry);

}  // namespace ui
