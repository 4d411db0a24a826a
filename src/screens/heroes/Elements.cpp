#include "screens/heroes/Elements.h"

#include "screens/heroes/HeroCardDataProvider.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/heroes/HeroCardHolders.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterHeroCardElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<FighterSelectHeroCard, FighterSelectMissionHeroCard, GridHeroCard, GridHeroCardFrame,
             HeroCardGrid, HeroCardPortraitElement, MissionHeroCard, MissionTallHeroCard,
             OpponentFightNodeHeroCard, TallHeroCard, TeamSelectHeroCard>();
    HeroCardDataProvider::RegisterHeroCardDataProvider();
}

}  // namespace ui
