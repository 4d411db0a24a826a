#pragma once

#include "economy/inventory/InventoryState.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/items/GearElement.h"

namespace ui {

/// The card of something in the player's inventory: a gear with its level, or an item with its
/// amount. New data replaces the previous item or gear.
class InventoryItem : public GearElement {
public:
    using ItemPtr = std::shared_ptr<const economy::InventoryItemState>;
    using GearPtr = std::shared_ptr<const heroes::GearWithState>;

    InventoryItem();

    /// Returns null if the card shows a gear.
    const ItemPtr& Item() const { return _item; }
    /// Keeps the amount up to date.
    void SetDataForInventory(ItemPtr item, bool hasNotification = false);
    void SetDataForInventory(GearPtr gear, bool hasNotification = false);

    /// Shows an amount other than the item's own, such as what remains after a sale.
    void SetQuantityTo(int64_t quantity);
    /// Shows a text in place of the amount. An empty text hides the label.
    void SetLabel(const std::string& text);
    /// Shows the picture of the hero that wears the item. An empty key removes it.
    void SetBind(const std::string& heroIcon);

    PressHandler::Callback& ItemPressedCallback = _press.OnClick;
    /// Called with the card when the amount reaches 0.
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
