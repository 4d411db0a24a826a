#pragma once

#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A node of a map: its position and content.
class GridNodeData : public ItemVisualElementData {
public:
    using ContentPtr = std::shared_ptr<GridNodeContentElement>;

    UI_PROP(std::string, TemplateKey)    ///< the content's layout document; empty for none
    UI_PROP(ContentPtr, TemplateData)    ///< the content's data, which includes the node's state
    UI_PROP(toolkit::Vector2, Position)  ///< of its center, in map units
};

/// The parts that all nodes have in common: the player's pin in "grid-node-frame__here", whose
/// "grid-node-frame__pin" bobs, and the badge for the end of the mission in
/// "grid-node-frame__exit".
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
