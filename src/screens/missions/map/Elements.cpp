#include "screens/missions/map/Elements.h"

#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterMissionMapElements(toolkit::ElementRegistry& registry) {
    registry.Add<FightEncounterNode, SimpleGridNode>();
}

}  // namespace ui
