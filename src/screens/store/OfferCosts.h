#pragma once

#include "ui/widgets/items/Cost.h"

namespace ui {

/// A price of an offer.
struct CostDataForOffers {
    CostData Cost;
    std::string StrikethroughPrice;  ///< the previous price; empty for none
};

/// The prices of an offer. The player chooses one of them.
struct OfferCostData {
    std::optional<CostDataForOffers> PrimaryCost, SecondaryCost;
};

/// A price that also shows the previous one, struck through, in the label
/// "store-cost-anchor__cost-label".
class CostWithAnchor : public Cost {
public:
    void SetAnchorCost(const std::string& price);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Shows an offer's prices in "offer-card-costs__primary" and "offer-card-costs__secondary".
class OfferCardCosts : public VisualElementWithSubscriptions {
public:
    void SetData(const OfferCostData& costs);
    void SetSmall(bool small) { EnableClass("offer-card-costs--small", small); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

}  // namespace ui
