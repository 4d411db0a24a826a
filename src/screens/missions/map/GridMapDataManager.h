#pragma once

#include "base/Task.h"
#include "missions/state/MissionWithState.h"
#include "screens/missions/map/GridMap.h"

namespace ui {

struct MissionMapNodeInfo;

/// How the nodes of one kind of encounter look, and what a tap on them does.
struct GridNodeDataProvider {
    using GridNodeDataPtr = std::shared_ptr<GridNodeData>;

    /// Null for an encounter that lacks what it should have.
    GridNodeDataPtr (*TryGetGridNodeData)(const missions::MissionWithState& mission,
                                          const missions::NodePtr& node);
    /// Ends once the game has done what it was asked for. With `canGo` the player may go there now.
    /// Null where nothing waits.
    base::Task<> (*OnNodeSelected)(const missions::MissionPtr& mission,
                                   const MissionMapNodeInfo& selected, bool canGo);
};

extern const GridNodeDataProvider FightNodeDataProvider, RewardNodeDataProvider,
    ChoiceNodeDataProvider, NoEncounterNodeDataProvider;

/// Makes what the map of a mission shows, by the types of its encounters.
namespace GridMapDataManager {

/// The mission must have a map. What has no place on it is left out, and an encounter that nobody
/// knows is an empty sign.
std::shared_ptr<GridMapData> BuildGridMapData(const missions::MissionWithState& mission,
                                              bool isPreview);

/// A map that is only looked at leads nowhere.
base::Task<> OnNodeSelected(const missions::MissionPtr& mission, const MissionMapNodeInfo& selected,
                            bool isPreview);

}  // namespace GridMapDataManager
}  // namespace ui
