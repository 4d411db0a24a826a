#pragma once

#include "economy/gamestore/GamestoreManager.h"
#include "economy/offers/Offers.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

/// A button of the purchase modals.
struct PricingButtonData {
    StandardButtonStyle Style = StandardButtonStyle::Primary;
    std::string Label;
    /// If set, called instead of the modal's purchase callback.
    std::function<void()> Callback = {};
    std::optional<ui::CostData> CostData = {};  ///< empty for a button without a price
    economy::PricingPtr OfferPricing = {};
    economy::GamestoreManager::PricePtr GameStorePrice = {};
    std::string Icon = {};  ///< only for buttons without a price
};
using PricingButtons = std::vector<PricingButtonData>;

inline StandardButton* AddPricingButton(StandardButtonRow& row, const PricingButtonData& button,
                                        std::function<void()> press) {
    if (button.CostData) {
        return row.AddCostButton(button.Style, button.Label, std::move(press), button.CostData);
    }
    return row.AddButton(button.Style, button.Label, std::move(press), StandardButtonRow::Medium,
                         true, "", button.Icon);
}

}  // namespace ui
