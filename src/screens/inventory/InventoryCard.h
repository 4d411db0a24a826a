#pragma once

#include "screens/inventory/InventoryThing.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// What a card shows of a thing: all of it, or one stack.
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
};
using InventoryCards = std::vector<std::shared_ptr<InventoryCardData>>;

/// An `InventoryItem` with a rune or items.
class InventoryCard : public VisualElementWithSubscriptionsOf<InventoryCardData> {
protected:
    void Bind() override;
};

/// A `SpecialMoveButton` with one of the player's.
class InventoryMoveCard : public VisualElementWithSubscriptionsOf<InventoryCardData> {
protected:
    void Bind() override;
};

/// Either of them, in its document.
toolkit::ElementPtr MakeInventoryCard(const InventoryThing& thing);

}  // namespace ui
