/*
 * Tests the header, the menu, the sidebar and the tile wall of the home screen inside a running
 * interface. The tests put states and assets into the global store or the screen manager, let
 * simulated time pass, and then read the elements or press them. Many collect what is visible into
 * one string, so that a single comparison covers content, order and visibility. Assets are written
 * in protobuf text format, and links are observed as UI messages.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "economy/inventory/InventoryState.h"
#include "landing/assets/home/client/home.pb.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/home/HomePanelsScreen.h"
#include "screens/home/HomeScreenPanelBase.h"
#include "screens/home/Sidebar.h"
#include "screens/home/TrovHeader.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/items/ResourceBar.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace ui {
namespace {

using platform::Parse;

// Checks the ancestors too, since an element inside a hidden one keeps its own display style.
// Opacity doesn't count here, so tests of fading elements check it separately.
bool IsShown(const toolkit::Element* element) {
    for (; element; element = element->Parent()) {
        if (element->ResolvedStyle().Display == toolkit::Display::None) return false;
    }
    return true;
}

class HomeTest : public ScreenTest {
protected:
    template <class Action>
    void Dispatch(Action action) {
        GameUIManager::Instance().Store.Dispatch(std::move(action));
    }

    // The base class is constructed first, so the screen manager and its header already exist
    // here.
    TrovHeader* const Header = dynamic_cast<TrovHeader*>(Screens->Header());
};

TEST_F(HomeTest, TheHeaderShowsTheLastState) {
    using State = TrovHeaderState;
    // The cases run in order on the same header, and the fourth relies on the title left by the
    // third.
    const struct {
        std::vector<HeaderData> States;  // in quick succession
        std::string Expected;
    } cases[] = {
        {{HeaderData(State::SHOW_FULL)}, "menu"},
        {{HeaderData(State::SHOW_BACK, "one")}, "back ONE"},
        {{HeaderData(State::SHOW_BACK, "two"), HeaderData(State::SHOW_BACK, "three")},
         "back THREE"},
        // A state without a title keeps the previous title.
        {{HeaderData(State::SHOW_BACK)}, "back THREE"},
        {{HeaderData(State::SHOW_BACK, "four"), HeaderData(State::SHOW_FULL)}, "menu"},
        {{HeaderData(State::SHOW_FULL), HeaderData(State::HIDDEN)}, "hidden"},
        {{HeaderData(State::HIDDEN), HeaderData(State::SHOW_BACK_AND_RESOURCES, "five")},
         "back FIVE"},
    };
    std::string pressed;
    Header->SetDefaultBackCallback([&] { pressed = "back"; });
    Header->SetDefaultHamburgerCallback([&] { pressed = "menu"; });
    Show<HomeMenuScreen>(
        std::make_shared<HomeMenuScreenData>());  // presses count only while there is a screen
    for (const auto& [states, expected] : cases) {
        for (const HeaderData& state : states) {
            Screens->SetHeaderState(std::make_shared<HeaderData>(state));
        }
        // Long enough for the transitions to settle, so only the last of the quick states is
        // judged.
        Test.RunSeconds(1.5f);
        // Cleared right before the tap, so that only this tap counts.
        pressed.clear();
        // The same button serves as menu and back button; which callback runs tells the mode of
        // the header.
        Tap(MustQFromInstance(*Header, "hamburger-nav", "button"));
        const auto& title = MustQ<toolkit::Label>(*Header, "trov-header__screen-title-label");
        // A faded-out title keeps its text, so its opacity decides whether it counts. A visible
        // title "one" after a back press gives "back ONE".
        if (title.ResolvedStyle().Opacity > 0) pressed += " " + title.Text();
        // For a hidden header the result of the tap is ignored.
        EXPECT_EQ(IsShown(Header) ? pressed : "hidden", expected);
    }
}

TEST_F(HomeTest, TheHeaderAnimatesOnlyTheLastOfSeveralTitles) {
    const auto& label = MustQ<toolkit::Label>(*Header, "trov-header__screen-title-label");
    /// Returns the visible titles in their order.
    const auto seen = [&](std::vector<const char*> titles) {
        std::string all, last;
        for (const char* const title : titles) {
            Screens->SetHeaderState(
                std::make_shared<HeaderData>(TrovHeaderState::SHOW_BACK, title));
            // Titles before the last get 6 frames, or a tenth of a second, so the next one arrives
            // in the middle of the transition. The last gets 90 frames, or 1.5 seconds, to finish.
            // Comparing the pointers is enough, because back() returns the very pointer that the
            // loop reaches last.
            for (int frame = 0; frame < (title == titles.back() ? 90 : 6); ++frame) {
                Test.RunSeconds(1 / 60.f);
                // The threshold treats a nearly transparent title as gone.
                const bool isVisible = label.ResolvedStyle().Opacity > 0.01f && IsShown(Header);
                const std::string now = isVisible ? label.Text() : "";
                // `exchange` stores the new text and returns the old one, so a text is added only
                // when it changes. A title that disappears adds a lone space.
                if (std::exchange(last, now) != now) all += now + " ";
            }
        }
        return all;
    };
    EXPECT_EQ(seen({"one"}), "ONE ");
    // ONE is still visible from the call before. It fades out, which gives the second space, and
    // then THREE appears; "two" must not show up in between.
    EXPECT_EQ(seen({"two", "three"}), "ONE  THREE ");
    // Setting the title that is already there must not make it fade out and in again.
    EXPECT_EQ(seen({"three"}), "THREE ");
    // After a hidden header there is no old title to fade out, so the new one must come alone,
    // even if another was requested just before it.
    for (const auto& titles : {std::vector{"four"}, std::vector{"five", "four"}}) {
        Screens->SetHeaderState(std::make_shared<HeaderData>(TrovHeaderState::HIDDEN));
        Test.RunSeconds(1);
        EXPECT_EQ(seen(titles), "FOUR ");
    }
}

TEST_F(HomeTest, TheHeaderShowsTheCurrenciesOfItsState) {
    // State can't be deduced from the arguments, which is why the calls below name it through
    // `operator()`. The connector is passed only for its type, which provides the matching action.
    const auto own = [&]<class State>(const auto& connector, const char* id, double quantity) {
        auto state = std::make_shared<State>(id);
        typename State::Record record;
        record.set_quantity(quantity);
        state->OnRecord(record);
        state->PublishQuantity();
        Dispatch(typename std::remove_cvref_t<decltype(connector)>::UpsertOne(state));
    };
    using economy::InventoryItemState;
    using economy::InventoryResourceState;
    const auto& resources = RootSelectors::InventoryResourcesConnector;
    const auto& items = RootSelectors::InventoryItemsConnector;
    // The fractions check that amounts are cut off, not rounded: 1234567.9 is shown as 1,234,567
    // and 2.9 as 2.
    own.operator()<InventoryResourceState>(resources, "currency/sc", 1234567.9);
    own.operator()<InventoryResourceState>(resources, "currency/hc", 2.9);
    own.operator()<InventoryItemState>(items, "summon/heroic/base", 3);
    own.operator()<InventoryItemState>(items, "missionticket/timedticket", 4);
    // No case below expects this 5, so the test fails if the header shows the wrong kind of
    // ticket.
    own.operator()<InventoryItemState>(items, "missionticket/weeklyticket", 5);

    const std::pair<ResourceBarState, std::string> cases[] = {
        {ResourceBarState::Currencies, "1,234,567 2 "},
        {ResourceBarState::Rifts, "1,234,567 2 4 "},
        {ResourceBarState::Summons, "3 1,234,567 "},  // an unknown resource takes a place too
        {ResourceBarState::Hidden, ""}};
    for (const auto& [state, expected] : cases) {
        Screens->SetHeaderState(
            std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_FULL, state));
        Test.RunSeconds(0.1f);
        std::string counts;
        // Items that a state doesn't use may remain in the tree, so only the visible ones are
        // counted.
        for (auto* const item : Header->All<ResourceItem>()) {
            if (IsShown(item)) counts += item->Q<toolkit::Label>()->Text() + " ";
        }
        EXPECT_EQ(counts, expected);
    }
}

engagement::SideNavPtr MakeSideNav(const std::string& text) {
    using Asset = landing::assets::home::client::SideNav;
    return std::make_shared<const engagement::SideNav>(
        std::make_shared<const Asset>(Parse<Asset>(text)));
}

TEST_F(HomeTest, TheMenuFollowsTheServersConfig) {
    // The entries cover an own icon, a locked entry, two without an icon, and one whose location
    // doesn't exist and which must not appear at all.
    Dispatch(decltype(RootSelectors::HomeSideNavsConnector)::AddAll({
        MakeSideNav("i_d: 'mail' location: 'left' icon: 'icon_side_menu_all_mail' "
                    "label { translated: 'Mail' }"),
        MakeSideNav("i_d: 'store' location: 'left' icon: 'icon_hs_store' locked: true "
                    "label { translated: 'Store' }"),
        MakeSideNav("i_d: 'play' location: 'right' label { translated: 'Play' }"),
        MakeSideNav("i_d: 'items' location: 'bottom' label { translated: 'Items' }"),
        MakeSideNav("i_d: 'lost' location: 'nowhere'"),
    }));
    zek::services::login::game::v1::ServerInfo server;
    // The label alone isn't enough: the first expectation has no "Test server", since the flag for
    // the home screen is set only later.
    server.set_home_screen_label("Test server");
    Dispatch(SetServerInfo(std::make_shared<const decltype(server)>(server)));
    auto& home = Show<HomeMenuScreen>(std::make_shared<HomeMenuScreenData>());
    const auto offered = [&] {
        Test.RunSeconds(0.1f);
        std::string all;
        // Buttons come in the order of the element tree, not of the dispatch: Items is expected
        // before Play, although it was dispatched after it.
        for (auto* const button : home.All<StandardButton>()) {
            if (!IsShown(button)) continue;
            const auto data = button->GetOrCreateData();
            all += data->LabelText() + " " + data->Icon() + (data->IsEnabled() ? "\n" : " off\n");
        }
        const auto& label = MustQ<toolkit::Label>(home, "server-info-label");
        return all + (IsShown(&label) ? label.Text() : "");
    };
    // An entry without an icon gets the icon of its position.
    EXPECT_EQ(offered(),
              "Mail icon_side_menu_all_mail\nStore icon_hs_store off\nItems icon_hs_inventory\n"
              "Play \n");
    server.set_include_on_home_screen(true);
    // The store got a copy of the message, so changing the local one has no effect until it is
    // dispatched again.
    Dispatch(SetServerInfo(std::make_shared<const decltype(server)>(server)));
    // As soon as there are exceptions, all other buttons are off. Store was already off because it
    // is locked.
    Dispatch(SetHomeDisabledExceptions({{"button-play"}}));
    EXPECT_EQ(offered(),
              "Mail icon_side_menu_all_mail off\nStore icon_hs_store off\n"
              "Items icon_hs_inventory off\nPlay \nTest server");
}

TEST_F(HomeTest, TheBannerStaysHiddenUntilItPopsUp) {
    Screens->ShowScreen<HomeMenuScreen>(std::make_shared<HomeMenuScreenData>());
    std::vector<float> opacities;
    // Samples one second frame by frame, so that even a banner that flashes up for a single frame
    // is noticed.
    for (int frame = 0; frame < 60; ++frame) {
        Test.RunSeconds(1 / 60.f);
        const auto screen = Screens->CurrentScreen();
        // The screen may not be there or attached in the first frames, and its styles are read
        // only once it is.
        if (!screen || !screen->GetPanel()) continue;
        // The parent of the banner is what fades in, so its opacity is the one to look at.
        opacities.push_back(MustQ(*screen, "MOTDBanner").Parent()->ResolvedStyle().Opacity);
    }
    ASSERT_FALSE(opacities.empty());
    EXPECT_EQ(opacities.front(), 0);
    // Together with the values at both ends, this means that the opacity rises from 0 to 1 without
    // ever falling back.
    EXPECT_TRUE(std::ranges::is_sorted(opacities));
    EXPECT_EQ(opacities.back(), 1);
}

TEST_F(HomeTest, ASidebarShowsItsLatestData) {
    const auto instance = Test.Interface.Documents().Instantiate("Sidebar");
    Screens->Root()->Add(instance);
    auto& sidebar = MustQ<Sidebar>(*instance);
    std::string followed;
    // The subscription is held in a variable so that it lasts for the whole test.
    const auto listening = sidebar.SideBarButtonClickedEvent().Subscribe(
        [&](const engagement::SideNavPtr& sideNav) { followed += sideNav->ID() + " "; });
    const auto pressAll = [&] {
        followed.clear();
        for (auto* const button : sidebar.All<SidebarButton>()) {
            Test.RunSeconds(0.1f);
            // The event goes straight to the button, so its position on the screen doesn't matter.
            MustQ(*button, "button").Send(toolkit::ClickEvent());
        }
        return followed;
    };
    const auto mail = MakeSideNav("i_d: 'mail'"), store = MakeSideNav("i_d: 'store'"),
               play = MakeSideNav("i_d: 'play'"), shut = MakeSideNav("i_d: 'shut' locked: true");
    sidebar.SetSideBarData({mail, store, play});
    EXPECT_EQ(pressAll(), "mail store play ");
    // Fewer entries than before: the buttons must forget mail and store, a spare one must not
    // repeat an old entry, and the locked entry must not react.
    sidebar.SetSideBarData({play, shut});
    EXPECT_EQ(pressAll(), "play ");
}

engagement::PanelPtr MakePanel(const std::string& id, const std::string& text) {
    // The ID comes from the constructor, not from the parsed text.
    const auto panel = std::make_shared<engagement::PanelWithState>(id);
    using Panel = engagement::PanelWithState::Panel;
    panel->OnAsset(std::make_shared<const Panel>(Parse<Panel>(text)));
    return panel;
}

TEST_F(HomeTest, TilesFollowTheirLinks) {
    // Each panel has a role: "duels" can be followed, "rifts" is locked, "gone" is never put into
    // the store, and "friends" belongs to another section of the layout.
    const engagement::PanelPtr panels[] = {
        MakePanel("duels",
                  "panel_type: 'large' title { translated: 'Duels' } "
                  "call_to_action { url: 'game://pvp' }"),
        MakePanel("rifts",
                  "locked: true title { translated: 'Rifts' } "
                  "call_to_action { url: 'game://rifts' }"),
        MakePanel("gone", "title { translated: 'Gone' }"),
        MakePanel("friends", "title { translated: 'Friends' }")};
    Dispatch(decltype(RootSelectors::HomeScreenPanelsConnector)::AddAll(
        {panels[0], panels[1], panels[3]}));
    const auto layoutOf = [&](std::vector<int> shown) {
        // Each call makes a new layout object. Dispatching the same tiles again therefore tests
        // that the wall compares the content and not the pointer.
        auto layout = std::make_shared<engagement::Layout>();
        layout->Sections = {{.ID = "social", .Columns = {{.Panels = {panels[3]}}}}, {.ID = "play"}};
        // Each tile gets a column of its own in the section "play".
        for (const int i : shown) layout->Sections[1].Columns.push_back({.Panels = {panels[i]}});
        return SetHomeScreenLayout(layout);
    };
    Dispatch(layoutOf({0, 1, 2}));
    auto& wall = Show<HomePanelsScreen>(std::make_shared<HomePanelsScreenData>("play"));
    const auto shown = [&] {
        std::string titles;
        for (auto* const panel : wall.All<HomeScreenPanelBase>()) {
            if (IsShown(panel)) titles += MustQ<toolkit::Label>(*panel, "title").Text() + " ";
        }
        return titles;
    };
    // Gone is in the layout but has no data, and Friends is in the section "social", so neither is
    // shown.
    EXPECT_EQ(shown(), "Duels Rifts ");
    // Shared ownership keeps the element alive even if the wall drops it, so asking below whether
    // it is still attached is valid in both outcomes.
    const auto duels = wall.All<HomeScreenPanelBase>().front()->shared_from_this();
    Dispatch(layoutOf({0, 1, 2}));
    EXPECT_TRUE(duels->GetPanel())
        << "a tile that is being pressed must not be recreated without a change";

    std::string followed;
    const auto listening = GameUIManager::OnUIMessage<TrovLinkMessage>().Subscribe(
        [&](const TrovLinkMessage& message) { followed += message.URL + " "; });
    // The second round reaches Duels within its pause of 2.5 seconds and is ignored. Rifts is
    // locked and sends nothing in either round.
    for (int i = 0; i < 2; ++i) {
        for (auto* const panel : wall.All<HomeScreenPanelBase>()) Tap(MustQ(*panel, "button"));
    }
    EXPECT_EQ(followed, "game://pvp ");  // once, in spite of two taps

    Dispatch(layoutOf({1}));
    Test.RunSeconds(0.5f);
    EXPECT_EQ(shown(), "Rifts ");

    // If two tiles are tapped together, only the first one counts.
    followed.clear();
    // Showing the same panel twice gives two new tiles, each with its own pause that hasn't
    // started. The pause therefore can't be what stops the second click.
    Dispatch(layoutOf({0, 0}));
    Test.RunSeconds(0.5f);
    // Opens another screen as soon as the first link arrives. This changes the state of the screen
    // manager, which the second tile checks before it sends its own link.
    const auto leading =
        GameUIManager::OnUIMessage<TrovLinkMessage>().Subscribe([&](const TrovLinkMessage&) {
            Screens->ShowScreen<HomeMenuScreen>(std::make_shared<HomeMenuScreenData>());
        });
    for (auto* const panel : wall.All<HomeScreenPanelBase>()) {
        Test.Tap(MustQ(*panel, "button"));
    }
    // A tile clicks only after its press tweens, so the time has to run on before the links can
    // arrive.
    Test.RunSeconds(0.5f);
    EXPECT_EQ(followed, "game://pvp ");
}

TEST_F(HomeTest, ATileWithoutDataLeavesNoGap) {
    const auto upper = MakePanel("upper", ""), lower = MakePanel("lower", "");
    using Panels = decltype(RootSelectors::HomeScreenPanelsConnector);
    // Only the upper tile has data at first, although the layout names both.
    Dispatch(Panels::AddAll({upper}));
    const auto layout = std::make_shared<engagement::Layout>();
    layout->Sections = {{.ID = "play", .Columns = {{.Panels = {upper, lower}}}}};
    Dispatch(SetHomeScreenLayout(layout));
    auto& wall = Show<HomePanelsScreen>(std::make_shared<HomePanelsScreenData>("play"));
    // The wall names each tile after its panel ID, which makes it possible to find it here.
    auto& tile = MustQ(wall, "upper");
    const auto fillsItsColumn = [&] {
        Test.RunSeconds(0.1f);
        // The tolerance of a tenth leaves room for margins within the column.
        return tile.WorldBound().height > 0.9f * tile.Parent()->WorldBound().height;
    };
    EXPECT_TRUE(fillsItsColumn());
    EXPECT_TRUE(tile.HasClass("panel-col-margin"));
    // The layout stays the same, so the wall isn't rebuilt and `tile` remains valid. The new data
    // reaches the column through OnData, which runs CloseGaps again.
    Dispatch(Panels::UpsertOne(lower));
    EXPECT_FALSE(fillsItsColumn());
    // The class for the last shown tile has moved on to the lower one.
    EXPECT_FALSE(tile.HasClass("panel-col-margin"));
}

TEST_F(HomeTest, ThePictureOfATileHasLayersThatMoveApart) {
    // The layers come from the game's own config, so the test works with real pictures. `at`
    // throws if an entry has been renamed or removed.
    const base::Json config = base::ParseJson(base::ReadFile("content/config/home.json"));
    std::string layers;
    for (const base::Json& layer : config.at("landing.assets.home.client.Panel")
                                       .at("trials")
                                       .at("image")
                                       .at("parallax_layers")) {
        // Repeating the field in the text format appends one layer each time.
        layers += "parallax_layers { image: '" + layer.at("image").get<std::string>() + "' } ";
    }
    const auto layout = std::make_shared<engagement::Layout>();
    layout->Sections = {{.ID = "play"}};
    // Several large columns give the wall content to scroll through.
    for (const char* const id : {"a", "b", "c", "d", "e"}) {
        const auto panel = MakePanel(id, "panel_type: 'large' image { " + layers + "}");
        Dispatch(decltype(RootSelectors::HomeScreenPanelsConnector)::UpsertOne(panel));
        layout->Sections[0].Columns.push_back({.Panels = {panel}});
    }
    Dispatch(SetHomeScreenLayout(layout));
    auto& wall = Show<HomePanelsScreen>(std::make_shared<HomePanelsScreenData>("play"));
    // Measures the offset between two layers instead of the position of one. If all layers moved
    // by the same amount, the difference would stay the same and the test would fail.
    const auto distance = [&] {
        Test.RunSeconds(0.5f);
        return MustQ(wall, "parallax-layer-0").TransformPosition().x -
               MustQ(wall, "parallax-layer-1").TransformPosition().x;
    };
    const float before = distance();
    // Moves the scroller, whose change event makes the wall recompute the parallax position of its
    // tiles.
    MustQ<toolkit::ScrollView>(wall).SetScrollOffset({100, 0});
    // Asks for more than one unit, so that rounding alone can't pass for movement.
    EXPECT_GT(distance(), before + 1);
}

}  // namespace
}  // namespace ui
