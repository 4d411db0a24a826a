#pragma once

#include <google/protobuf/struct.pb.h>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/inventory/InventoryTable.h"
#include "economy/services/inventory/common/v1/errors.pb.h"
#include "economy/services/inventory/game/v1/inventory.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace economy {

/// The server refused what the inventory has no room for.
class InventoryFullException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using InventoryFullError = services::inventory::common::v1::InventoryFullError;

    InventoryFullException(const std::string& message, const InventoryFullError& details)
        : CustomException(message), Reason(details.reason()) {}

    InventoryFullError::Reason Reason;
};

/// The player's items and resources. Only the server changes how many there are: it tells all at a
/// login and pushes each change; when an entry has grown, the client asks. Checks and shows costs
/// and rewards that consist of them. Main thread.
class InventoryManager : public platform::Manager,
                         public platform::LoginCallbacks,
                         public IBrokerageEntryTakeVerifier,
                         public IBrokeragePresentationProvider,
                         public IBrokerageEntryPresentableEnricher {
public:
    using ItemPtr = std::shared_ptr<const InventoryItemState>;
    using ResourcePtr = std::shared_ptr<const InventoryResourceState>;
    using Items = std::vector<ItemPtr>;
    using Resources = std::vector<ResourcePtr>;
    using ItemAssets = platform::TypedAssetBehaviorSubject<InventoryItemKind::Asset>::Values;

    // The types of entries: one item or resource, or all of a category, whose ids begin with the
    // entry's id and "/".
    static constexpr const char* ItemBrokerType = "itm";
    static constexpr const char* ResourceBrokerType = "rss";
    static constexpr const char* ItemCategoryOwnedBrokerType = "ico";
    static constexpr const char* ResourceCategoryOwnedBrokerType = "rco";

    explicit InventoryManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // The lists hold what is ready, by ids: now, and whenever one of them has changed. They are
    // never empty: before the first entry nothing comes.
    base::Observable<Items> ObserveItemsAll() const { return _items.ObserveAll(); }
    base::Observable<Items> ObserveItemsPrefix(const std::string& prefix) const {
        return _items.ObservePrefix(prefix);
    }
    base::Observable<ItemPtr> ObserveItem(const std::string& id) const {
        return _items.ObserveOne(id);
    }
    base::Observable<Resources> ObserveResourcesAll() const { return _resources.ObserveAll(); }
    base::Observable<Resources> ObserveResourcesPrefix(const std::string& prefix) const {
        return _resources.ObservePrefix(prefix);
    }
    base::Observable<ResourcePtr> ObserveResource(const std::string& id) const {
        return _resources.ObserveOne(id);
    }

    /// All that anybody has mentioned, ready or not.
    Items AllItems() const { return _items.All(); }
    /// The config of all items.
    base::Observable<ItemAssets> ItemsAsObservable() const { return _itemAssets->AllValues(); }

    // Ready or not; null for what nobody has mentioned and for an entry of another type.
    ItemPtr GetItem(const std::string& id) const { return _items.Find(id); }
    ItemPtr GetItem(const IBrokerageEntry& entry) const;
    ResourcePtr GetResource(const std::string& id) const { return _resources.Find(id); }
    ResourcePtr GetResource(const IBrokerageEntry& entry) const;

    /// `data` tells the server what the item is used on. What the player has changes with the push
    /// that follows.
    base::Task<ExchangeResultPtr> UseItem(std::string id, int64_t quantity,
                                          std::optional<google::protobuf::Struct> data = {});

    Answer CanTake(const IBrokerageEntry& entry) override;
    /// None for categories.
    std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry& entry) override;
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;
    base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) override;

private:
    using InventoryResult = services::inventory::common::v1::InventoryResult;
    /// Asks for an entry when it should have grown.
    struct GrowthWatch {
        base::UtcTime Next;
        base::Subscription Timer;
    };

    template <class Kind>
    void FollowConfig(const platform::TypedAssetBehaviorSubject<typename Kind::Asset>& assets,
                      InventoryTable<Kind>& table);
    void OnPush(const InventoryResult& changes);
    /// What the question of that number has brought.
    void OnGrown(const InventoryResult& changes, int asked);
    /// What every result is followed by.
    void Applied(const InventoryResult& result);

    template <class Kind>
    void WatchGrowth(const InventoryState<Kind>& state);
    void Refresh(const services::inventory::game::v1::InventoryQuery& query);

    const services::inventory::game::v1::InventoryServiceClient _client;
    InventoryTable<InventoryItemKind> _items;
    InventoryTable<InventoryResourceKind> _resources;
    std::optional<platform::TypedAssetBehaviorSubject<InventoryItemKind::Asset>> _itemAssets;
    std::optional<platform::TypedAssetBehaviorSubject<InventoryResourceKind::Asset>>
        _resourceAssets;
    std::map<std::string, GrowthWatch> _growing;  ///< by their watch names
    platform::PlayerFeed _feed{*this, [this] { _growing.clear(); }};
    base::DisposableCollection _subs;
};

}  // namespace economy
