#pragma once

#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// One node of a map: its place, and what is seen there.
class GridNodeData : public ItemVisualElementData {
public:
    using ContentPtr = std::shared_ptr<GridNodeContentElement>;

    UI_PROP(std::string, TemplateKey)    ///< the content's layout document; empty for none
    UI_PROP(ContentPtr, TemplateData)    ///< what that is given. It has the node's state
    UI_PROP(toolkit::Vector2, Position)  ///< of its middle, in units of the map
};

/// The same on all nodes: the player's pin in "grid-node-frame__here", which bobs with its
/// "grid-node-frame__pin", and the badge of the mission's end in "grid-node-frame__exit".
class GridNodeFrame : public VisualElementWithSubscriptionsOf<GridNodeElementData> {
protected:
    void Bind() override;

private:
    Animation _bob{*this};
};

/// Shows a node's content in "grid-node__content-overlay", below its `GridNodeFrame`.
class GridNode : public VisualElementWithSubscriptionsOf<GridNodeData> {
protected:
    void Bind() override;
};

}  // namespace ui
