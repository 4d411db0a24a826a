/*
 * Sells several selected things at once from a drawer on the right. OnInit turns the selection
 * into `_lines`, and the amount in each line links its row, the proceeds in the tray and the
 * request. A change in a row is written to that amount, and the state of the Sell button follows
 * from all of them. The Sell button runs Ask, which shows the proceeds for confirmation, and then
 * Sell, which sends every line in one message. Success closes the drawer, and failure rebuilds the
 * rows from what the player still has.
 */
#include "screens/inventory/SideDrawerInventoryBulkSell.h"

#include "screens/inventory/InventoryCard.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/TrovBasicModal.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

using enum StandardButtonStyle;

SideDrawerInventoryBulkSellData::SideDrawerInventoryBulkSellData(
    std::vector<InventoryUnitSelection> selections,
    std::function<void(const InventoryUnit&)> onSelectionRemoved,
    std::function<void()> exitRequested)
    : SideDrawerBaseData(UIPosition::Right, false, true),
      InventoryUnitSelections(std::move(selections)),
      OnSelectionRemoved(std::move(onSelectionRemoved)),
      ExitRequested(std::move(exitRequested)) {
    // Bind puts the list of proceeds into the tray.
    ShowTray = true;
    IsInSnapshots = false;  // the panel is gone by then
}

void SideDrawerInventoryBulkSell::OnInit() {
    ScreenWithSideDrawer::OnInit();
    Footer()->SetButtonRowVisible(true);
    auto& buttons = *Footer()->ButtonRow();
    buttons.ClearButtons();
    buttons.AddButton(Secondary, CommonStrings::BackText, [this] { Close(); });
    // Has to stay the last button, because SellButton() takes the last one in the row.
    buttons.AddButton(Primary, InventoryStrings::Sell, [this] { Ask(); });
    _lines.clear();
    for (const auto& selection : Data()->InventoryUnitSelections) {
        // Shared, because the callbacks of a row go on using their line, which Remove() may
        // already have taken out of `_lines`.
        _lines.push_back(std::make_shared<Line>(
            Line{selection.Unit, base::BehaviorSubject<double>(selection.SelectedAmount)}));
    }
    ShowLines();
}

void SideDrawerInventoryBulkSell::ShowLines() {
    MustQ(*this, "drawer-body").Clear();
    // Remove() erases from `_lines`, which would invalidate the iterators of a loop over `_lines`
    // itself, so the loop runs over a copy.
    const auto lines = _lines;
    for (const auto& line : lines) {
        const auto thing = FindThing(line->Unit);
        // A thing that can't be found any more loses its line. If that was the last line, Remove()
        // also closes the drawer.
        thing ? AddRow(*thing, line) : Remove(line);
    }
    UpdateSellButton();
}

void SideDrawerInventoryBulkSell::Bind() {
    ScreenWithSideDrawer::Bind();
    const auto layout = UserInterface::Current().Documents().Instantiate("BulkSellRewardList");
    if (!layout) return;
    ClearTray();
    AddToTray(layout);
    WriteText(*layout, "bulk-sell-rewards__label", CommonStrings::RewardsText);
    // Stays empty if the layout is missing, which is why Remove() and Ask() check it first.
    _proceeds.emplace(MustQ(*layout, "bulk-sell-rewards__list-container"));
    const auto* const store = GameUIManager::ManagerOfType<economy::GamestoreManager>();
    if (!store) return;
    // First() takes a single set of prices, so later ones don't change the proceeds. The loop runs
    // when that set arrives, and therefore covers the lines that are left by then.
    Subs.Add(store->Pricings().First().Subscribe([this](const auto& prices) {
        for (const auto& line : _lines) {
            _proceeds->Add(line->Unit, SellPriceOf(line->Unit, prices), line->Amount);
        }
    }));
}

void SideDrawerInventoryBulkSell::AddRow(const InventoryThing& thing,
                                         const std::shared_ptr<Line>& line) {
    auto& row = AddInstance<ItemRow>(MustQ(*this, "drawer-body"), "BulkSellRow");
    const int most = thing.Unit.Amount;
    // Lowers the amount to what the player has now. With 5 selected and 3 left, it becomes 3, and
    // the proceeds follow because they observe the same subject.
    if (line->Amount.Value() > most) line->Amount.OnNext(most);
    row.SetData({.IconVE = MakeInventoryCard(thing),
                 .Id = line->Unit.ModelId,
                 .CurAmount = most,
                 .ItemLabel = line->Unit.Name,
                 .HasSelector = true});
    row.SetRange(0, most);
    row.SetSelectedAmount(economy::WholeQuantity(line->Amount.Value()));
    // Holds the line by shared pointer but the row by reference, which is enough because these
    // callbacks are stored in the row and its selector.
    const auto changed = [this, &row, line] {
        line->Amount.OnNext(row.NumSelected());
        UpdateSellButton();
    };
    row.SelectorCallback = [changed](int) { changed(); };
    if (auto* const selector = row.Q<MinMaxSelector>()) {
        selector->SetShowMaxButton(most > 1);
        selector->MaxButtonCallback = [&row, most, changed] {
            row.UpdateAmount(most);
            row.SetSelectedAmount(most);
            changed();
        };
    }
    if (auto* const clear = row.Q<ClearButton>()) {
        clear->ButtonCallback = [this, &row, line] {
            // Taking the parent out of the hierarchy can release the row, and with it the callback
            // that is running. This reference keeps both, and the captured line, until Remove()
            // has returned.
            const auto hold = row.shared_from_this();
            row.Parent()->RemoveFromHierarchy();
            Remove(line);
        };
    }
}

// Pass a pointer from outside `_lines`, as both callers do. A reference to an element of `_lines`
// would be overwritten or destroyed by the erase, and it is still needed after that.
void SideDrawerInventoryBulkSell::Remove(const std::shared_ptr<Line>& line) {
    std::erase(_lines, line);
    if (_proceeds) _proceeds->Remove(line->Unit);
    UpdateSellButton();
    if (Data()->OnSelectionRemoved) Data()->OnSelectionRemoved(line->Unit);
    if (_lines.empty()) Close();
}

std::vector<InventoryUnitSelection> SideDrawerInventoryBulkSell::Selections() const {
    std::vector<InventoryUnitSelection> chosen;
    for (const auto& line : _lines) {
        chosen.push_back({line->Unit, economy::WholeQuantity(line->Amount.Value())});
    }
    return chosen;
}

void SideDrawerInventoryBulkSell::UpdateSellButton() {
    // One line with at least 1 is enough: amounts of 0 and 3 enable the button, while 0 and 0, or
    // no lines at all, disable it.
    const bool sellsAny =
        std::ranges::any_of(_lines, [](const auto& line) { return line->Amount.Value() >= 1; });
    SellButton().SetIsEnabled(sellsAny);
}

StandardButtonData& SideDrawerInventoryBulkSell::SellButton() {
    return *Footer()->ButtonRow()->GetButtons().back()->GetOrCreateData();
}

void SideDrawerInventoryBulkSell::Ask() {
    const auto question = TrovBasicModalScreenData::CreateConfirmationModalData(
        WhileAlive(*this,
                   [this] {
                       // Disables the button until the sale has ended.
                       ButtonAction([this] { return Sell(); })(SellButton());
                   }),
        {}, InventoryStrings::ConfirmBulkSellTitle, InventoryStrings::ConfirmBulkSellDescription);
    question->ClickBlockerToDismiss = false;
    question->BlurBackground = true;
    question->IsInSnapshots = false;
    // The dialog gets its own copy of the entries and doesn't reach back into the drawer. Without
    // proceeds it shows an empty list.
    question->ContentDelegate = [entries = _proceeds ? _proceeds->Entries()
                                                     : economy::PresentationEntries()](
                                    Element& content, base::DisposableCollection&) {
        const auto cards = std::make_shared<Element>();
        for (const char* const name : {"row", "proceeds__cards", "proceeds__cards--asked"}) {
            cards->AddClass(name);
        }
        content.Add(cards);
        ShowRewards(cards.get(), entries, true, ItemCardSize::Small);
    };
    ScreenManager::Instance()->ShowOverlay<TrovBasicModal>(question);
}

base::Task<> SideDrawerInventoryBulkSell::Sell() {
    // Keeps the drawer alive while the coroutine is suspended and after Close().
    const auto hold = shared_from_this();
    const auto sale = GameUIManager::Ask(TrovSellInventoryItemsMessage(Selections()));
    // Waits for the end first, so that the drawer can react to success or failure before the last
    // line passes the outcome on to the button's action.
    co_await sale.Ended();
    if (sale.Error()) {
        ShowLines();  // some things may have been sold
    } else {
        if (Data()->ExitRequested) Data()->ExitRequested();
        Close();
    }
    co_await sale;
}

}  // namespace ui
