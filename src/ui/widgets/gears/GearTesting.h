#pragma once

#include "heroes/gears/GearWithState.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// For tests: creates a rune for sockets with that tag, such as "m".
heroes::GearPtr MakeRune(const char* name, const char* socket, Rarity rarity, int level = 1,
                         const char* icon = "icon-gear-might-t1");

}  // namespace ui
