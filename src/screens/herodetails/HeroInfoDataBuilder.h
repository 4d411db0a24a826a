#pragma once

#include <set>

#include "screens/herodetails/HeroInfoScreen.h"

/// Makes what `HeroInfoScreen` is shown with. The tables of the pages stand in its `.cpp`.
namespace ui::HeroInfoDataBuilder {

using HeroInfoScreenDataPtr = std::shared_ptr<HeroInfoScreenData>;

/// One of the player's heroes. Swipes lead through `carousel` if he is among them.
HeroInfoScreenDataPtr BuildHeroDetails(const heroes::ICharacterPtr& hero,
                                       std::vector<heroes::ICharacterPtr> carousel = {});

/// A hero whom a summon offers, with the template ids of the special moves that it can bring, and
/// of those that no other one brings.
HeroInfoScreenDataPtr BuildPreview(const heroes::ICharacterPtr& hero,
                                   const std::set<std::string>& specialMoveIds,
                                   const std::set<std::string>& exclusiveSpecialMoveIds);

}  // namespace ui::HeroInfoDataBuilder
