/*
 * Writes an offer's prices into its cost elements. OfferCardCosts passes the current prices to
 * both elements and the previous price only to the primary one, which is a CostWithAnchor. Either
 * element may be absent from the document.
 */
#include "screens/store/OfferCosts.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void CostWithAnchor::SetAnchorCost(const std::string& price) {
    // An empty price removes the class again, so an element can be refilled with an offer that has
    // no previous price.
    EnableClass("store-cost--has-anchor-cost", !price.empty());
    WriteText(*this, "store-cost-anchor__cost-label", price);
}

void CostWithAnchor::DeclareAttributes(toolkit::Attributes& attributes) const {
    Cost::DeclareAttributes(attributes);
    attributes.Add("anchor-cost", &CostWithAnchor::SetAnchorCost);
}

void OfferCardCosts::SetData(const OfferCostData& costs) {
    // Drops the struck-through price and keeps a missing price missing, rather than turning it
    // into an empty CostData.
    const auto costOf = [](const std::optional<CostDataForOffers>& price) {
        return price ? std::optional(price->Cost) : std::nullopt;
    };
    if (auto* const primary =
            TryQFromInstance<CostWithAnchor>(*this, "offer-card-costs__primary")) {
        primary->SetAnchorCost(costs.PrimaryCost ? costs.PrimaryCost->StrikethroughPrice : "");
        primary->SetData(costOf(costs.PrimaryCost));
    }
    if (auto* const secondary = TryQFromInstance<Cost>(*this, "offer-card-costs__secondary")) {
        secondary->SetData(costOf(costs.SecondaryCost));
        // A price can exist and still have no text, so the text is checked too.
        SetVisible(secondary, costs.SecondaryCost && !costs.SecondaryCost->Cost.Cost.empty());
    }
}

void OfferCardCosts::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("small", &OfferCardCosts::SetSmall);
}

}  // namespace ui
