/*
 * Registers the element classes of the mission selection screens, among them the books, mission
 * cards and side drawers, with the registry that the caller passes in.
 */
#include "screens/missions/select/Elements.h"

#include "screens/missions/select/MissionBrief.h"
#include "screens/missions/select/MissionCard.h"
#include "screens/missions/select/MissionDrawers.h"
#include "screens/missions/select/MissionInProgressModal.h"
#include "screens/missions/select/MissionInterludeScreen.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/NISInterlude.h"
#include "screens/missions/select/VolumeAndBookSelect.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

// The classes are template arguments, so each must be declared by one of the includes above. A new
// element needs its header there and its name in this list.
void RegisterMissionSelectElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<Book, BookProgressBar, Enemies, MissionCard, MissionCost, MissionInProgressModal,
             MissionInterludeScreen, MissionModifiers, MissionSelectListItem, MissionSelectScreen,
             NISInterlude, RecommendedPower, SideDrawerMissionInProgress, SideDrawerMissionRewards,
             SideDrawerMissionSelect, Volume, VolumeAndBookSelect, VolumeAndBookSelectScreen>();
}

}  // namespace ui
