#pragma once

#include <span>

#include "screens/inventory/InventoryCard.h"
#include "screens/inventory/InventoryPanelData.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/menus/SideMenuContent.h"

namespace ui {

struct FilterDrawerData;
struct FilterItem;
class InventoryFooter;
class InventoryHeader;

/// The base of the inventory's panels. A panel shows what the player has of a category, as cards in
/// the `ItemGridView` "inventory-grid". Derived classes define the sort orders and filters, which
/// the `InventoryHeader` offers. The `InventoryFooter` lets the player select things to sell.
class InventoryPanel : public SideMenuContentOfType<InventoryPanelData> {
protected:
    struct QuickFilter {
        std::string Icon;
        std::optional<InventoryFilter> Filter = {};  ///< unset to show everything
    };

    /// Returns the available orders, beginning with the default one.
    virtual std::span<const InventoryOrder> Orders() const = 0;
    virtual std::vector<QuickFilter> QuickFilters() const = 0;
    /// Adds groups of filters to the drawer, which already contains the orders.
    virtual void OfferFilters(FilterDrawerData& drawer) = 0;
    virtual void ShowOverflow(InventoryFooter& footer, int count) = 0;
    /// Opens the thing's drawer or, while the player chooses what to sell, selects the thing.
    virtual void Press(const InventoryCardData& card);
    virtual bool MayBeChosen(const InventoryThing& thing) const {
        return thing.SellPrice != nullptr;
    }
    /// Called after each change of the list.
    virtual void OnListed() {}

    void Bind() override;

    InventoryPanelData& PanelData() const { return *SideMenuContentData(); }
    const InventoryThings& Things() const { return _things; }
    const InventoryCards& Cards() const { return _cards; }

    static void OpenDrawer(const InventoryThing& thing);
    /// For `ShowOverflow`: shows the count and the capacity, with a warning if there is little or
    /// no room left.
    static void ShowCapacity(InventoryFooter& footer, int count, int capacity, const Text& name,
                             const Text& warning, const Text& full);
    /// For `OfferFilters`: returns an option that switches the filter on or off or, with `alone`,
    /// replaces the other filters.
    FilterItem Offer(const InventoryFilter& filter, const std::string& icon = {},
                     bool alone = false) const;

private:
    void Follow();
    void SetUpHeader();
    void List();
    void ShowArrangement();
    void ShowChoice();
    void PressFooter();
    void OpenFilterDrawer();
    void AnimateCards();

    economy::InventoryManager::Items _items;
    std::vector<heroes::GearPtr> _gears;
    economy::GamestoreManager::Prices _prices;
    InventoryThings _things;
    InventoryCards _cards;
    Animation _entrance{*this};
    toolkit::ItemPtr _awaitingCards;
};

}  // namespace ui
