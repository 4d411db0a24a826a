#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements and material effects of the fight's HUD.
void RegisterHudElements(toolkit::ElementRegistry& registry);

}  // namespace ui
