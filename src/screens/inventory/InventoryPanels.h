#pragma once

#include "screens/inventory/InventoryPanel.h"

namespace ui {

/// Shows power-ups, or materials that upgrade heroes and runes, depending on its data's category.
class ConsumableUpgradeInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;

private:
    bool IsPowerUps() const { return PanelData().Category == InventoryUnitCategory::Consumable; }
};

/// Shows runes.
class GearInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;
};

/// Shows special moves, and describes the selected one in a `SpecialMoveDetailsPanel` and in
/// "special-inventory-panel__special-moves-details-panel".
class SpecialInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;
    void Press(const InventoryCardData& card) override;
    /// Moves that a hero has equipped can't be sold in bulk.
    bool MayBeChosen(const InventoryThing& thing) const override {
        return !thing.IsWorn() && InventoryPanel::MayBeChosen(thing);
    }
    void OnListed() override;
    void Bind() override;

private:
    void ShowMove(const InventoryThing& move);

    std::string _shown;  // ID of the described move
};

}  // namespace ui
