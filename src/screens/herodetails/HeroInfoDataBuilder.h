#pragma once

#include "screens/herodetails/HeroInfoScreen.h"

/// Makes what `HeroInfoScreen` is shown with. The tables of the pages stand in its `.cpp`.
namespace ui::HeroInfoDataBuilder {

using HeroInfoScreenDataPtr = std::shared_ptr<HeroInfoScreenData>;

/// One of the player's heroes. Swipes lead through `carousel` if he is among them.
HeroInfoScreenDataPtr BuildHeroDetails(const heroes::ICharacterPtr& hero,
                                       std::vector<heroes::ICharacterPtr> carousel = {});

}  // namespace ui::HeroInfoDataBuilder
