#pragma once

#include "missions/state/NodeWithState.h"
#include "ui/foundation/items/ItemVisualElementData.h"

/// What stands on a mission's map, as its elements show it.
namespace ui {

using missions::MapElementComplete;
using missions::MapElementReachability;

class GridElementData : public ItemVisualElementData {
    UI_PROP(std::string, ID)
    UI_PROP(MapElementReachability, Reachability)
    UI_PROP(MapElementComplete, CompleteState)
    UI_PROP(float, Zoom, 1)
    UI_PROP(bool, IsPreview, false)  ///< the map is only looked at, beside a run
};

/// A node's state. Where there is no mission, as on a trial's ladder, its owner sets all of it.
class GridNodeElementData : public GridElementData {
public:
    const missions::NodePtr& Node() const { return Node_; }
    /// Follows the node from now on. None leaves all as it is.
    void SetNode(missions::NodePtr node);

    UI_PROP(bool, IsHere, false)  ///< the player stands on it
    UI_PROP(bool, IsExit, false)  ///< the mission ends behind it
    UI_FIELD(missions::NodePtr, Node)

private:
    base::Subscription _changes;
};
using GridNodeElementDataPtr = std::shared_ptr<GridNodeElementData>;

/// What the document of a node's content is given. Each change of the node's state is told as one
/// of "NodeElement".
class GridNodeContentElement : public ItemVisualElementData {
public:
    GridNodeContentElement() { SetNodeElement(nullptr); }

    /// Never null.
    const GridNodeElementDataPtr& NodeElement() const { return NodeElement_; }
    /// None is a node that can't be reached.
    void SetNodeElement(GridNodeElementDataPtr node);

    UI_FIELD(GridNodeElementDataPtr, NodeElement)

private:
    base::Subscription _changes;
};

}  // namespace ui
