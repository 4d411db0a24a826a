/*
 * Adds up what the chosen units would bring and draws the result as small reward cards. `Add` and
 * `Remove` change the aggregation under the unit's model ID, and the subscription to it refreshes
 * `_entries` and the cards. Without a presentation manager there is no aggregation, and both calls
 * do nothing.
 */
#include "screens/inventory/InventorySellPriceRenderer.h"

#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

InventorySellPriceRenderer::InventorySellPriceRenderer(toolkit::Element& container) {
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) return;
    _proceeds.emplace(*presentations);
    _showing = _proceeds->PresentationEntries().Subscribe([this, &container](const auto& entries) {
        _entries = entries.value_or(economy::PresentationEntries());
        // An amount of 0 gets no card, and `Entries` leaves it out as well.
        std::erase_if(_entries, [](const auto& entry) { return entry->Quantity == 0; });
        ShowRewards(&container, _entries, true, ItemCardSize::Small);
    });
}

void InventorySellPriceRenderer::Add(const InventoryUnit& unit,
                                     const economy::GamestoreManager::PricePtr& price,
                                     const base::Observable<double>& amount) {
    if (!_proceeds || !price) return;
    // The inner pointer points at the sell price but shares ownership of the whole `price`, which
    // therefore lives as long as the list holds it.
    _proceeds->AddListWithID(unit.ModelId,
                             std::make_shared<economy::BrokerageListAsset>(
                                 std::shared_ptr<const economy::BrokerageListAsset::Message>(
                                     price, &price->sell_price())),
                             unit.PriceContext, amount);
}

void InventorySellPriceRenderer::Remove(const InventoryUnit& unit) {
    if (_proceeds) _proceeds->RemoveByID(unit.ModelId);
}

}  // namespace ui
