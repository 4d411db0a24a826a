/*
 * Reads the texts, limits and growth of an item or resource from two parts that arrive separately:
 * the config asset and the server's record. Until the part that it needs is there, a getter
 * returns an empty value. `Kind` supplies what differs between items and resources.
 */
#include "economy/inventory/InventoryState.h"

namespace economy {

template <class Kind>
std::string InventoryState<Kind>::Name() const {
    return _asset ? assets::inventory::client::Name(_asset->presentable()) : "";
}

template <class Kind>
std::string InventoryState<Kind>::Description() const {
    return _asset ? assets::inventory::client::Description(_asset->presentable()) : "";
}

template <class Kind>
std::string InventoryState<Kind>::Icon() const {
    return _asset ? _asset->presentable().icon() : "";
}

// The empty braces build whatever `Bound` is, nullopt or 0. For items, a limit of 0 in the config
// therefore stays distinct from a missing one.
template <class Kind>
typename Kind::Bound InventoryState<Kind>::Min() const {
    if (!_asset || !Kind::Info(*_asset).limits().has_min()) return {};
    return WholeQuantity64(Kind::Info(*_asset).limits().min().number_value());
}

template <class Kind>
typename Kind::Bound InventoryState<Kind>::Max() const {
    if (!_asset || !Kind::Info(*_asset).limits().has_max()) return {};
    return WholeQuantity64(Kind::Info(*_asset).limits().max().number_value());
}

template <class Kind>
std::optional<BrokerageGrowth> InventoryState<Kind>::Growth() const {
    if (!_record || !_record->growth().has_next()) return std::nullopt;
    const auto& growth = _record->growth();
    // An amount of 0 is read as 1, so growth with a next time but no amount adds one unit, while
    // an amount of 5 stays 5.
    return BrokerageGrowth{base::ToUtcTime(growth.next()),
                           growth.amount() == 0 ? 1 : growth.amount()};
}

template <class Kind>
base::Observable<std::shared_ptr<const InventoryState<Kind>>> InventoryState<Kind>::Changed()
    const {
    // Holds the object weakly, so that a subscription stored in its own subject doesn't keep it
    // alive.
    return _quantity.Select([weak = this->weak_from_this()](auto) { return weak.lock(); })
        .WhereNotNull();
}

template <class Kind>
void InventoryState<Kind>::OnAsset(AssetPtr asset) {
    _asset = std::move(asset);
    if constexpr (std::same_as<Kind, InventoryItemKind>) {
        // The list shares ownership of the whole asset but points at the `use` message inside it,
        // so the message stays valid even after a newer asset replaces this one.
        _use = std::make_shared<const BrokerageListAsset>(
            std::shared_ptr<const BrokerageListAsset::Message>(_asset, &_asset->item().use()));
    }
}

template <class Kind>
const platform::WithPresentablesContainer::PresentablesContainer*
InventoryState<Kind>::PresentablesContainerFrom() const {
    // The pointer leads into the current asset, so it mustn't be kept beyond the next `OnAsset`.
    return _asset && _asset->has_presentables() ? &_asset->presentables() : nullptr;
}

// The member templates are defined only in this source file, so a new kind needs its own
// instantiation here.
template class InventoryState<InventoryItemKind>;
template class InventoryState<InventoryResourceKind>;

}  // namespace economy

namespace economy::assets::inventory::client {

std::string Name(const Presentable& presentable) {
    return presentable.name_localized().translated();
}

std::string Description(const Presentable& presentable) {
    return presentable.description_localized().translated();
}

}  // namespace economy::assets::inventory::client
