#pragma once

#include <memory>
#include <string>

#include "heroes/roster/LivePreviewCharacter.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

using TestHeroPtr = std::shared_ptr<heroes::LivePreviewCharacter>;

/// For tests: creates a hero of that name, such as "aska". The test can change it.
TestHeroPtr MakeHero(const std::string& name, Rarity rarity = Rarity::T1,
                     const std::string& heroClass = "might", int level = 1, int power = 0);

}  // namespace ui
