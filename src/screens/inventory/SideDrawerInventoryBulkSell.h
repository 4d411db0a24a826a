#pragma once

#include "screens/inventory/InventorySellPriceRenderer.h"
#include "screens/inventory/InventoryThing.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

class StandardButtonData;

struct SideDrawerInventoryBulkSellData : SideDrawerBaseData {
    explicit SideDrawerInventoryBulkSellData(
        std::vector<InventoryUnitSelection> selections = {},
        std::function<void(const InventoryUnit&)> onSelectionRemoved = {},
        std::function<void()> exitRequested = {});

    std::vector<InventoryUnitSelection> InventoryUnitSelections;
    /// The player doesn't want to sell this one after all.
    std::function<void(const InventoryUnit&)> OnSelectionRemoved;
    /// All is sold.
    std::function<void()> ExitRequested;
};

/// Lists what the player has ticked, each with the amount to sell, and below them what they bring
/// together. It sells them in one go.
class SideDrawerInventoryBulkSell : public ScreenWithSideDrawer<SideDrawerInventoryBulkSellData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    /// How much of a thing is chosen, as the proceeds follow it.
    struct Line {
        InventoryUnit Unit;
        base::BehaviorSubject<double> Amount;
    };
    /// What the player still has of them.
    void ShowLines();
    void AddRow(const InventoryThing& thing, const std::shared_ptr<Line>& line);
    void Remove(const std::shared_ptr<Line>& line);
    std::vector<InventoryUnitSelection> Selections() const;
    StandardButtonData& SellButton();
    void UpdateSellButton();
    void Ask();
    base::Task<> Sell();

    std::vector<std::shared_ptr<Line>> _lines;
    std::optional<InventorySellPriceRenderer> _proceeds;
};

}  // namespace ui
