#pragma once

#include "screens/inventory/InventoryThing.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// The data of a card, which shows a thing or one stack of it.
class InventoryCardData : public ItemVisualElementData {
public:
    InventoryCardData(InventoryThing thing, int64_t amount) : Thing(std::move(thing)) {
        SetAmount(amount);
        SetItemVisualElementNameSpecifier("inventory-card__" + Thing.Unit.BrokerID);
    }

    const InventoryThing Thing;
    UI_PROP(int64_t, Amount)
    UI_PROP(bool, HasCheckbox, false)
    UI_PROP(bool, IsChecked, false)
    UI_PROP(bool, IsEnabled, true)
};
using InventoryCards = std::vector<std::shared_ptr<InventoryCardData>>;

/// The card of a rune or of items, an `InventoryItem`.
class InventoryCard : public VisualElementWithSubscriptionsOf<InventoryCardData> {
protected:
    void Bind() override;
};

/// The card of a special move, a `SpecialMoveButton`.
class InventoryMoveCard : public VisualElementWithSubscriptionsOf<InventoryCardData> {
protected:
    void Bind() override;
};

/// Creates the card that suits the thing, as an instance of its document.
toolkit::ElementPtr MakeInventoryCard(const InventoryThing& thing);

}  // namespace ui
