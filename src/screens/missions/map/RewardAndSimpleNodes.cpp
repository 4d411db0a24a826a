/*
 * Draws the map nodes that consist of a plain document, an icon or reward cards. The `Bind`
 * methods connect data properties to child elements, and the `ShowNode` overrides translate the
 * state of the grid node into style classes. Simple and reward nodes share `ShowCompletion`, while
 * icon nodes show only their reachability. A reward node also refreshes its state when its primary
 * card changes, because that card tells whether the reward was claimed.
 */
#include "screens/missions/map/RewardAndSimpleNodes.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"

namespace ui {

/// A preview doesn't distinguish between the current run and earlier ones.
static void ShowCompletion(toolkit::Element& content, const GridNodeElementData& node,
                           bool wasClaimed = false) {
    const bool isCompleted = node.CompleteState() == MapElementComplete::Completed;
    const bool wasCompleted =
        isCompleted || node.CompleteState() == MapElementComplete::PreviouslyCompleted;
    // A completed node gets the first class on the live map but the second in a preview. A node
    // completed in an earlier run gets the second in a preview, and on the live map only if
    // `wasClaimed` is set.
    content.EnableClass("grid-node--completed", isCompleted && !node.IsPreview());
    content.EnableClass("grid-node--previously-completed",
                        wasClaimed || (wasCompleted && node.IsPreview()));
}

void SimpleGridNode::ShowNode(GridNodeContentElement&, const GridNodeElementData& node) {
    ShowReachability("grid-node--", node.Reachability());
    ShowCompletion(*this, node);
}

void IconGridNode::Bind() {
    auto& icon = MustQ<AsyncImage>(*this, "icon-grid-node__icon");
    RegisterPropertyChangeCallback(
        "Icon", [&icon](IconGridNodeData& data) { icon.SetImageKey(data.Icon()); });
    GridNodeBase::Bind();
}

void IconGridNode::ShowNode(IconGridNodeData&, const GridNodeElementData& node) {
    ShowReachability("grid-node--", node.Reachability());
}

void BrokerageGridNode::Bind() {
    const auto show = [](BrokerageItemCard& card, const BrokerageItemCardDataPtr& reward) {
        if (reward) {
            // These settings are made before the card receives the data, so that it has them from
            // its first display. A null reward skips them and is passed on as the data source.
            reward->SuppressDetailsModal = true;
            reward->QuantityNumberFormatter = StringUtils::FormatNumberAbbreviated;
        }
        card.SetDataSource(reward);
    };
    auto& primary = MustQFromInstance<BrokerageItemCard>(*this, "brokerage-grid__primary");
    RegisterPropertyChangeCallback("Primary", [this, show, &primary](BrokerageGridNodeData& data) {
        show(primary, data.Primary());
        // The claimed state comes from the primary card, which may arrive after the node was first
        // shown, so the classes are worked out again. `NodeElement()` must be set by then.
        ShowNode(data, *data.NodeElement());
    });
    // The secondary card is optional: a document without it registers no callback and ignores that
    // property.
    if (auto* const secondary =
            TryQFromInstance<BrokerageItemCard>(*this, "brokerage-grid__secondary")) {
        RegisterPropertyChangeCallback("Secondary", [show, secondary](BrokerageGridNodeData& data) {
            show(*secondary, data.Secondary());
        });
    }
    RegisterPropertyChangeCallback("IsPremium", [this](BrokerageGridNodeData& data) {
        EnableClass("grid-node--premium", data.IsPremium());
    });
    GridNodeBase::Bind();
}

void BrokerageGridNode::ShowNode(BrokerageGridNodeData& data, const GridNodeElementData& node) {
    ShowReachability("grid-node--", node.Reachability());
    // `Primary` may be null, for instance while the cards are loading; the node then counts as not
    // claimed.
    ShowCompletion(*this, node, data.Primary() && data.Primary()->IsItemSelected());
}

}  // namespace ui
