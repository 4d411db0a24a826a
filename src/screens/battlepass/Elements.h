#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements of the battle pass.
void RegisterBattlePassElements(toolkit::ElementRegistry& registry);

}  // namespace ui
