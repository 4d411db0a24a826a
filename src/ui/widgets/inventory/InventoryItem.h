#pragma once

#include "economy/inventory/InventoryState.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/items/GearElement.h"

namespace ui {

/// The card of one thing that the player has: a gear with its level, or an item with its amount. It
/// shows what it was given last.
class InventoryItem : public GearElement {
public:
    using ItemPtr = std::shared_ptr<const economy::InventoryItemState>;
    using GearPtr = std::shared_ptr<const heroes::GearWithState>;

    InventoryItem();

    /// None where it shows a gear.
    const ItemPtr& Item() const { return _item; }
    /// Follows the item's amount.
    void SetDataForInventory(ItemPtr item, bool hasNotification = false);
    void SetDataForInventory(GearPtr gear, bool hasNotification = false);

    /// An amount that the item doesn't have: what is left of it after a sale, say.
    void SetQuantityTo(int64_t quantity);
    /// In the amount's place; nothing is seen of it without a text.
    void SetLabel(const std::string& text);
    /// The picture of the hero who wears it; none for an empty key.
    void SetBind(const std::string& heroIcon);

    PressHandler::Callback& ItemPressedCallback = _press.OnClick;
    /// With the card, when the last one has gone.
    std::function<void(InventoryItem&)> OnItemQuantityReachedZero;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    void FollowQuantity();

    ItemPtr _item;
    base::Subscription _quantity;
    PressHandler _press;
};

}  // namespace ui
