#pragma once

#include "heroes/gears/GearWithState.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {

/// For tests: creates a hero that can own "rising-tide", which costs 1, and "undertow", which costs
/// 2, and has them at these levels.
TestHeroPtr MakeHeroWithMoves(const heroes::SpecialMoveLevels& levels);

/// For tests: creates a special move that the player owns as a gear. `cost` is from 1 to 3.
heroes::GearPtr MakeMove(const char* name, const char* icon, int level, int cost);

}  // namespace ui
