/*
 * Shows the player's items on tabs that come from the config. The screen subscribes to the tab
 * list and turns each tab into a state with a name, an icon and a filter, which becomes the data
 * source of an `InventoryStateView`. That view subscribes to the inventory, and when the items or
 * its data source change, it filters and sorts the items, has them converted to cards and puts
 * these into the state. The filter must therefore be set before a state is handed to a view.
 */
#include "screens/inventory/ReworkedInventoryScreen.h"

#include <algorithm>

#include "economy/brokerage/SimpleBrokerage.h"
#include "screens/inventory/InventoryPanelsScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

using economy::TrovInventoryManager;

namespace {

std::string NameOf(const TrovInventoryManager::Tab& tab) { return Name(tab.presentable()); }

TabDataPtr MakeTab(const std::shared_ptr<InventoryScreenStateData>& state) {
    const auto button = std::make_shared<StandardButtonData>();
    button->SetIcon(state->Icon());
    button->SetLabelText(state->Name());
    button->SetStyle(StandardButtonStyle::Secondary);
    return std::make_shared<TabData>(TabData{state->ID(), button, "InventoryStateView", state});
}

/// Returns the items on the tab, in the tab's order.
economy::BrokerageListPtr EntriesOf(const InventoryScreenStateData& tab,
                                    economy::InventoryManager::Items items) {
    // `items` is a copy, so the view's full list survives for the next call. A tab without a
    // filter shows nothing rather than everything.
    std::erase_if(items, [&](const auto& item) {
        return item->Quantity() <= 0 || !tab.InventoryFilterFunc || !tab.InventoryFilterFunc(*item);
    });
    // The ID breaks ties, which keeps the order stable between updates: `b` and `a` with order 0
    // and `late` with order 9 give `a`, `b`, `late`.
    std::ranges::sort(items, {}, [](const auto& item) {
        return std::pair(economy::TrovInventory::InventorySortOrder(*item), item->ID());
    });
    std::vector<economy::BrokerageEntryPtr> entries;
    for (const auto& item : items) {
        entries.push_back(std::make_shared<const economy::SimpleBrokerageEntry>(
            "itm", item->ID(), static_cast<double>(item->Quantity())));
    }
    return std::make_shared<const economy::BrokerageList>(std::move(entries));
}

}  // namespace

ReworkedInventoryScreenData::ReworkedInventoryScreenData() {
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = "ID_COMMON_TITLES_BASE_INVENTORY";
}

InventoryScreenStates ReworkedInventoryScreen::GenerateScreenStateData(const Tabs& tabs) {
    InventoryScreenStates states;
    for (const auto& tab : tabs) {
        const auto& state = states.emplace_back(std::make_shared<InventoryScreenStateData>());
        state->SetID(tab->id());
        state->SetName(NameOf(*tab));
        state->SetIcon(tab->presentable().icon());
        // Captures `tab` by value because the filter outlives this loop.
        state->InventoryFilterFunc = [tab](const economy::InventoryItemState& item) {
            return economy::TrovInventory::IsOnTab(item, *tab);
        };
    }
    return states;
}

void ReworkedInventoryScreen::Bind() {
    MustQFromInstance<StandardButton>(*this, "inventory-screen__sell")
        .SetUp(
            StandardButtonStyle::Tertiary, InventoryStrings::Sell,
            [] {
                ScreenManager::Instance()->ShowScreen<InventoryPanelsScreen>(
                    std::make_shared<InventoryPanelsScreenData>());
            },
            StandardButtonSize::Medium);
    // The sell button is already set up at this point, so it works even if there is no manager and
    // thus no tabs.
    const auto* const manager = GameUIManager::ManagerOfType<TrovInventoryManager>();
    if (!manager) return;
    Subs.Add(manager->TabsAsObservable().ObserveOnMainThread().Subscribe(
        [this](const Tabs& tabs) { ShowTabs(tabs); }));
}

// An empty list changes nothing: the old tabs stay on show, and `_tabs` keeps its value because
// the check for emptiness comes first. If the same tabs are then published again, they still count
// as unchanged.
void ReworkedInventoryScreen::ShowTabs(const Tabs& tabs) {
    std::vector<std::string> all;
    // Comparing the serialized messages catches a change in any field, such as the name, icon or
    // categories, not just in the IDs.
    for (const auto& tab : tabs) all.push_back(tab->SerializeAsString());
    // The config is published repeatedly. Rebuild the tabs only if they differ, since that leads
    // back to the first one.
    if (all.empty() || std::exchange(_tabs, all) == all) return;
    TabViewData::TabList list;
    for (const auto& state : GenerateScreenStateData(tabs)) list.push_back(MakeTab(state));
    const auto data = std::make_shared<TabViewData>();
    data->SetTabs(list);
    // Applies to each rebuild, not just the first. An index outside the list, for example 2 with
    // two tabs, is ignored and the choice is left to `TabViewData`.
    const int first = Data()->InitialScreenStateIndex;
    if (first >= 0 && first < std::ssize(list)) data->SetCurrentTab(list[first]);
    MustQFromInstance<TabView>(*this, "inventory-screen__tab-view").SetDataSource(data);
}

void InventoryStateView::Bind() {
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    if (!inventory) return;
    // This also emits when a quantity changes.
    Subs.Add(
        inventory->ObserveItemsAll().ObserveOnMainThread().Subscribe([this](const auto& items) {
            // Kept so that a later change of the data source can be shown without waiting for the
            // inventory to emit again.
            _items = items;
            ShowItems();
        }));
}

bool InventoryStateView::OnDataSourceChanged(InventoryScreenStateData* data) {
    ShowItems();
    return true;
}

// Called both for new items and for a new data source, in whichever order they come. It does
// nothing until the view is bound and has a tab.
void InventoryStateView::ShowItems() {
    InventoryScreenStateData* const tab = DataSourceOfType();
    if (!tab || !IsBound()) return;
    MustQ<FetchedContent>(*this).Fetch(
        [this, tab] {
            return BrokerageCardDataManager::Get().ConvertToBrokerageItemCardDataAsync(
                EntriesOf(*tab, _items));
        },
        [tab = std::static_pointer_cast<InventoryScreenStateData>(OwnDataSource())](
            const BrokerageItemCards& cards) {
            for (const auto& card : cards) card->CardOrigin = BrokerageCardOrigin::Inventory;
            tab->SetInventoryItems(toolkit::MakeItems(cards));
            return !cards.empty();
        });
}

}  // namespace ui
