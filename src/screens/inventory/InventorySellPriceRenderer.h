#pragma once

#include "economy/brokerage/BrokeragePresentationAggregation.h"
#include "ui/core/utils/InventoryUnits.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Shows the proceeds of a sale in an element, with a single card for each kind of goods, however
/// many things are sold. The element must outlive the renderer.
class InventorySellPriceRenderer {
public:
    explicit InventorySellPriceRenderer(toolkit::Element& container);

    /// `price` is the price of a single unit.
    void Add(const InventoryUnit& unit, const economy::GamestoreManager::PricePtr& price,
             const base::Observable<double>& amount);
    void Remove(const InventoryUnit& unit);
    /// Returns the entries on show.
    const economy::PresentationEntries& Entries() const { return _entries; }

private:
    std::optional<economy::BrokeragePresentationAggregation> _proceeds;
    economy::PresentationEntries _entries;
    base::Subscription _showing;
};

}  // namespace ui
