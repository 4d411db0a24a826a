#pragma once

#include "screens/missions/map/GridNodeBase.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// A node that is drawn entirely by its document: the start of a mission, or a choice.
class SimpleGridNode : public GridNodeBase<GridNodeContentElement> {
protected:
    void ShowNode(GridNodeContentElement& data, const GridNodeElementData& node) override;
};

class IconGridNodeData : public GridNodeContentElement {
    UI_PROP(std::string, Icon)  ///< an image key; empty for none
};

/// A node with an icon in "icon-grid-node__icon".
class IconGridNode : public GridNodeBase<IconGridNodeData> {
protected:
    void Bind() override;
    void ShowNode(IconGridNodeData& data, const GridNodeElementData& node) override;
};

class BrokerageGridNodeData : public GridNodeContentElement {
    // Selected cards have been claimed before.
    UI_PROP(BrokerageItemCardDataPtr, Primary)
    UI_PROP(BrokerageItemCardDataPtr, Secondary)
    UI_PROP(bool, IsPremium, false)  ///< there are extra rewards for the first time
};

/// A node with rewards: one in "brokerage-grid__primary" and, if the document has it, another in
/// "brokerage-grid__secondary". Both are `BrokerageItemCard`s that don't open any details.
class BrokerageGridNode : public GridNodeBase<BrokerageGridNodeData> {
protected:
    void Bind() override;
    void ShowNode(BrokerageGridNodeData& data, const GridNodeElementData& node) override;
};

}  // namespace ui
