/*
 * Copies a mission node's state into bindable properties, and makes the data of the node's content
 * report each change of them.
 */
#include "screens/missions/map/GridElementData.h"

namespace ui {

void GridNodeElementData::SetNode(missions::NodePtr node) {
    if (!SetAndNotify(Node_, std::move(node), "Node")) return;
    // The old subscription ends even for null, so that a former node can't overwrite the state
    // that stays.
    _changes.End();
    if (!Node_) return;
    // The ID and the exit flag are read once per node; the subscription below updates the rest.
    SetID(Node_->ID());
    SetIsExit(Node_->IsConnectedToExit());
    _changes = Node_->Changed().Subscribe([this](const missions::NodePtr& now) {
        // After a lost fight the player stays on the node and can try again.
        const bool isNext = now->IsHere() && now->Complete() != MapElementComplete::Completed;
        SetReachability(isNext ? MapElementReachability::Choosable : now->Reachability());
        SetCompleteState(now->Complete());
        SetIsHere(now->IsHere());
    });
}

void GridNodeContentElement::SetNodeElement(GridNodeElementDataPtr node) {
    if (!node) node = std::make_shared<GridNodeElementData>();
    if (!SetAndNotify(NodeElement_, std::move(node), "NodeElement")) return;
    _changes = NodeElement_->OnPropertyChanged([this](auto&, auto) { Notify("NodeElement"); });
}

}  // namespace ui
