#pragma once

#include "economy/brokerage/BrokeragePresentationAggregation.h"
#include "ui/core/utils/InventoryUnits.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Shows in an element, which owns it, what a sale brings: one card for each kind of goods,
/// whatever is sold.
class InventorySellPriceRenderer {
public:
    explicit InventorySellPriceRenderer(toolkit::Element& container);

    /// `price` is for one of them.
    void Add(const InventoryUnit& unit, const economy::GamestoreManager::PricePtr& price,
             const base::Observable<double>& amount);
    void Remove(const InventoryUnit& unit);
    /// What is on show.
    const economy::PresentationEntries& Entries() const { return _entries; }

private:
    std::optional<economy::BrokeragePresentationAggregation> _proceeds;
    economy::PresentationEntries _entries;
    base::Subscription _showing;
};

}  // namespace ui
