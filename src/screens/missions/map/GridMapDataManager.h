#pragma once

#include "base/Task.h"
#include "missions/state/MissionWithState.h"
#include "screens/missions/map/GridMap.h"

namespace ui {

struct MissionMapNodeInfo;

/// Defines how nodes with one kind of encounter look, and how they react to a tap.
struct GridNodeDataProvider {
    using GridNodeDataPtr = std::shared_ptr<GridNodeData>;

    /// Returns null if the encounter lacks required data.
    GridNodeDataPtr (*TryGetGridNodeData)(const missions::MissionWithState& mission,
                                          const missions::NodePtr& node);
    /// Handles a tap on the node. `canGo` tells whether the player can go there now. The task ends
    /// once the game has carried out the request. Null if a tap does nothing.
    base::Task<> (*OnNodeSelected)(const missions::MissionPtr& mission,
                                   const MissionMapNodeInfo& selected, bool canGo);
};

extern const GridNodeDataProvider FightNodeDataProvider, RewardNodeDataProvider,
    ChoiceNodeDataProvider, NoEncounterNodeDataProvider;

/// Creates the data of a mission's map, according to the types of its encounters.
namespace GridMapDataManager {

/// The mission must have a map. Nodes outside of the map are omitted, and unknown encounters are
/// shown as an empty sign.
std::shared_ptr<GridMapData> BuildGridMapData(const missions::MissionWithState& mission,
                                              bool isPreview);

/// In a preview the player can't go to any node.
base::Task<> OnNodeSelected(const missions::MissionPtr& mission, const MissionMapNodeInfo& selected,
                            bool isPreview);

}  // namespace GridMapDataManager
}  // namespace ui
