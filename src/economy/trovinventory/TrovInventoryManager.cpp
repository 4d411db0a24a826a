/*
 * Keeps the list of inventory tabs in step with the config and pairs items with their sell prices.
 * `Init` starts a subscription that sorts the tabs and passes them to `_tabs`, from which both
 * accessors read; the list is not filled before that. The functions in `TrovInventory` keep no
 * state: the observing ones recompute their result from the latest items and prices.
 */
#include "economy/trovinventory/TrovInventoryManager.h"

#include <algorithm>

#include "base/Operators.h"
#include "economy/trovinventory/XPItems.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace economy {

void TrovInventoryManager::Init() {
    _tabAssets.emplace(*this);
    _subscription = _tabAssets->AllById()
                        .Select([](const auto& assets) {
                            TabList tabs = assets.Entities();
                            // Tabs with the same sort order keep the order in which the config
                            // lists them.
                            std::ranges::stable_sort(
                                tabs, {}, [](const auto& tab) { return tab->sort_order(); });
                            return tabs;
                        })
                        .ForwardTo(_tabs);
}

base::Task<> TrovInventoryManager::Shut() {
    // `_tabs` keeps its last list, so `Tabs` still works afterwards.
    _subscription.End();
    co_return;
}

namespace TrovInventory {

// An item without a category is on no tab, and one whose category is listed by several tabs is on
// each of them.
bool IsOnTab(const InventoryItemState& item, const TrovInventoryManager::Tab& tab) {
    using trov::assets::trovinventory::client::InventoryCategoryPresentable;
    const auto category = item.TryGetPresentable<InventoryCategoryPresentable>();
    return category &&
           std::ranges::find(tab.categories(), category->category()) != tab.categories().end();
}

int32_t InventorySortOrder(const InventoryItemState& item) {
    using zek::assets::presentables::common::presentables::OrderPresentable;
    const auto order = item.TryGetPresentable<OrderPresentable>();
    // Items without an order count as 0, so they come before those with positive values and after
    // those with negative ones.
    return order ? order->order() : 0;
}

ItemWithSellPrice CreateItemWithSellPrice(const InventoryManager::ItemPtr& item,
                                          const GamestoreManager::Prices& prices) {
    const auto price = prices.Find(item->ID());
    // The price must be for an item: an entry of another type is ignored even if its id matches.
    if (!price || price->entry().type() != InventoryManager::ItemBrokerType ||
        !price->has_sell_price()) {
        return {item, std::nullopt};
    }
    return {item, GetSoftCurrency(&price->sell_price(), true)};
}

base::Observable<ItemWithSellPrice> ObserveItemWithPrice(
    const base::Observable<InventoryManager::ItemPtr>& item,
    const base::Observable<GamestoreManager::Prices>& prices) {
    // Emits nothing until both the item and the prices have arrived.
    return base::CombineLatest(CreateItemWithSellPrice, item, prices);
}

base::Observable<std::vector<ItemWithSellPrice>> ObserveItemsWithPrice(
    const base::Observable<InventoryManager::Items>& items,
    const base::Observable<GamestoreManager::Prices>& prices) {
    return base::CombineLatest(
        [](const InventoryManager::Items& all, const GamestoreManager::Prices& now) {
            std::vector<ItemWithSellPrice> priced;
            // Items that can't be sold stay in the list without a price, so its length and order
            // match the inventory's.
            for (const auto& item : all) priced.push_back(CreateItemWithSellPrice(item, now));
            return priced;
        },
        items, prices);
}

}  // namespace TrovInventory
}  // namespace economy
