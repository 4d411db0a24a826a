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
    /// Called when a unit is removed from the sale.
    std::function<void(const InventoryUnit&)> OnSelectionRemoved;
    /// Called when everything is sold.
    std::function<void()> ExitRequested;
};

/// Lists the things that the player has selected, each with the amount to sell, and below them the
/// total proceeds. Sells all of them in one request.
class SideDrawerInventoryBulkSell : public ScreenWithSideDrawer<SideDrawerInventoryBulkSellData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    /// A thing and the selected amount, which the proceeds follow.
    struct Line {
        InventoryUnit Unit;
        base::BehaviorSubject<double> Amount;
    };
    /// Adds a row for each thing that the player still has.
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
