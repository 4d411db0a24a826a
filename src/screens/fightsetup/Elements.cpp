/*
 * Hands the element classes of the fight setup screens to a toolkit registry in one chained call.
 */
#include "screens/fightsetup/Elements.h"

#include "screens/fightsetup/EditTeam.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/fightsetup/FighterSelectConsumablesScreen.h"
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterFightSetupElements(toolkit::ElementRegistry& registry) {
    // FighterListContainer is left out of the list: it is only a base for the lists here, with a
    // protected constructor that needs a view name.
    registry
        .Add<EditTeamComponent, EditTeamOverlay, FighterList, FighterListVertical,
             FighterSelectConsumablesScreen, FighterSelectFromTeamScreen, FighterSlot,
             InventoryItemUseCard, InventoryItemUseGrid, MatchScreenDuo, MissionOpponents,
             MissionRewardsElement, MissionStatusEffectElement, PostMatchDetails, PostMatchScreen,
             SideDrawerHeroRosterSelectionOverlay, TallFighterSlot, TeamSelectFromRosterScreen>();
}

}  // namespace ui
