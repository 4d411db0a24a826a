#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds what the battle pass is made of.
void RegisterBattlePassElements(toolkit::ElementRegistry& registry);

}  // namespace ui
