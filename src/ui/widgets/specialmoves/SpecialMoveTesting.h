#pragma once

#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {

/// For tests: a hero who can own "rising-tide", which costs 1, and "undertow", which costs 2, and
/// has them at these levels.
TestHeroPtr MakeHeroWithMoves(const heroes::SpecialMoveLevels& levels);

}  // namespace ui
