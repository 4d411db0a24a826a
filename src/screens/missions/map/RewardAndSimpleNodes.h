#pragma once

#include "screens/missions/map/GridNodeBase.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A node whose document draws all that there is to see: where a mission begins, and a choice.
class SimpleGridNode : public GridNodeBase<GridNodeContentElement> {
protected:
    void ShowNode(GridNodeContentElement& data, const GridNodeElementData& node) override;
};

class IconGridNodeData : public GridNodeContentElement {
    UI_PROP(std::string, Icon)  ///< an image key; empty for none
};

/// A node with a sign of its own, in "icon-grid-node__icon".
class IconGridNode : public GridNodeBase<IconGridNodeData> {
protected:
    void Bind() override;
    void ShowNode(IconGridNodeData& data, const GridNodeElementData& node) override;
};

class BrokerageGridNodeData : public GridNodeContentElement {
    // Selected ones were claimed before.
    UI_PROP(BrokerageItemCardDataPtr, Primary)
    UI_PROP(BrokerageItemCardDataPtr, Secondary)
    UI_PROP(bool, IsPremium, false)  ///< it gives more the first time
};

/// What a node gives: one reward in "brokerage-grid__primary" and, where the document has it, the
/// next in "brokerage-grid__secondary". Both are `BrokerageItemCard`s that open no details.
class BrokerageGridNode : public GridNodeBase<BrokerageGridNodeData> {
protected:
    void Bind() override;
    void ShowNode(BrokerageGridNodeData& data, const GridNodeElementData& node) override;
};

}  // namespace ui
