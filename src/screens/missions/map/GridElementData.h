#pragma once

#include "missions/state/NodeWithState.h"
#include "ui/foundation/items/ItemVisualElementData.h"

/// The state of the elements on a mission's map.
namespace ui {

using missions::MapElementComplete;
using missions::MapElementReachability;

class GridElementData : public ItemVisualElementData {
    UI_PROP(std::string, ID)
    UI_PROP(MapElementReachability, Reachability)
    UI_PROP(MapElementComplete, CompleteState)
    UI_PROP(float, Zoom, 1)
    UI_PROP(bool, IsPreview, false)  ///< the map is only viewed, not played
};

/// The state of a node. Where there is no mission, as on a trial's ladder, the owner sets all
/// properties.
class GridNodeElementData : public GridElementData {
public:
    const missions::NodePtr& Node() const { return Node_; }
    /// Keeps the state up to date with the node. If `node` is null, the state stays as it is.
    void SetNode(missions::NodePtr node);

    UI_PROP(bool, IsHere, false)  ///< the player is on this node
    UI_PROP(bool, IsExit, false)  ///< the mission ends after this node
    UI_FIELD(missions::NodePtr, Node)

private:
    base::Subscription _changes;
};
using GridNodeElementDataPtr = std::shared_ptr<GridNodeElementData>;

/// Base class of the data for a node's content. Each change of the node's state is reported as a
/// change of "NodeElement".
class GridNodeContentElement : public ItemVisualElementData {
public:
    GridNodeContentElement() { SetNodeElement(nullptr); }

    /// Never null.
    const GridNodeElementDataPtr& NodeElement() const { return NodeElement_; }
    /// Null stands for a node that can't be reached.
    void SetNodeElement(GridNodeElementDataPtr node);

    UI_FIELD(GridNodeElementDataPtr, NodeElement)

private:
    base::Subscription _changes;
};

}  // namespace ui
