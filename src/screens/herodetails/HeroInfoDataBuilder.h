#pragma once

#include <set>

#include "screens/herodetails/HeroInfoScreen.h"

/// Creates the data for `HeroInfoScreen`. The tables of pages are in the `.cpp` file.
namespace ui::HeroInfoDataBuilder {

using HeroInfoScreenDataPtr = std::shared_ptr<HeroInfoScreenData>;

/// For one of the player's heroes. Swipes lead through `carousel`, provided that it contains the
/// hero.
HeroInfoScreenDataPtr BuildHeroDetails(const heroes::ICharacterPtr& hero,
                                       std::vector<heroes::ICharacterPtr> carousel = {});

/// For a hero offered by a summon, with the template IDs of the special moves that this summon can
/// bring, and of those that no other summon brings.
HeroInfoScreenDataPtr BuildPreview(const heroes::ICharacterPtr& hero,
                                   const std::set<std::string>& specialMoveIds,
                                   const std::set<std::string>& exclusiveSpecialMoveIds);

}  // namespace ui::HeroInfoDataBuilder
