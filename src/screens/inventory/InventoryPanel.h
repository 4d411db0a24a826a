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

/// The base of the inventory's panels. Each shows what the player has of a category as cards in the
/// `ItemGridView` "inventory-grid", with an `InventoryHeader` for order and filters, and lets him
/// tick what to sell by the `InventoryFooter`. What it offers are tables.
class InventoryPanel : public SideMenuContentOfType<InventoryPanelData> {
protected:
    struct QuickFilter {
        std::string Icon;
        std::optional<InventoryFilter> Filter = {};  ///< without one it lets all by
    };

    /// The usual one first.
    virtual std::span<const InventoryOrder> Orders() const = 0;
    virtual std::vector<QuickFilter> QuickFilters() const = 0;
    /// Adds groups to the drawer, which has the orders already.
    virtual void OfferFilters(FilterDrawerData& drawer) = 0;
    virtual void ShowOverflow(InventoryFooter& footer, int count) = 0;
    /// Opens the thing's drawer, or ticks it while the player chooses what to sell.
    virtual void Press(const InventoryCardData& card);
    virtual bool MayBeChosen(const InventoryThing& thing) const {
        return thing.SellPrice != nullptr;
    }
    /// After each change of the list.
    virtual void OnListed() {}

    void Bind() override;

    InventoryPanelData& PanelData() const { return *SideMenuContentData(); }
    const InventoryThings& Things() const { return _things; }
    const InventoryCards& Cards() const { return _cards; }

    static void OpenDrawer(const InventoryThing& thing);
    /// For `ShowOverflow`: who has room for few more is warned.
    static void ShowCapacity(InventoryFooter& footer, int count, int capacity, const Text& name,
                             const Text& warning, const Text& full);
    /// For `OfferFilters`: a choice that ticks or clears the filter, or with `alone` takes the
    /// place of the others.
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
