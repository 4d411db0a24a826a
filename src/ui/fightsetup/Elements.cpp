/*
 * Adds the element types of the fight setup to the registry that the caller passes in, all in one
 * call and without any state of its own.
 */
#include "ui/fightsetup/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/fightsetup/EditTeam.h"
#include "ui/fightsetup/FighterLists.h"
#include "ui/fightsetup/FighterSelectConsumablesScreen.h"
#include "ui/fightsetup/FighterSelectFromTeamScreen.h"
#include "ui/fightsetup/PostMatchScreen.h"
#include "ui/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "ui/fightsetup/TeamSelectFromRosterScreen.h"

namespace ui {

// The types are in alphabetical order. A new one needs its header among the includes above, too.
void RegisterFightSetupElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<EditTeamComponent, EditTeamOverlay, FighterList, FighterListVertical,
             FighterSelectConsumablesScreen, FighterSelectFromTeamScreen, FighterSlot,
             InventoryItemUseCard, InventoryItemUseGrid, MatchScreenDuo, MissionOpponents,
             MissionRewardsElement, MissionStatusEffectElement, PostMatchDetails, PostMatchScreen,
             SideDrawerHeroRosterSelectionOverlay, TallFighterSlot, TeamSelectFromRosterScreen>();
}

}  // namespace ui
