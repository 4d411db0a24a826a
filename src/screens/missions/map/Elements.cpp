/*
 * Makes the element classes of the mission map known to the toolkit's registry in a single call.
 * It covers whole screens as well as the parts inside them, such as nodes, gates, drawers and
 * cards.
 */
#include "screens/missions/map/Elements.h"

#include "screens/missions/map/AmbushScreen.h"
#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/GridEdge.h"
#include "screens/missions/map/GridGate.h"
#include "screens/missions/map/GridMap.h"
#include "screens/missions/map/GridMapSideDrawers.h"
#include "screens/missions/map/MissionCompleteScreen.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "screens/missions/map/MissionHud.h"
#include "screens/missions/map/MissionMapMenu.h"
#include "screens/missions/map/MissionMapTeamDetails.h"
#include "screens/missions/map/PickNofMEncounterScreen.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterMissionMapElements(toolkit::ElementRegistry& registry) {
    // A new element class of the map belongs in this list, and its header in the includes above.
    // Data classes such as `GridEdgeData` are not elements and stay out. From `BrokerageGridNode`
    // on, the names are in alphabetical order.
    registry.Add<AmbushScreen, MissionMapTeamDetails, MissionMapTeamDetailsMainTab,
                 MissionMapTeamDetailsCardsTab, BrokerageGridNode, CharacterTagGridGate,
                 FightEncounterNode, GridEdge, GridGate, GridMap, GridMapSideDrawerEncounter,
                 GridMapSideDrawerGate, GridMapSideDrawerOverlay, GridMapSideDrawerReward, GridNode,
                 GridNodeFrame, IconGridNode, MissionCompleteScreen, MissionGridScreen, MissionHud,
                 MissionMapMenu, NofMCard, NofMList, PickNofMEncounterScreen, SimpleGridNode>();
}

}  // namespace ui
