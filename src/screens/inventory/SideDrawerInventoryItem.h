#pragma once

#include "screens/inventory/InventorySellPriceRenderer.h"
#include "screens/inventory/InventoryThing.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

class StandardButton;

struct SideDrawerInventoryItemData : SideDrawerBaseData {
    SideDrawerInventoryItemData() : SideDrawerInventoryItemData(InventoryThing()) {}
    explicit SideDrawerInventoryItemData(InventoryThing thing)
        : SideDrawerBaseData(UIPosition::Right, false, true), Thing(std::move(thing)) {
        IsInSnapshots = false;  // it may have been sold by then
    }

    const InventoryThing Thing;
};

/// Describes a thing that the player has, and offers what can be done with it. There are two views:
/// "item-info" and, with the class "sell-drawer", "item-sell". Both show the proceeds of a sale.
class SideDrawerInventoryItem : public ScreenWithSideDrawer<SideDrawerInventoryItemData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    const InventoryThing& Thing() const { return Data()->Thing; }
    void ShowHeader();
    void ShowRune();
    void ShowMove();
    void ShowWearer();
    void ShowInfo();
    void ShowSale();
    int MostToSell() const;
    /// Selects the amount to sell, out of all that the player has now.
    void Choose(int amount);
    void SetAmount(int amount);
    void Sell();
    /// Sends the sale. The button is disabled until the answer arrives, and the drawer closes on
    /// success.
    template <class T>
    void Send(StandardButton& button, T sale);
    base::Task<> Ended(base::Task<> sale);
    void Salvage();

    std::optional<InventorySellPriceRenderer> _proceeds;
    base::Subscription _untilGone;
    base::BehaviorSubject<double> _amount{1};
    float _mayBeSoldFrom = 0;  // engine time in seconds
};

}  // namespace ui
