/*
 * Adds the element types of the hero screens to the registry that the caller passes in. The types
 * are template arguments, so their headers must be included here. No elements are created and no
 * state is kept.
 */
#include "screens/herodetails/Elements.h"

#include "screens/herodetails/AbilitiesPage.h"
#include "screens/herodetails/CharacterRoster.h"
#include "screens/herodetails/EquipGearScreen.h"
#include "screens/herodetails/HeroDetailsBio.h"
#include "screens/herodetails/HeroDetailsGearEquip.h"
#include "screens/herodetails/HeroDetailsOverview.h"
#include "screens/herodetails/HeroDetailsSkins.h"
#include "screens/herodetails/HeroDetailsSpecialMoveEquip.h"
#include "screens/herodetails/HeroInfoScreen.h"
#include "screens/herodetails/HeroInspectScreen.h"
#include "screens/herodetails/HeroOverviewPage.h"
#include "screens/herodetails/ProgressionPages.h"
#include "screens/herodetails/RankUpScreen.h"
#include "screens/herodetails/SpecialMovePreview.h"
#include "screens/herodetails/SpecialMovesPage.h"
#include "screens/herodetails/UpgradeGearScreen.h"
#include "screens/herodetails/UpgradeSpecialMovesScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterHeroDetailsElements(toolkit::ElementRegistry& registry) {
    registry.Add<CharacterRoster, HeroInfoScreen, HeroInspectScreen>();
    registry.Add<HeroDetailsBio, HeroDetailsGearEquip, HeroDetailsOverview, HeroDetailsSkins,
                 HeroOverviewPage>();
    registry.Add<LevelUp, LevelUpScreen, RankUp, RankUpScreen>();
    registry.Add<EquipGearScreen, UpgradeGearScreen>();
    registry.Add<HeroDetailsSpecialMoveEquip, UpgradeSpecialMovesScreen>();
    registry.Add<SpecialMovePreview, SpecialMovesPage>();
    // AbilitiesPage creates the two kinds of list items and looks up the two kinds of content by
    // these types. Their common base AbilityListItem isn't registered, since the page adds
    // instances of the derived classes alone.
    registry
        .Add<AbilitiesPage, CoreAbilitiesPageContent, CoreAbilityListItem, OversurgeAbilityListItem,
             OversurgeAbilityPageContent, OversurgeLevelListElement>();
}

}  // namespace ui
