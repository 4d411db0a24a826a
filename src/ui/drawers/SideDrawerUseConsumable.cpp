/*
 * Fills a drawer with the consumables the player owns, grouped by kind, and builds the whole
 * content anew each time the inventory reports its items. `Sections` sets the order of the groups
 * and decides which of them share a tab. A press on a card stores its item in the drawer's data
 * and then closes the drawer, so the pick can be read from the data afterwards.
 */
#include "ui/drawers/SideDrawerUseConsumable.h"

#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/inventory/InventoryItem.h"

namespace ui {

using economy::InventoryManager;

namespace {

struct Section {
    const char* Category;  ///< prefix of the item ids
    Text Name;
    const char* TabIcon;  ///< null: listed under the previous tab
};
// Three sections make two tabs: revives have no icon and go below healing, while boosts get a tab
// of their own. The first entry must have an icon, because `ShowItems` adds each section to the
// last tab made so far.
constexpr Section Sections[] = {
    {"consumable/healing", ConsumableStrings::Recovery, "inventory_health_gradient"},
    {"consumable/revive", ConsumableStrings::Revive, nullptr},
    {"consumable/boost", ConsumableStrings::CombatBoosts, "inventory_boosts_gradient"}};

}  // namespace

SideDrawerUseConsumableData::SideDrawerUseConsumableData()
    : SideDrawerBaseData(UIPosition::Left, true) {
    Title = ConsumableStrings::UseItem;
}

void SideDrawerUseConsumable::Bind() {
    ScreenWithSideDrawer::Bind();
    if (auto* const header = Header()) header->SetDescription(ConsumableStrings::SelectToUse);
    if (const auto* const inventory = GameUIManager::ManagerOfType<InventoryManager>()) {
        Subs.Add(inventory->ObserveItemsAll().Subscribe(
            [this](const auto& items) { ShowItems(items); }));
    }
}

void SideDrawerUseConsumable::ShowItems(const InventoryManager::Items& items) {
    // Without this, a second report of the inventory would add its cards below the old ones.
    ClearDrawerContent();
    std::vector<SideDrawerTabSection> tabs;
    for (const Section& section : Sections) {
        const auto part = std::make_shared<Element>();
        part->AddClass("side-drawer__section");
        AddInstance<SideDrawerSubHeader>(*part).SetLabelText(section.Name);
        const auto list = std::make_shared<Element>();
        list->AddClass("use-consumable__items");
        part->Add(list);
        for (const auto& item : items) {
            // Used-up items may still be in the inventory with a quantity of 0. A section without
            // any match keeps its heading.
            if (item->Quantity() < 1 || !item->ID().starts_with(section.Category)) continue;
            auto& card = AddInstance<InventoryItem>(*list, "InventoryItemIcon");
            card.SetDataForInventory(item);
            // The callback holds its own copy of `item`, as the loop variable is gone by the time
            // of a press.
            card.ItemPressedCallback = [this, item] {
                Data()->SelectedItem = item;
                Close();
            };
        }
        if (section.TabIcon) {
            tabs.push_back({section.TabIcon, std::make_shared<Element>()});
        }
        tabs.back().DrawerSection->Add(part);
    }
    AddTabSections(tabs);
}

}  // namespace ui
