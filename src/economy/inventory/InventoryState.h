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

/// Items are counted in whole units. A bound that config doesn't name is none.
struct InventoryItemKind {
    using Asset = assets::inventory::client::Item;
    using Record = services::inventory::common::v1::InventoryItem;
    using Quantity = int64_t;
    using Bound = std::optional<int64_t>;
    static const assets::inventory::common::BaseInfo& Info(const Asset& asset) {
        return asset.item().info();
    }
};

/// Resources come in fractions too. A bound that config doesn't name is 0.
struct InventoryResourceKind {
    using Asset = assets::inventory::client::Resource;
    using Record = services::inventory::common::v1::InventoryResource;
    using Quantity = double;
    using Bound = int64_t;
    static const assets::inventory::common::BaseInfo& Info(const Asset& asset) {
        return asset.resource().info();
    }
};

/// One item or resource: what config says of it and how much of it the player has. There is one of
/// each id, which lives as long as the `InventoryManager` and changes in place. Main thread.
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
    /// None while it doesn't grow.
    std::optional<BrokerageGrowth> Growth() const;

    /// What using one gives; empty where there is nothing to use.
    const BrokerageListPtr& Use() const requires std::same_as<Kind, InventoryItemKind> {
        return _use;
    }
    /// Whether it is used on receipt.
    bool AutoUse() const requires std::same_as<Kind, InventoryItemKind> {
        return _asset && _asset->item().auto_use();
    }
    /// The most that one use may take; 0 for any number.
    uint32_t MaxUse() const requires std::same_as<Kind, InventoryItemKind> {
        return _asset ? _asset->item().max_use() : 0;
    }

    /// Itself: now, and with each quantity that the server tells.
    base::Observable<std::shared_ptr<const InventoryState>> Changed() const override;

    /// Null until its config has come.
    const AssetPtr& Asset() const { return _asset; }
    /// Whether both are known, config and quantity. Only then others see it.
    bool IsReady() const { return _asset && _record; }

    // For the inventory.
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

// As the player reads them; empty where the text is missing.
std::string Name(const Presentable& presentable);
std::string Description(const Presentable& presentable);

}  // namespace economy::assets::inventory::client
