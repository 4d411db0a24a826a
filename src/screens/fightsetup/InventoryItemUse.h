#pragma once

#include "economy/inventory/InventoryState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// An item, and how many of it the player is about to use. Those count below 0, so that `Q` is what
/// would be left.
class InventoryItemUseData : public ItemVisualElementData {
public:
    using ItemPtr = std::shared_ptr<const economy::InventoryItemState>;

    InventoryItemUseData() = default;
    /// While `isAtMax` says so, no more can be chosen.
    InventoryItemUseData(ItemPtr item, base::Observable<bool> isAtMax);

    void UpdateComputedProperties() override;
    /// The hit points that the chosen ones give the hero.
    float HealAmount(const modes::CharacterWithHealth& character) const;
    /// The most that can be chosen.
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

/// Its document binds picture and texts; the `MinMaxSelector` of "inventory-use-card__selector"
/// chooses how many.
class InventoryItemUseCard : public VisualElementWithEditorConfigSwitch<InventoryItemUseData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(InventoryItemUseData* data) override;
};

class InventoryItemUseGridData : public VisualElementData {
    UI_PROP(InventoryItemUses, InventoryItems)
};

/// A card for each item, in the `ItemGridView` "inventory-item-use-grid__grid".
class InventoryItemUseGrid : public VisualElementWithEditorConfigSwitch<InventoryItemUseGridData> {
protected:
    void Bind() override;
    void OnAttach() override;
    void OnDetach() override;
};

}  // namespace ui
