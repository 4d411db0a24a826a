/*
 * Checks how the menu widgets behave when the player taps, leaves the screen and comes back, or
 * selects again before an earlier change has ended. The fixture supplies small documents whose
 * labels tell which page is loaded, so that tests can compare short strings: the texts of the
 * content, the selected entries, the order of callbacks. Animations are passed by running the
 * application for a given time, so a shorter time may meet them halfway.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/SideDrawerTabs.h"
#include "ui/widgets/menus/SideMenu.h"
#include "ui/widgets/menus/SideMenuButton.h"
#include "ui/widgets/menus/SlidingPanel.h"
#include "ui/widgets/menus/SubScreen.h"
#include "ui/widgets/menus/TabMenu.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {
namespace {

using toolkit::Element;

std::string Page(const std::string& text) {
    return "<ui:Document><SideMenuContent><ui:Label text=\"" + text +
           "\"/></SideMenuContent></ui:Document>";
}

class Menus : public WidgetTest {
protected:
    Menus()
        : WidgetTest({{"PageA.xml", Page("a")},
                      {"PageB.xml", Page("b")},
                      {"PageC.xml", Page("c")},
                      {"Drawer.xml",
                       "<ui:Document><SlidingPanel style=\"position: absolute; top: 0\">"
                       "<ui:Element name=\"content\" style=\"width: 300px; height: 50px\"/>"
                       "</SlidingPanel></ui:Document>"},
                      {"EmptyDrawer.xml", "<ui:Document><SlidingPanel/></ui:Document>"}}) {
        // RegisterMenuElements doesn't include SlidingPanel, which both drawer documents use.
        Test.Interface.Documents().Registry().Add<SlidingPanel>();
    }

    /// Returns the texts of all labels in the part.
    static std::string Texts(Element& part) {
        std::string all;
        // The space shows where a text ends: "b " proves that page a is gone, while "a b " would
        // mean that both are there.
        for (auto* const label : part.All<toolkit::Label>()) all += label->Text() + " ";
        return all;
    }
};

TEST_F(Menus, ATabViewShowsTheLatestTab) {
    const auto data = std::make_shared<TabViewData>();
    TabViewData::TabList tabs;
    for (const char* const page : {"PageA", "PageB", "PageC", " "}) {
        tabs.push_back(
            std::make_shared<TabData>(TabData{page, std::make_shared<StandardButtonData>(), page}));
    }
    std::string told;
    data->OnCurrentTabChanged = [&](const TabDataPtr& tab) { told += (tab ? tab->ID : "-") + " "; };
    auto& view = Show<TabView>("TabView");
    Element& content = *view.Q({}, view.ContentContainerClassName);
    data->SetTabs(tabs);
    view.SetDataSource(data);
    // The buttons may appear some time after the data source is set.
    Test.RunUntil([&] { return view.All<StandardButton>().size() == tabs.size(); });
    Test.Application.Run(2);  // gives the buttons their places
    EXPECT_EQ(Texts(content), "a ");
    EXPECT_TRUE(data->HasMultipleTabs());

    const auto enabled = [&] {
        // The data of the selected tab's button is the enabled one, so "-x--" means that the
        // second of four tabs is selected.
        std::string all;
        for (const auto& tab : tabs) all += tab->TabButtonData->IsEnabled() ? "x" : "-";
        return all;
    };
    // Drops whatever the setup has reported.
    told.clear();
    const auto buttons = view.All<StandardButton>();
    Tap(*buttons[1]);
    EXPECT_EQ(Texts(content) + enabled() + " " + told, "b -x-- PageB ");
    Test.Application.Run(2);
    EXPECT_EQ(view.All<StandardButton>(), buttons) << "new buttons would fade in their red dots";

    // The callback selects another tab.
    data->OnCurrentTabChanged = [&](const TabDataPtr& tab) {
        // Runs inside SetCurrentTab(tabs[0]). The inner selection must win, in the content and in
        // the buttons alike.
        if (tab == tabs[0]) data->SetCurrentTab(tabs[2]);
    };
    data->SetCurrentTab(tabs[0]);
    EXPECT_EQ(Texts(content) + enabled(), "c --x-");
    LeaveAndComeBack();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Texts(content), "c ");
    EXPECT_TRUE(content.HasClass("tab-view--animate-in"));

    data->OnCurrentTabChanged = [&](const TabDataPtr& tab) { told = tab ? tab->ID : "none"; };
    // The document name of the last tab is blank, so there is no content and the callback gets
    // null. The tab is still the current one: once the first is erased, it is tabs[2].
    data->SetCurrentTab(tabs[3]);
    EXPECT_EQ(Texts(content) + told, "none");
    tabs.erase(tabs.begin());
    data->SetTabs(tabs);
    EXPECT_EQ(data->CurrentTab(), tabs[2]) << "the selected tab still exists";
    data->SetTabs({});
    EXPECT_FALSE(data->CurrentTab() || data->HasMultipleTabs());
}

TEST_F(Menus, ASideMenuShowsTheLatestSelection) {
    auto& menu = Show<SideMenu>("SideMenu");
    int calls = 0;
    const auto called = [&] { ++calls; };
    menu.SetData({{.Icon = "i", .Label = "A", .Content = "PageA", .Callback = called},
                  {.Icon = "i", .Label = "B", .Content = "PageB", .Callback = called, .Name = "b"},
                  {.Icon = "i", .Label = "C", .Content = "PageC", .Callback = called}});
    std::string chosen;
    menu.MenuSelectionCallback = [&](int index) { chosen += std::to_string(index); };
    // Already selects the first page and calls both callbacks, hence the 0 in "012" and three
    // calls after two taps.
    menu.SetInitialHighlightIndex(0);
    Element& content = *menu.Q("content-holder");
    EXPECT_EQ(Texts(content), "a ");
    Test.Application.Run(2);

    const auto items = menu.All<SideMenuItem>();
    Tap(*items[1]);
    EXPECT_EQ(Texts(content), "b ") << "the screen must not be empty in between";
    // No time passes after the first tap, so the change to page b may still be running.
    Tap(*items[2]);
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Texts(content) + chosen, "c 012");
    Tap(*items[2]);
    EXPECT_EQ(chosen, "012") << "the tab is already selected";
    EXPECT_EQ(calls, 3);

    Tap(*items[0]);
    LeaveAndComeBack();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Texts(content), "a ") << "detached before the content changed";
    EXPECT_TRUE(items[0]->HasClass("side-menu-item--highlighted"));
}

TEST_F(Menus, ATabMenuKeepsItsSelection) {
    auto& menu = Show<TabMenu>("TabMenu");
    const base::BehaviorSubject<int> news(0);
    // There are no items yet, so the menu has to remember the index until SetData.
    menu.SetInitialHighlightIndex(1);
    menu.SetData({{.Label = "A"}, {.Label = "B"}, {.Label = "C", .NotificationSubject = news}});
    const auto selected = [&] {
        std::string all;
        for (auto* const item : menu.All<TabMenuItem>()) all += item->IsSelected() ? "x" : "-";
        return all;
    };
    EXPECT_EQ(selected(), "-x-");
    Test.RunSeconds(0.5f);
    Tap(*menu.All<TabMenuItem>()[2]);
    LeaveAndComeBack();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(selected(), "--x");
    TabMenuItem& last = *menu.All<TabMenuItem>()[2];
    // The highlight is an element of its own and must be at the selected item again after the
    // return.
    EXPECT_NEAR(menu.Q("highlight")->WorldBound().x, last.WorldBound().x, 0.5f);
    auto& badge = *last.Q<NotificationBadge>();
    EXPECT_FALSE(badge.IsShowing());
    news.OnNext(3);
    EXPECT_TRUE(badge.IsShowing());
    EXPECT_EQ(badge.Count(), 3);
}

TEST_F(Menus, ASideButtonMenuAlwaysHasASelection) {
    auto& menu = Show<SideMenuButton>("SideMenuButton");
    std::string calls;
    menu.MenuSelectionCallback = [&](int index) { calls += std::to_string(index); };
    menu.SetData({{.Label = "A", .Callback = [&] { calls += "a"; }},
                  {.Label = "B", .Callback = [&] { calls += "b"; }, .ItemVTA = ""}});
    // The automatic selection runs the entry's own callback but not MenuSelectionCallback, which
    // would add a 0.
    EXPECT_EQ(calls, "a") << "the first entry must be selected automatically";
    Test.Application.Run(2);
    Tap(*menu.All<SideMenuButtonItem>()[1]);
    // A tap calls MenuSelectionCallback first, with the index, and then the callback of the entry.
    EXPECT_EQ(calls, "a1b");
    EXPECT_EQ(menu.All({}, "smb--highlighted").size(), 1u);
}

TEST_F(Menus, ADrawersTabsAreStacked) {
    auto& tabs = Show<SideDrawerTabs>("SideDrawerTabs");
    std::string chosen;
    tabs.OnTabSelectedCallback = [&](int index) { chosen += std::to_string(index); };
    const auto isShown = [&] {
        Test.Application.Run(2);
        return tabs.Q("tab-container")->ResolvedStyle().Display == toolkit::Display::Flex;
    };
    tabs.AddTab("icon-star");
    // With a single tab there is nothing to choose.
    EXPECT_FALSE(isShown());
    tabs.AddTab("icon-gear");
    tabs.AddTab("icon-lock", [&](int index) { chosen += "own" + std::to_string(index); });
    EXPECT_TRUE(isShown());
    const auto all = tabs.All<SideDrawerTab>();
    // The third tab is two steps below the first, so 47 for each if they are equally high.
    EXPECT_EQ(all[2]->WorldBound().y - all[0]->WorldBound().y, 94);
    Tap(*all[1]);
    Tap(*all[1]);
    Tap(*all[2]);
    // The second tap on a selected tab tells nothing, and a tab with its own callback calls that
    // instead of the common one.
    EXPECT_EQ(chosen, "1own2");
    LeaveAndComeBack();
    Test.RunSeconds(0.5f);
    // The last tap was on the third tab, but its own callback ran in place of a selection, so the
    // highlight is still at the second.
    EXPECT_EQ(tabs.Q("tab-highlight")->WorldBound().y, all[1]->WorldBound().y);
}

TEST_F(Menus, ASlidingPanelAlwaysCallsItsCallback) {
    // The numbers are x positions in a panel 1280 wide, with content 300 wide: on the right, the
    // drawer starts at 1280 and stops at 1280 - 300 = 980. From the top, x stays 0, and the empty
    // drawer has no width to move by, yet their callbacks must run too.
    const struct {
        const char* Document;
        UIPosition Side;
        float Hidden, Shown;
    } cases[] = {{"Drawer", UIPosition::Left, -300, 0},
                 {"Drawer", UIPosition::Right, 1280, 980},
                 {"Drawer", UIPosition::Top, 0, 0},
                 {"EmptyDrawer", UIPosition::Left, 0, 0}};
    for (const auto& test : cases) {
        Document = Test.Interface.Documents().Layout(test.Document)->Instantiate();
        auto& panel = *Document->Q<SlidingPanel>();
        panel.Setup("", std::make_shared<SlidingPanelData>(test.Side), false);
        Document->AddClass("layer");
        Panel.Root().Add(Document);
        std::string told;
        panel.Show([&] { told += "shown "; });
        Test.Application.Run(1);
        // The animation may have begun to move the panel already, hence the tolerance.
        EXPECT_NEAR(panel.WorldBound().x, test.Hidden, 30);
        Test.RunSeconds(0.5f);
        EXPECT_EQ(panel.WorldBound().x, test.Shown);
        panel.Hide([&] { told += "hidden "; });
        Test.RunSeconds(0.4f);
        EXPECT_EQ(panel.WorldBound().x, test.Hidden);
        EXPECT_EQ(told, "shown hidden ");

        panel.Show([&] { told += "again "; });
        Test.RunSeconds(0.1f);
        // Interrupts the opening after 0.1 s. The callback of the interrupted Show must still run,
        // and before that of Hide.
        panel.Hide([&] { told += "gone"; });
        Test.RunSeconds(0.4f);
        EXPECT_EQ(told, "shown hidden again gone");
        // The next case adds its own document to the same root.
        Document->RemoveFromHierarchy();
    }
}

TEST_F(Menus, ASubScreenReplacesItsContent) {
    auto& screen = Show<SubScreen>("SubScreen");
    const auto data = std::make_shared<EmptyVisualElementData>();
    screen.LoadContent("PageA", data);
    screen.LoadContent("PageB", data);
    // If the second page were only added, this would be "a b ".
    EXPECT_EQ(Texts(screen), "b ");
    EXPECT_EQ(screen.ActiveInstance()->OwnDataSource(), data);
    EXPECT_THROW(screen.LoadContent("NoPage", data), base::ArgumentError);
}

}  // namespace
}  // namespace ui
