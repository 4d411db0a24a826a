#pragma once

#include "economy/inventory/InventoryState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// An item, and the quantity that the player is about to use. `PendingQuantity` is negative or 0,
/// so that `Q` is the quantity that would be left.
class InventoryItemUseData : public ItemVisualElementData {
public:
    using ItemPtr = std::shared_ptr<const economy::InventoryItemState>;

    InventoryItemUseData() = default;
    /// While `isAtMax` is true, the player can't choose more of the item.
    InventoryItemUseData(ItemPtr item, base::Observable<bool> isAtMax);

    void UpdateComputedProperties() override;
    /// Returns the hit points that the chosen quantity would restore to the hero.
    float HealAmount(const modes::CharacterWithHealth& character) const;
    /// Returns the largest quantity that can be chosen.
    int Max() const;

    const ItemPtr Item;
    const base::Observable<bool> IsAtMax;
    std::function<void()> OnSelectedQuantityChanged;

    UI_PROP(std::string, Image)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, UseDescription)
    UI_PROP(int64_t, Quantity)
    UI_PROP(int32_t, PendingQuantity)
    UI_PROP(int64_t, Q)

private:
    base::Subscription _amount;
};
using InventoryItemUses = std::vector<std::shared_ptr<InventoryItemUseData>>;

/// A card for an `InventoryItemUseData`. The document binds the picture and the texts, and the
/// `MinMaxSelector` in "inventory-use-card__selector" chooses the quantity.
class InventoryItemUseCard : public VisualElementWithEditorConfigSwitch<InventoryItemUseData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(InventoryItemUseData* data) override;
};

class InventoryItemUseGridData : public VisualElementData {
    UI_PROP(InventoryItemUses, InventoryItems)
};

/// Shows a card for each item, in the `ItemGridView` "inventory-item-use-grid__grid".
class InventoryItemUseGrid : public VisualElementWithEditorConfigSwitch<InventoryItemUseGridData> {
protected:
    void Bind() override;
    void OnAttach() override;
    void OnDetach() override;
};

}  // namespace ui
