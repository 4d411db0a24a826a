#pragma once

#include "screens/Elements.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {

/// In a test program with this header `TestInterface` has all screens of the game.
inline const bool testsHaveScreens = (TestInterface::Screens = RegisterScreens, true);

}  // namespace ui
