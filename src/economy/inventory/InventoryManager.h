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

/// Thrown when the server refuses an operation because the inventory has no room for its result.
class InventoryFullException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using InventoryFullError = services::inventory::common::v1::InventoryFullError;

    InventoryFullException(const std::string& message, const InventoryFullError& details)
        : CustomException(message), Reason(details.reason()) {}

    InventoryFullError::Reason Reason;
};

/// Manages the player's items and resources. Only the server changes their quantities: it sends all
/// of them at login and pushes each change. If a quantity grows by itself, the client asks for it
/// whenever it should have grown. Also checks and presents costs and rewards that consist of items
/// and resources. Main thread only.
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

    // Types of brokerage entries. The first two stand for a single item or resource, the others for
    // everything in a category, that is, all ids that begin with the entry's id and "/".
    static constexpr const char* ItemBrokerType = "itm";
    static constexpr const char* ResourceBrokerType = "rss";
    static constexpr const char* ItemCategoryOwnedBrokerType = "ico";
    static constexpr const char* ResourceCategoryOwnedBrokerType = "rco";

    explicit InventoryManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // These streams emit entries that are ready, sorted by id: now, and whenever one of them
    // changes. They never emit an empty list or null; nothing is emitted before the first entry is
    // ready.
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

    /// Returns all items known from the config or the server, ready or not.
    Items AllItems() const { return _items.All(); }
    /// The config of all items.
    base::Observable<ItemAssets> ItemsAsObservable() const { return _itemAssets->AllValues(); }

    // The following return entries whether they are ready or not, and null if the id is unknown or
    // the brokerage entry has another type.
    ItemPtr GetItem(const std::string& id) const { return _items.Find(id); }
    ItemPtr GetItem(const IBrokerageEntry& entry) const;
    ResourcePtr GetResource(const std::string& id) const { return _resources.Find(id); }
    ResourcePtr GetResource(const IBrokerageEntry& entry) const;

    /// `data` tells the server what the item is used on. The player's quantities change with the
    /// push that follows, not with the result.
    base::Task<ExchangeResultPtr> UseItem(std::string id, int64_t quantity,
                                          std::optional<google::protobuf::Struct> data = {});

    Answer CanTake(const IBrokerageEntry& entry) override;
    /// Returns nullopt for categories.
    std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry& entry) override;
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;
    base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) override;

private:
    using InventoryResult = services::inventory::common::v1::InventoryResult;
    /// A timer that fetches an entry when it should have grown.
    struct GrowthWatch {
        base::UtcTime Next;
        base::Subscription Timer;
    };

    template <class Kind>
    void FollowConfig(const platform::TypedAssetBehaviorSubject<typename Kind::Asset>& assets,
                      InventoryTable<Kind>& table);
    void OnPush(const InventoryResult& changes);
    /// Applies the response to a request for grown entries. `asked` is the number of the request;
    /// entries for which a newer push has arrived are skipped.
    void OnGrown(const InventoryResult& changes, int asked);
    /// Updates the growth timers and publishes the changes. Called after each result.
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
    std::map<std::string, GrowthWatch> _growing;  ///< by watch name
    platform::PlayerFeed _feed{*this, [this] { _growing.clear(); }};
    base::DisposableCollection _subs;
};

}  // namespace economy
