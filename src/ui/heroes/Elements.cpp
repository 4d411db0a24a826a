/*
 * Registers the hero card element types, and with them the provider that supplies hero cards as
 * card data.
 */
#include "ui/heroes/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/heroes/HeroCardDataProvider.h"
#include "ui/heroes/HeroCardGrid.h"
#include "ui/heroes/HeroCardHolders.h"

namespace ui {

void RegisterHeroCardElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<FighterSelectHeroCard, FighterSelectMissionHeroCard, GridHeroCard, GridHeroCardFrame,
             HeroCardGrid, HeroCardPortraitElement, MissionHeroCard, MissionTallHeroCard,
             OpponentFightNodeHeroCard, TallHeroCard, TeamSelectHeroCard>();
    // The provider isn't an element type and takes no registry, so it has its own call.
    HeroCardDataProvider::RegisterHeroCardDataProvider();
}

}  // namespace ui
