/*
 * Fills the menu widgets with sample data and checks that they look like their pictures. FillMenus
 * looks up a named place and then the widget inside it, without checking for null, so the document
 * of "Menus" must contain all of these names. The sample texts mix umlauts and Japanese, so the
 * picture covers those characters too.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/SideDrawerTabs.h"
#include "ui/widgets/menus/SideMenu.h"
#include "ui/widgets/menus/SideMenuButton.h"
#include "ui/widgets/menus/TabMenu.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {
namespace {

// The third argument stays null, since nothing taps these buttons.
std::shared_ptr<StandardButtonData> Labelled(const char* text, StandardButtonStyle style) {
    return std::make_shared<StandardButtonData>(text, style, nullptr);
}

void FillMenus(toolkit::Element& widgets) {
    // A BehaviorSubject hands its current value to a new subscriber, so the badges can show 3
    // without a call of OnNext.
    const base::BehaviorSubject<int> three(3);
    auto& tabs = *widgets.Q("tabs")->Q<TabMenu>();
    tabs.SetData({{"Legenden"}, {.Label = "Vorräte", .NotificationSubject = three}, {"ショップ"}});
    // TabMenu also takes these two calls in the other order, as MenusTest does.
    tabs.SetInitialHighlightIndex(0);

    auto& side = *widgets.Q("side")->Q<SideMenu>();
    const auto page = std::make_shared<SideMenuContent>();
    for (const char* const line : {"Überblick", "Stärke 900", "スキル 4"}) {
        const auto label = std::make_shared<toolkit::Label>(line);
        label->AddClass("strip");
        label->InlineStyle().SetMarginBottom(toolkit::Length(6));
        page->Add(label);
        // A raw pointer is enough here, because the page holds the label through Add.
        page->ContentRight.push_back(label.get());
    }
    side.Q("content-holder")->Add(page);
    page->PreAnimationSetup();
    // Only the first entry has content, the page that is already in the holder; index 0 selects
    // it.
    side.SetData({{"icon_side_menu_overview", "Überblick", page},
                  {"icon_side_menu_gear", "Ausrüstung"},
                  {"icon_side_menu_skins", "スキン"},
                  {"icon_side_menu_rank_up", "Aufstieg"}});
    side.SetInitialHighlightIndex(0);

    const auto view = std::make_shared<TabViewData>();
    TabViewData::TabList all;
    for (const char* const text : {"Freunde", "Anfragen", "ブロック"}) {
        all.push_back(std::make_shared<TabData>(
            TabData{text, Labelled(text, StandardButtonStyle::Primary), "TrovToggle"}));
    }
    view->SetTabs(all);
    // Chooses the second tab, so that the picture differs from the default, the first.
    view->SetCurrentTab(all[1]);
    widgets.Q("view")->Q<TabView>()->SetDataSource(view);

    widgets.Q("categories")
        ->Q<SideMenuButton>()
        ->SetData(
            {{"icon_objective_daily", "Täglich"},
             {.Icon = "icon_hs_objectives", .Label = "Wöchentlich", .NotificationSubject = three},
             {"icon_side_menu_battle_pass", "シーズン"},
             {.Icon = "", .Label = "Ohne Bild", .ItemVTA = "SideMenuButtonItem"}});

    const auto context = std::make_shared<ContextMenuData>();
    context->SetButtons(toolkit::MakeItems<StandardButtonData>(
        {Labelled("Einladen", StandardButtonStyle::Primary),
         Labelled("プロフィール", StandardButtonStyle::Secondary),
         Labelled("Blockieren", StandardButtonStyle::Tertiary)}));
    widgets.Q("context")->Q<ContextMenu>()->SetDataSource(context);
    using Style = ContextButtonStyle;
    widgets.Q("plain")->Q<ContextMenuButtonItem>()->SetData(Style::PRIMARY, "Konto", {}, "");
    auto& off = *widgets.Q("plain-off")->Q<ContextMenuButtonItem>();
    off.SetData(Style::TERTIARY, "Gesperrt", {}, "");
    // SetData doesn't touch the enabled state, so this could also come before it.
    off.SetIsEnabled(false);

    for (const char* const name : {"drawer", "drawer-dark"}) {
        auto& drawer = *widgets.Q(name)->Q<SideDrawerTabs>();
        // Compares the characters; with two plain `const char*` the addresses would be compared.
        if (name != std::string_view("drawer")) drawer.SetStyle(SideDrawerStyle::Dark);
        for (const char* const icon :
             {"icon_side_menu_friends", "icon_side_menu_all_mail", "icon_side_menu_notices"}) {
            drawer.AddTab(icon);
        }
        drawer.SelectTab(1);
    }
}

TEST(MenuPictures, MatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/menus", "Menus", FillMenus));
}

TEST(MenuPictures, NoticesMatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/menus", "Notices", [](toolkit::Element& widgets) {
        auto& failed = *widgets.Q<FetchedContent>("failed");
        // An empty function is enough to show the button, but it must be there before the state is
        // set.
        failed.OnTryAgain = [] {};
        failed.SetState(ContentState::Failed);
    }));
}

}  // namespace
}  // namespace ui
