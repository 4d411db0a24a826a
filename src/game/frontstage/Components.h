#pragma once

namespace game {

/// Lets content name the classes of the stage behind the menus.
void RegisterFrontStageComponents();

}  // namespace game
