#pragma once

#include "screens/Elements.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {

/// Including this header makes all screens of the game available in `TestInterface`.
inline const bool testsHaveScreens = (TestInterface::Screens = RegisterScreens, true);

}  // namespace ui
