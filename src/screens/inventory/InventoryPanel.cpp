/*
 * Lists what the player has of a category as cards and keeps the header and footer in step with
 * it. Changes of items, gears and prices lead to `List`, and so do changes of the sort order and
 * filters, by way of `ShowArrangement`. `List` rebuilds the things, replaces the cards if they
 * differ and lets `ShowChoice` update checkboxes and footer. Input mostly goes into the panel
 * data, whose property callbacks then refresh the view. Derived classes must return at least one
 * order, since the first is read without a check.
 */
#include "screens/inventory/InventoryPanel.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "heroes/gears/GearsManager.h"
#include "screens/inventory/SideDrawerInventoryBulkSell.h"
#include "screens/inventory/SideDrawerInventoryItem.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/inventory/InventoryHeader.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

using economy::GamestoreManager, economy::InventoryManager;

namespace {

constexpr const char* Grid = "inventory-grid";

/// Returns the amounts on the thing's cards. All stacks except the last one have the maximum size.
std::vector<int64_t> StacksOf(const InventoryThing& thing) {
    std::vector<int64_t> stacks;
    // A missing maximum counts as 0, which means a single stack of any size. A thing without an
    // item is a gear and counts as one.
    const int64_t most = thing.Item ? thing.Item->Max().value_or(0) : 0;
    // The step runs after the body, so `back()` is the stack just added. With a maximum of 100, a
    // quantity of 250 leaves 250, 150, 50 and then 0, and the stacks are 100, 100 and 50. A
    // quantity of 0 gives no stacks and so no card.
    for (int64_t left = thing.Item ? thing.Item->Quantity() : 1; left > 0; left -= stacks.back()) {
        stacks.push_back(most > 0 ? std::min(left, most) : left);
    }
    return stacks;
}

// Returns the values by which `List` decides whether the cards have changed. Data that a card
// shows must be part of them, or the old card stays. The checkbox state is left out because
// `ShowChoice` updates it in place.
auto LookOf(const std::shared_ptr<InventoryCardData>& card) {
    const InventoryThing& thing = card->Thing;
    return std::tuple(thing.Unit, thing.Now, thing.SellPrice, card->Amount());
}

/// Returns the seconds between the animations of two cards. More cards follow each other faster.
float StepBetween(size_t cards) {
    // Up to 9 cards the step is 0.045, from 20 on it is 0.01, and 12 cards get about 0.035. The
    // cast comes before the subtraction because unsigned numbers would wrap around below 9.
    return 0.045f - 0.035f * std::clamp((static_cast<float>(cards) - 9) / 11, 0.f, 1.f);
}

}  // namespace

void InventoryPanel::Bind() {
    // The other methods use the panel data without a check, so nothing is set up without it.
    if (!SideMenuContentData()) return;
    RegisterPropertyChangeCallback("Arrangement", [this] { ShowArrangement(); });
    RegisterPropertyChangeCallback("IsChoosing", [this] { ShowChoice(); });
    RegisterPropertyChangeCallback("Chosen", [this] { ShowChoice(); });
    auto& grid = MustQ<ItemGridView>(*this, Grid);
    Subs.Add(grid.SelectedItem().Subscribe([this](const SelectedItem& selected) {
        // The cast gives null for an empty selection as well as for an item of another type, and
        // both are ignored.
        const auto* const card = dynamic_cast<const InventoryCardData*>(selected.Item.get());
        if (card) Press(*card);
    }));
    auto& footer = MustQ<InventoryFooter>(*this);
    footer.SetButtonCallback([this] { PressFooter(); });
    SetUpHeader();
    Follow();
}

void InventoryPanel::Press(const InventoryCardData& card) {
    if (!PanelData().IsChoosing()) {
        OpenDrawer(card.Thing);
    } else if (card.HasCheckbox()) {
        // The choice is stored by model ID, so pressing one stack switches all stacks of that
        // item.
        PanelData().SetIsChosen(card.Thing.Unit.ModelId, !card.IsChecked());
    }
}

void InventoryPanel::OpenDrawer(const InventoryThing& thing) {
    ScreenManager::Instance()->ShowOverlay<SideDrawerInventoryItem>(
        std::make_shared<SideDrawerInventoryItemData>(thing));
}

void InventoryPanel::ShowCapacity(InventoryFooter& footer, int count, int capacity,
                                  const Text& name, const Text& warning, const Text& full) {
    // With a capacity of 100, a count of 89 shows the name, 90 to 99 the warning, and 100 or more
    // the text for a full inventory.
    const std::string text = capacity - count > 10 ? StringUtils::FormatTitleCase(std::string(name))
                             : count < capacity    ? std::string(warning)
                                                   : std::string(full);
    footer.SetFooterOverflowText(text, count, capacity);
}

void InventoryPanel::Follow() {
    // Each observable emits its current value on subscription. The first layout lists those values.
    const auto follow = [this](const auto& observable, auto& field) {
        // `field` refers to a member of the panel, not to a local variable, so the callback can
        // still write to it after `Follow` has returned.
        Subs.Add(observable.Subscribe([this, &field](const auto& value) {
            field = value;
            if (IsInitialized()) List();
        }));
    };
    // If a manager is missing, its field stays empty and the list is made from the other sources.
    if (const auto* const prices = GameUIManager::ManagerOfType<GamestoreManager>()) {
        follow(prices->Pricings(), _prices);
    }
    if (const auto* const items = GameUIManager::ManagerOfType<InventoryManager>()) {
        follow(items->ObserveItemsAll(), _items);
    }
    if (const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>()) {
        _gears = gears->PlayerGears();  // the observable emits changes a frame later
        follow(gears->GearsAsObservable(), _gears);
    }
}

void InventoryPanel::SetUpHeader() {
    auto& header = MustQ<InventoryHeader>(*this);
    // Old tabs are removed first, so that setting up the header again doesn't double them.
    header.ClearQuickFilters();
    int index = 0;
    for (const QuickFilter& quick : QuickFilters()) {
        // The index is captured by value, since the counter goes on. It is the tab's position,
        // which `ShowArrangement` needs to select the tab again.
        header.AddQuickFilterTab(quick.Icon, [this, filter = quick.Filter, index] {
            if (!filter) return PanelData().Reset();
            PanelData().SetQuickFilter(index, filter->Id);
            PanelData().FilterOnlyBy(*filter);
        });
        ++index;
    }
    header.SetSortCallback([this] { OpenFilterDrawer(); });
    header.SetFilterCallback([this] { OpenFilterDrawer(); });
    header.Show();
}

void InventoryPanel::List() {
    InventoryPanelData& data = PanelData();
    // The fields hold the latest value of each source, so a change of one can be combined with the
    // others at once.
    _things = ThingsOf(data.Category, _items, _gears, _prices);
    // Deselect things that no longer exist.
    auto chosen = data.Chosen();
    std::erase_if(chosen, [this](const std::string& id) {
        return std::ranges::none_of(
            _things, [&](const InventoryThing& thing) { return thing.Unit.ModelId == id; });
    });
    // If this triggers `ShowChoice`, it still sees the old cards. The call further down takes care
    // of the new ones.
    data.SetChosen(std::move(chosen));

    size_t count = 0;
    // The overflow count covers all things, including those that the filters hide, and counts
    // stacks: an item on three cards takes up three places.
    for (const InventoryThing& thing : _things) count += StacksOf(thing).size();
    ShowOverflow(MustQ<InventoryFooter>(*this), static_cast<int>(count));
    InventoryCards cards;
    for (const auto& thing : data.Arrange(_things, Orders()[0])) {
        for (const int64_t amount : StacksOf(thing)) {
            cards.push_back(std::make_shared<InventoryCardData>(thing, amount));
        }
    }
    // Keep the cards if the new data doesn't change them.
    const bool isNew = !std::ranges::equal(cards, _cards, {}, LookOf, LookOf);
    // Unchanged cards stay the same objects, and the grid's source isn't set again below.
    if (isNew) _cards = std::move(cards);
    MustQ<FetchedContent>(*this).SetState(_cards.empty() ? ContentState::Empty
                                                         : ContentState::Ready);
    OnListed();
    // This runs before the grid gets the cards, so that they already have their checkboxes when
    // they appear. It follows `OnListed`, so that `MayBeChosen` can rely on what a derived class
    // updates there.
    ShowChoice();
    if (isNew) MustQ<ItemGridView>(*this, Grid).SetItemsSource(toolkit::MakeItems(_cards));
}

void InventoryPanel::ShowArrangement() {
    const InventoryPanelData& data = PanelData();
    auto& header = MustQ<InventoryHeader>(*this);
    // A notification would run the tab's callback, which would change the filters again.
    header.SelectTabWithoutNotify(data.QuickFilter());
    header.ClearAllFilterChips();
    // The chips' callbacks share ownership of the data, so they don't depend on the panel's
    // lifetime.
    const auto shared = std::static_pointer_cast<InventoryPanelData>(OwnDataSource());
    for (const InventoryFilter& filter : data.Filters()) {
        // A filter without a chip text still applies but can't be removed through a chip.
        if (filter.ChipText.empty()) continue;
        header.AddFilterChip(filter.Id, filter.ChipText,
                             [shared, filter] { shared->ToggleFilter(filter); });
    }
    // `UpdateSort` only receives the direction, so the heading must be set before it. Without a
    // chosen order it is that of the first one.
    header.PendingSort =
        StringUtils::ToUpper(std::string((data.Order() ? *data.Order() : Orders()[0]).Heading));
    header.UpdateSort(data.IsAscending());
    List();
    // Only a new arrangement scrolls to the top and animates the cards. When the sources change,
    // `List` runs alone and the player keeps the position.
    AnimateCards();
}

void InventoryPanel::ShowChoice() {
    const InventoryPanelData& data = PanelData();
    const bool isChoosing = data.IsChoosing();
    for (const auto& card : _cards) {
        // While the player is choosing, things that can't be chosen are disabled and have no
        // checkbox. Otherwise every card is enabled and unchecked.
        const bool mayBeChosen = MayBeChosen(card->Thing);
        card->SetHasCheckbox(isChoosing && mayBeChosen);
        card->SetIsEnabled(!isChoosing || mayBeChosen);
        card->SetIsChecked(isChoosing &&
                           std::ranges::count(data.Chosen(), card->Thing.Unit.ModelId) > 0);
    }
    auto& footer = MustQ<InventoryFooter>(*this);
    ShowText(footer, "hint", isChoosing ? std::string(InventoryStrings::BulkSellInstructions) : "");
    SetVisible(footer.Q("InventoryOverflow"), !isChoosing);
    const std::string go = CommonStrings::ContinueText;
    // This counts IDs, not cards: an item on three cards adds 1 to the number on the button.
    const size_t count = data.Chosen().size();
    const auto button = MustQFromInstance<StandardButton>(footer, "button").GetOrCreateData();
    button->SetStyle(isChoosing ? StandardButtonStyle::Primary : StandardButtonStyle::Tertiary);
    button->SetLabelText(!isChoosing ? std::string(InventoryStrings::StartBulkSell)
                         : count > 0 ? base::CompositeFormat("{0} ({1})", go, count)
                                     : go);
    // While choosing, the button needs at least one chosen thing, so that the drawer for selling
    // doesn't open with nothing in it.
    button->SetIsEnabled(!isChoosing || count > 0);
}

void InventoryPanel::PressFooter() {
    // The first press only starts the choice. The next one opens the drawer with what was chosen.
    if (!PanelData().IsChoosing()) {
        PanelData().SetIsChoosing(true);
        return;
    }
    std::vector<InventoryUnitSelection> selections;
    for (const std::string& id : PanelData().Chosen()) {
        const auto thing = std::ranges::find_if(
            _things, [&](const InventoryThing& each) { return each.Unit.ModelId == id; });
        // An ID without a matching thing is left out. Each of the others gives one selection with
        // the thing's whole unit, however many cards it has.
        if (thing != _things.end()) selections.push_back({thing->Unit});
    }
    // The drawer's callbacks hold the data and not the panel, so they still work if the panel goes
    // away first. One deselects a single unit, the other ends the choice.
    const auto data = std::static_pointer_cast<InventoryPanelData>(OwnDataSource());
    ScreenManager::Instance()->ShowOverlay<SideDrawerInventoryBulkSell>(
        std::make_shared<SideDrawerInventoryBulkSellData>(
            std::move(selections),
            [data](const InventoryUnit& unit) { data->SetIsChosen(unit.ModelId, false); },
            [data] { data->EndChoice(); }));
}

FilterItem InventoryPanel::Offer(const InventoryFilter& filter, const std::string& icon,
                                 bool alone) const {
    // The option keeps the data alive for its callback. Its value is the filter's state at this
    // moment, which is why the drawer's data is built anew each time it opens.
    const auto data = std::static_pointer_cast<InventoryPanelData>(OwnDataSource());
    return {
        .Name = filter.Name,
        .Callback = [data, filter,
                     alone] { alone ? data->FilterOnlyBy(filter) : data->ToggleFilter(filter); },
        .Value = data->HasFilter(filter.Id),
        .Icon = icon};
}

void InventoryPanel::OpenFilterDrawer() {
    const auto data = std::static_pointer_cast<InventoryPanelData>(OwnDataSource());
    const auto drawer = std::make_shared<FilterDrawerData>();
    drawer->ResetCallback = [data] { data->Reset(); };
    FilterGroupData direction{InventoryStrings::SortOrder}, orders{InventoryStrings::SortOptions};
    // For special moves the icon shows the direction. For all other things its arrow points to the
    // end with the largest value.
    const bool isMoves = data->Category == InventoryUnitCategory::SpecialMove;
    const char *const up = "icon-sort-ascending", *const down = "icon-sort-descending";
    direction.FilterItems = {{.Name = InventoryStrings::Ascending,
                              .Callback = [data] { data->SetIsAscending(true); },
                              .Value = data->IsAscending(),
                              .Icon = isMoves ? up : down,
                              .Subject = data->IsAscendingAsObservable()},
                             {.Name = InventoryStrings::Descending,
                              .Callback = [data] { data->SetIsAscending(false); },
                              .Value = !data->IsAscending(),
                              .Icon = isMoves ? down : up}};
    // The first order is the default and isn't offered, as it applies when no other is set.
    for (const InventoryOrder& order : Orders().subspan(1)) {
        // The callback keeps a reference to the order, and the current one is recognized by its
        // address. `Orders` must therefore return a view of lasting storage, the same on each
        // call, and not of a temporary list.
        orders.FilterItems.push_back({.Name = StringUtils::FormatTitleCase(std::string(order.Name)),
                                      .Callback = [data, &order] { data->SetOrder(order); },
                                      .Value = data->Order() == &order});
    }
    drawer->SortData = {direction, orders};
    OfferFilters(*drawer);
    ScreenManager::Instance()->ShowOverlay<SideDrawerInventoryFilters>(drawer);
}

void InventoryPanel::AnimateCards() {
    auto& grid = MustQ<ItemGridView>(*this, Grid);
    MustQ<toolkit::ScrollView>(grid).SetScrollOffset({});
    // The grid is hidden until its cells have a layout, or the cards would flash up at full size
    // before their entrance.
    grid.InlineStyle().SetOpacity(0);
    // The scheduled item is created once. It pauses itself when the entrance begins, and later
    // calls only resume it.
    if (!_awaitingCards) {
        _awaitingCards = Schedule([this](auto) {
            auto& grid = MustQ<ItemGridView>(*this, Grid);
            std::vector<Element*> cells;
            for (Element* const cell : grid.All<Element>({}, "item-grid-view__item")) {
                const auto& card = cell->Children().front();
                if (card->WorldBound().height > 0) cells.push_back(cell);  // skip empty cells
            }
            // There are items but no cell has a height yet, so the next run tries again. An empty
            // grid goes on, because its opacity must be restored too.
            if (cells.empty() && grid.ItemCount() > 0) return;  // not laid out yet
            _awaitingCards->Pause();
            grid.InlineStyle().SetOpacity(1);
            const auto distance = [](const Element* cell) {
                // The sum of x and y makes the entrance run diagonally from the top left: cells at
                // (200, 0) and (0, 200) rank equally, after the one at (0, 0).
                return cell->WorldBound().x + cell->WorldBound().y;
            };
            std::ranges::sort(cells, {}, distance);
            const auto sequence = _entrance.Begin();
            float at = 0;
            for (Element* const cell : cells) {
                using engine::Ease;
                // A later cell's fade hasn't begun yet, so without this the cell would be visible
                // until its turn.
                cell->InlineStyle().SetOpacity(0);
                sequence->Insert(at, MarbolenTween::FadeFromTo(*cell, 0, 1, 0.35f, Ease::OutCirc));
                sequence->Insert(at,
                                 MarbolenTween::ScaleFromTo(*cell, 0.35f, 0.5f, 1, Ease::OutBack));
                // The animations overlap, as a step is much shorter than their 0.35 seconds. With
                // 9 cells the last one starts at 0.36, with 20 cells at 0.19.
                at += StepBetween(cells.size());
            }
        });
        _awaitingCards->Every(0);
    }
    _awaitingCards->Resume();
}

}  // namespace ui
