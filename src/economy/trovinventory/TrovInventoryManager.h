#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "trov/assets/trovinventory/client/trovinventory.pb.h"

namespace economy {

/// Provides the tabs of the inventory screen, each of which shows the items of some categories.
class TrovInventoryManager : public platform::Manager {
public:
    using Tab = trov::assets::trovinventory::client::Tab;
    using TabList = std::vector<std::shared_ptr<const Tab>>;

    explicit TrovInventoryManager(platform::Root& root) : Manager(root, "trovinventory") {}
    void Init() override;
    base::Task<> Shut() override;

    /// The tabs in the order in which they are shown.
    TabList Tabs() const { return _tabs.Value(); }
    base::Observable<TabList> TabsAsObservable() const { return _tabs; }

private:
    const base::BehaviorSubject<TabList> _tabs;
    std::optional<platform::TypedAssetBehaviorSubject<Tab>> _tabAssets;
    base::Subscription _subscription;
};

namespace TrovInventory {

bool IsOnTab(const InventoryItemState& item, const TrovInventoryManager::Tab& tab);
/// The item's position within a tab; lower values come first.
int32_t InventorySortOrder(const InventoryItemState& item);

struct ItemWithSellPrice {
    InventoryManager::ItemPtr Item;
    /// The price of one unit in soft currency, or nullopt if it can't be sold for soft currency
    /// alone.
    std::optional<int64_t> SellPrice;
};

ItemWithSellPrice CreateItemWithSellPrice(const InventoryManager::ItemPtr& item,
                                          const GamestoreManager::Prices& prices);
base::Observable<ItemWithSellPrice> ObserveItemWithPrice(
    const base::Observable<InventoryManager::ItemPtr>& item,
    const base::Observable<GamestoreManager::Prices>& prices);
base::Observable<std::vector<ItemWithSellPrice>> ObserveItemsWithPrice(
    const base::Observable<InventoryManager::Items>& items,
    const base::Observable<GamestoreManager::Prices>& prices);

}  // namespace TrovInventory
}  // namespace economy
