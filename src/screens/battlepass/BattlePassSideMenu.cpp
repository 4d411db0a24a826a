/*
 * Builds an overlay menu from one static table of the season's screens. The items, their
 * callbacks, the highlight and the test for closing all read `Entries`. `Open` puts up the
 * overlay, and `Bind` fills it and then follows the screen manager's transitions, moving the
 * highlight as a screen comes in and closing the menu once the player heads for a screen outside
 * the table.
 */
#include "screens/battlepass/BattlePassSideMenu.h"

#include "screens/battlepass/BattlePassObjectivesScreen.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {

namespace {

/// A menu entry and the screen that it opens.
struct Entry {
    const char *Icon, *Name;
    const Text& Label;
    std::string Screen;
    void (*Show)(ScreenManager& screens);
};

const std::vector<Entry>& Entries() {
    // Static because the menu items' callbacks keep references to these entries after `Bind` has
    // returned.
    static const std::vector<Entry> entries = {
        {"icon_side_menu_battle_pass", "battlepass-side-menu__battlepass",
         BattlePassStrings::BattlePassText, ScreenManager::IdOf<BattlePassScreen>(),
         [](ScreenManager& screens) {
             screens.ShowScreen<BattlePassScreen>(std::make_shared<BattlePassScreenData>());
         }},
        {"icon_side_menu_daily_objective", "battlepass-side-menu__objectives",
         BattlePassStrings::ObjectivesText, ScreenManager::IdOf<BattlePassObjectivesScreen>(),
         [](ScreenManager& screens) {
             screens.ShowScreen<BattlePassObjectivesScreen>(
                 std::make_shared<BattlePassObjectivesScreenData>());
         }}};
    return entries;
}

bool IsOfSeason(const std::string& screen) {
    return std::ranges::find(Entries(), screen, &Entry::Screen) != Entries().end();
}

}  // namespace

BattlePassSideMenuData::BattlePassSideMenuData() {
    IncludeBlockingScrim = false;
    OnBackOverride = BattlePassScreen::GoBack;  // the topmost overlay gets the back button
}

void BattlePassSideMenu::Open() {
    auto* const screens = ScreenManager::Instance();
    // Switching between the season's screens calls this again while the menu is still up, so this
    // check prevents a second overlay.
    if (!screens || screens->IsShowing<BattlePassSideMenu>()) return;
    screens->ShowOverlay<BattlePassSideMenu>(std::make_shared<BattlePassSideMenuData>());
}

void BattlePassSideMenu::Bind() {
    std::vector<SideMenuItemData> items;
    for (const Entry& entry : Entries()) {
        items.push_back({.Icon = entry.Icon,
                         .Label = entry.Label,
                         .Callback =
                             [&entry] {
                                 auto& screens = *ScreenManager::Instance();
                                 // Picking the screen that is already active does nothing, rather
                                 // than showing it again with new data.
                                 if (screens.ActiveScreen() != entry.Screen) entry.Show(screens);
                             },
                         .Name = entry.Name});
    }
    MustQ<SideMenu>(*this).SetData(items);
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    Highlight(screens->ActiveScreen());
    AddSubscription(screens->ScreenState().Subscribe([this](const ScreenStateInfo& info) {
        if (info.EventType != ScreenEventType::Screen) return;
        const bool comes = info.ScreenState == ScreenStates::TransitionIn;
        // Going from the battle pass to the objectives, both the leaving and the coming event name
        // a screen in the table, so the menu stays.
        const bool leaves = info.ScreenState == ScreenStates::TransitionOut;
        if (comes) Highlight(info.ScreenId);
        // A screen that is replaced while it still fades in never reports `TransitionOut`, so the
        // next screen's `TransitionIn` counts too.
        if ((comes && !IsOfSeason(info.ScreenId)) || (leaves && !IsOfSeason(info.NextScreenId))) {
            Close();
        }
    }));
}

void BattlePassSideMenu::Highlight(const std::string& screen) {
    const auto items = All<SideMenuItem>();
    for (size_t i = 0; i < items.size(); ++i) {
        // Items and entries are matched by position: the menu must hold no more items than
        // `Entries`, in the same order.
        if (Entries()[i].Screen == screen) MustQ<SideMenu>(*this).HighlightMenuItem(*items[i]);
    }
}

}  // namespace ui
