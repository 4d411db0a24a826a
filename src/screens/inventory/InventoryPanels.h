#pragma once

#include "screens/inventory/InventoryPanel.h"

namespace ui {

/// Power-ups, or what heroes and runes grow by: the data say which.
class ConsumableUpgradeInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;

private:
    bool IsPowerUps() const { return PanelData().Category == InventoryUnitCategory::Consumable; }
};

/// Runes.
class GearInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;
};

/// Special moves, and beside them the chosen one in words, in a `SpecialMoveDetailsPanel` and
/// "special-inventory-panel__special-moves-details-panel".
class SpecialInventoryPanel : public InventoryPanel {
protected:
    std::span<const InventoryOrder> Orders() const override;
    std::vector<QuickFilter> QuickFilters() const override;
    void OfferFilters(FilterDrawerData& drawer) override;
    void ShowOverflow(InventoryFooter& footer, int count) override;
    void Press(const InventoryCardData& card) override;
    /// Those that a hero wears aren't sold among many.
    bool MayBeChosen(const InventoryThing& thing) const override {
        return !thing.IsWorn() && InventoryPanel::MayBeChosen(thing);
    }
    void OnListed() override;
    void Bind() override;

private:
    void ShowMove(const InventoryThing& move);

    std::string _shown;  // the id of the move in words
};

}  // namespace ui
