#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/Observable.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/services/inventory/common/v1/inventory.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/statestore/WithChanges.h"

namespace economy {

/// Items are counted in whole units. A limit that is missing from the config is nullopt.
struct InventoryItemKind {
    using Asset = assets::inventory::client::Item;
    using Record = services::inventory::common::v1::InventoryItem;
    using Quantity = int64_t;
    using Bound = std::optional<int64_t>;
    static const assets::inventory::common::BaseInfo& Info(const Asset& asset) {
        return asset.item().info();
    }
};

/// Resources can have fractional quantities. A limit that is missing from the config is 0.
struct InventoryResourceKind {
    using Asset = assets::inventory::client::Resource;
    using Record = services::inventory::common::v1::InventoryResource;
    using Quantity = double;
    using Bound = int64_t;
    static const assets::inventory::common::BaseInfo& Info(const Asset& asset) {
        return asset.resource().info();
    }
};

/// An item or a resource, with its config and the quantity that the player has. There is one object
/// for each id, which lives as long as the `InventoryManager` and is updated in place. Main thread
/// only.
template <class Kind>
class InventoryState : public platform::WithPresentablesContainer,
                       public platform::INameDescriptionIcon,
                       public platform::IWithChanges<InventoryState<Kind>>,
                       public std::enable_shared_from_this<InventoryState<Kind>> {
public:
    using AssetPtr = std::shared_ptr<const typename Kind::Asset>;
    using Record = typename Kind::Record;

    explicit InventoryState(std::string id) : _id(std::move(id)) {}

    const std::string& ID() const { return _id; }
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;

    typename Kind::Quantity Quantity() const { return _record ? _record->quantity() : 0; }
    base::Observable<typename Kind::Quantity> QuantityAsObservable() const { return _quantity; }
    typename Kind::Bound Min() const;
    typename Kind::Bound Max() const;
    /// Returns nullopt unless the quantity grows by itself.
    std::optional<BrokerageGrowth> Growth() const;

    /// What the player gets for using one unit. Empty if the item can't be used.
    const BrokerageListPtr& Use() const requires std::same_as<Kind, InventoryItemKind> {
        return _use;
    }
    /// Returns true if the item is used automatically when the player receives it.
    bool AutoUse() const requires std::same_as<Kind, InventoryItemKind> {
        return _asset && _asset->item().auto_use();
    }
    /// The maximum quantity for one use, or 0 if there is no limit.
    uint32_t MaxUse() const requires std::same_as<Kind, InventoryItemKind> {
        return _asset ? _asset->item().max_use() : 0;
    }

    /// Emits this object: now, and whenever the server reports its quantity.
    base::Observable<std::shared_ptr<const InventoryState>> Changed() const override;

    /// Null until the config has been loaded.
    const AssetPtr& Asset() const { return _asset; }
    /// Returns true if both the config and the quantity are known. Observers only see ready
    /// objects.
    bool IsReady() const { return _asset && _record; }

    // Called by the inventory.
    void OnAsset(AssetPtr asset);
    void OnRecord(Record record) { _record = std::move(record); }
    void PublishQuantity() const { _quantity.OnNext(Quantity()); }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::string _id;
    AssetPtr _asset;
    BrokerageListPtr _use = std::make_shared<const BrokerageList>();
    std::optional<Record> _record;
    const base::BehaviorSubject<typename Kind::Quantity> _quantity;
};

using InventoryItemState = InventoryState<InventoryItemKind>;
using InventoryResourceState = InventoryState<InventoryResourceKind>;

extern template class InventoryState<InventoryItemKind>;
extern template class InventoryState<InventoryResourceKind>;

}  // namespace economy

namespace economy::assets::inventory::client {

// The localized texts; empty if missing.
std::string Name(const Presentable& presentable);
std::string Description(const Presentable& presentable);

}  // namespace economy::assets::inventory::client
