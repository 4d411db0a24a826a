#pragma once

namespace game {

/// Registers the components of the 3D stages behind the menus, so that content can use them.
void RegisterFrontStageComponents();

}  // namespace game
