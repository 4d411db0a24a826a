/*
 * Makes the hero card elements known to the interface and puts the providers for skins, heroes and
 * special moves in place. `HeroCardDataProvider` names `HeroCardPortraitElement` as its template,
 * which is one of the elements added here.
 */
#include "screens/heroes/Elements.h"

#include "screens/heroes/HeroCardDataProvider.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/heroes/HeroCardHolders.h"
#include "screens/heroes/HeroSkinCard.h"
#include "screens/heroes/HeroSkinCardDataProvider.h"
#include "screens/heroes/SpecialMoveDataProvider.h"
#include "screens/heroes/SpecialMoveModals.h"
#include "toolkit/controls/Documents.h"

namespace ui {

// Call this only once, because `HeroCardDataProvider` allows a single registration. A new card
// element that documents should use belongs in this list.
void RegisterHeroCardElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<FighterSelectHeroCard, FighterSelectMissionHeroCard, GridHeroCard, GridHeroCardFrame,
             HeroCardGrid, HeroCardPortraitElement, HeroSkinCard, MissionHeroCard,
             MissionTallHeroCard, OpponentFightNodeHeroCard, SpecialMoveDetailsModal,
             SpecialMoveTokenDetailsModal, TallHeroCard, TeamSelectHeroCard>();
    // Providers are asked in the order of their registration.
    HeroSkinCardDataProvider::RegisterHeroSkinCardDataProvider();
    HeroCardDataProvider::RegisterHeroCardDataProvider();
    SpecialMoveDataProvider::RegisterSpecialMoveDataProvider();
}

}  // namespace ui
