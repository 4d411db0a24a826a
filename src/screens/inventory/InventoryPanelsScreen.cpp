/*
 * Builds the inventory screen, a side menu with one panel per category, and controls how the
 * player leaves a panel while choosing what to sell. A row's position in the constant table is
 * also the menu's index, the index in `Panels` and the value of the category. Going back, going
 * home and switching panels with things selected all pass through `LeavePanel`, which asks before
 * it discards the selection. The menu's callback records the current panel in the screen's data,
 * from which the menu is restored later.
 */
#include "screens/inventory/InventoryPanelsScreen.h"

#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {

namespace {

struct Entry {
    const char *Name, *Icon;
    Text Label;
    const char* Document;
};
// The rows have to follow the values of `InventoryUnitCategory`, because the constructor casts a
// row's position to it. The first two rows share a document, which tells them apart by the
// category in its data.
constexpr Entry Entries[] = {
    {"power-ups", "inventory_health_gradient", InventoryStrings::PowerUps,
     "ConsumableUpgradeInventoryPanel"},
    {"upgrades", "inventory_levelup", InventoryStrings::UpgradeItems,
     "ConsumableUpgradeInventoryPanel"},
    {"runes", "icon_side_menu_gear", InventoryStrings::Runes, "GearInventoryPanel"},
    {"special-moves", "icon_side_menu_specials", InventoryStrings::SpecialMoves,
     "SpecialInventoryPanel"}};

}  // namespace

InventoryPanelsScreenData::InventoryPanelsScreenData() {
    const std::string title = "ID_COMMON_TITLES_BASE_INVENTORY";
    HeaderData = std::make_shared<ui::HeaderData>(TrovHeaderState::SHOW_BACK, title);
    for (int i = 0; i < std::ssize(Entries); ++i) {
        Panels.push_back(
            std::make_shared<InventoryPanelData>(static_cast<InventoryUnitCategory>(i)));
    }
    // While the player chooses what to sell, going back only ends that.
    OnBackOverride = [this] {
        // Has to be read before `LeavePanel`, since the choice has already ended when the callback
        // runs and the flag would then always be false.
        const bool isChoosing = Panels[Shown]->IsChoosing();
        LeavePanel([isChoosing] {
            if (!isChoosing) ScreenManager::Instance()->GoBack();
        });
    };
    // Going home leaves the screen in one step even during a choice, unlike going back.
    HeaderData->OnHomeCallback = [this] {
        LeavePanel([] { ScreenManager::Instance()->ClearToScreen("HomeMenuScreen"); });
    };
}

void InventoryPanelsScreenData::LeavePanel(std::function<void()> go) {
    // Holds on to the panel that is shown now, so a later confirmation ends the choice of this
    // panel whatever `Shown` is by then. The choice ends before `go` moves on.
    const auto leave = [panel = Panels[Shown], go = std::move(go)] {
        panel->EndChoice();
        go();
    };
    // With nothing selected there is nothing to lose, so this leaves at once even if the player is
    // choosing.
    if (Panels[Shown]->Chosen().empty()) return leave();
    // While a question is open, a further request is dropped and the first one's `go` remains the
    // one to be confirmed.
    if (_question.IsOpen()) return;
    _question = ModalUtils::Confirm(InventoryStrings::ExitBulkSellTitle,
                                    InventoryStrings::ExitBulkSellDescription, leave, {},
                                    CommonStrings::LeaveText);
}

void InventoryPanelsScreen::OnInit() {
    auto& menu = MustQ<SideMenu>(*this);
    std::vector<SideMenuItemData> entries;
    for (int i = 0; i < std::ssize(Entries); ++i) {
        entries.push_back({.Icon = Entries[i].Icon,
                           .Label = Entries[i].Label,
                           .Content = Entries[i].Document,
                           .ContentContext = Data()->Panels[i],
                           .Name = Entries[i].Name});
    }
    menu.SetData(entries);
    // Refusing the press keeps the current panel. Once the player confirms, the callback
    // highlights the requested item itself.
    menu.MayChoose = [this, &menu](int index) {
        if (Data()->Panels[Data()->Shown]->Chosen().empty()) return true;
        // The question belongs to the screen's data and may outlast the screen, so the callback,
        // which refers to the menu, is tied to the screen's life.
        Data()->LeavePanel(
            WhileAlive(*this, [&menu, index] { menu.SetInitialHighlightIndex(index); }));
        return false;
    };
    menu.MenuSelectionCallback = [this](int index) {
        // Ends a choice in which nothing was selected, as that case passes without a question.
        // Runs before `Shown` changes, because it needs the panel being left. Selecting the same
        // panel again leaves its choice alone.
        if (index != Data()->Shown) Data()->Panels[Data()->Shown]->EndChoice();
        Data()->Shown = index;
    };
    // Comes after the entries and callbacks are set, and returns to the panel that the data
    // remembers.
    menu.SetInitialHighlightIndex(Data()->Shown);
}

}  // namespace ui
