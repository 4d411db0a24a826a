#include "screens/missions/map/Elements.h"

#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/GridEdge.h"
#include "screens/missions/map/GridNode.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterMissionMapElements(toolkit::ElementRegistry& registry) {
    registry.Add<BrokerageGridNode, FightEncounterNode, GridEdge, GridNode, GridNodeFrame,
                 IconGridNode, SimpleGridNode>();
}

}  // namespace ui
