#include "screens/missions/map/RewardAndSimpleNodes.h"

namespace ui {

void SimpleGridNode::ShowNode(GridNodeContentElement&, const GridNodeElementData& node) {
    const bool isCompleted = node.CompleteState() == MapElementComplete::Completed;
    const bool wasCompleted =
        isCompleted || node.CompleteState() == MapElementComplete::PreviouslyCompleted;
    ShowReachability(*this, "grid-node--", node.Reachability());
    EnableClass("grid-node--completed", isCompleted && !node.IsPreview());
    EnableClass("grid-node--previously-completed", wasCompleted && node.IsPreview());
}

}  // namespace ui
