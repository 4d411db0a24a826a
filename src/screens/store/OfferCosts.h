#pragma once

#include "ui/widgets/items/Cost.h"

namespace ui {

/// One price of an offer.
struct CostDataForOffers {
    CostData Cost;
    std::string StrikethroughPrice;  ///< what was asked for earlier; empty for none
};

/// What an offer costs. The player pays one of the prices.
struct OfferCostData {
    std::optional<CostDataForOffers> PrimaryCost, SecondaryCost;
};

/// A price with an earlier one, struck out, in the label "store-cost-anchor__cost-label".
class CostWithAnchor : public Cost {
public:
    void SetAnchorCost(const std::string& price);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// An offer's prices, in "offer-card-costs__primary" and "offer-card-costs__secondary".
class OfferCardCosts : public VisualElementWithSubscriptions {
public:
    void SetData(const OfferCostData& costs);
    void SetSmall(bool small) { EnableClass("offer-card-costs--small", small); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

}  // namespace ui
