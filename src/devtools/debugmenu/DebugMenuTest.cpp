/*
 * Checks the debug menu from single panels up to the running game. The first tests build panels or
 * a bare menu in a small test interface, run a few frames so that observables and layout take
 * effect, then read texts, count buttons or ask whether a point lies over UI. One compares the
 * laid-out document with a stored picture, and one loads the developer configs. The last starts a
 * whole game, opens the menu by touch and follows a tutorial from a pressed step to its highlight.
 * Its steps build on each other, as the menu's filter and the tutorial's progress carry over.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Operators.h"
#include "devtools/Developer.h"
#include "devtools/debugmenu/DebugMenuRoot.h"
#include "devtools/debugmenu/ExampleDebugMenu.h"
#include "devtools/debugmenu/TutorialsDebugMenu.h"
#include "engine/device/Device.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "game/startup/GameTesting.h"
#include "localserver/AssetsService.h"
#include "platform/data/AssetManager.h"
#include "platform/testing/Parse.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/toasts/ToastPresentationManager.h"

namespace devtools {
namespace {

/// Returns all texts in the element.
std::string Dump(toolkit::Element& element) {
    std::string text;
    for (auto* const label : element.All<toolkit::Label>()) {
        // Labels without text are left out, so the expected strings need no entries for blank
        // labels inside the controls.
        if (!label->Text().empty()) text += label->Text() + "|";
    }
    return text;
}

TEST(DebugMenu, APanelFollowsItsObservablesUntilItIsReplaced) {
    ui::TestInterface test;
    const auto hold = std::make_shared<DebugPanel>("Menu");
    DebugPanel& menu = *hold;
    DebugPanel& panel = menu.AddPanel("Fight");
    const base::BehaviorSubject<std::string> phase("idle");
    const base::BehaviorSubject<std::vector<std::string>> teams({"left", "right"});
    std::string told;
    // The panel subscribes to both subjects here, so the later OnNext calls alone must change its
    // texts, without adding the rows again.
    panel.AddLabelledValue("Phase:", phase);
    panel.AddLabelledList<std::string>(
        "Teams", teams, [](const std::string& team) { return base::Return(team); },
        {{"Heal", [&](const std::string& team) { told += "heal " + team + " "; }}});
    // "cellar" is not one of the options. The drop-down must accept such a saved value, and the
    // dump below shows that it doesn't appear as a label.
    panel.AddDropDown(
        "Arena", {"docks", "roof"}, [&](const std::string& it) { told += it; }, "cellar");
    // Neither options nor a callback: this must not break the panel.
    panel.AddDropDown("Nothing", {}, nullptr);
    // Added last, but the position -1 puts it before the other rows, which is why "First" leads
    // the dump.
    panel.AddLabel("First", {-1});
    test.Application.Run(2);
    EXPECT_EQ(Dump(panel), "First|Phase:|idle|Teams|left|right|Arena|Nothing|");
    phase.OnNext("attack");
    teams.OnNext({"left"});
    test.Application.Run(2);
    EXPECT_EQ(Dump(panel), "First|Phase:|attack|Teams|left|Arena|Nothing|");
    // Only the row "left" still exists, so the query finds its button and the callback receives
    // "left".
    panel.Q<toolkit::Button>("Heal")->Send(toolkit::ClickEvent());
    // Index 1 is "roof". Together with the button's text this gives "heal left " + "roof".
    panel.Q<toolkit::DropDown>()->SetIndex(1);
    EXPECT_EQ(told, "heal left roof");

    // A second panel of the same name takes the place of the first, so the menu still has one
    // child. The reference `panel` must not be used after this.
    menu.AddPanel("Fight");
    EXPECT_EQ(menu.Container().ChildCount(), 1);
}

TEST(DebugMenu, EnablesAndDisablesManyButtons) {
    ui::TestInterface test;
    const auto menu = std::make_shared<DebugPanel>("Menu");
    DebugMenuTest::AddTestPanel(*menu);
    DebugMenuTest::AddTestButtons(*menu);
    // Presses the button of that name and returns how many buttons in the menu are enabled
    // afterwards. Removed buttons aren't found, so removing and disabling lower the count alike.
    const auto press = [&](const char* name) {
        menu->Q<toolkit::Button>(name)->Send(toolkit::ClickEvent());
        int enabled = 0;
        for (const auto* const button : menu->All<toolkit::Button>())
            enabled += button->IsEnabled();
        return enabled;
    };
    // This button only logs, so the count is the starting one. The helpers add 30 buttons in the
    // subpanel and 1 + 30 + 1 in the menu, 62 together; the other two don't come from their
    // AddButton calls.
    EXPECT_EQ(press("Subpanel29"), 64);
    // Disables the 30 tracked buttons: 64 - 30 = 34. The second press enables them again.
    EXPECT_EQ(press("foobar42"), 34);
    EXPECT_EQ(press("foobar42"), 64);
    EXPECT_EQ(press("foobar24"), 34);
    // The buttons are already gone. Pressing again must neither fail nor remove others, and the
    // same holds for switching them with "foobar42".
    EXPECT_EQ(press("foobar24"), 34);
    EXPECT_EQ(press("foobar42"), 34);
}

TEST(DebugMenu, TouchesOnItDontReachTheFight) {
    ui::TestInterface test;
    DebugMenuRoot& menu = DebugMenuRoot::Create();
    // Stands for the fight's input, which asks its UIManager whether a touch belongs to the UI.
    const auto& fight = engine::Node::Create("Fight").AddComponent<ui::UIManager>();
    // Takes x as a fraction of the screen's width, at half its height. The frames run first
    // because the menu's shield and layout are updated per frame.
    const auto isKept = [&](float x) {
        test.Application.Run(2);
        const auto& device = engine::Device::Current();
        return fight.IsOverUI({device.ScreenWidth * x, device.ScreenHeight / 2.f});
    };
    EXPECT_FALSE(isKept(0.5f));
    menu.SetShow(true);
    EXPECT_TRUE(isKept(0.5f));
    // The shown menu leaves the right edge to the fight, so 0.9 of the width is still free.
    EXPECT_FALSE(isKept(0.9f));
    // While a drop-down is open, a touch beside the menu is kept from the fight too.
    menu.AddDropDown("Arena", {"docks"}, nullptr).Q<toolkit::DropDown>()->Open();
    EXPECT_TRUE(isKept(0.9f));
}

/// The menu's document on its own, without the game.
struct ShownMenu : IDebugMenuPanel {
    explicit ShownMenu(toolkit::Element& document) : Document(document) {}
    toolkit::Element& Container() override { return *Document.Q<toolkit::ScrollView>(); }
    toolkit::Element& Document;
};

TEST(DebugMenu, MatchesItsPicture) {
    EXPECT_TRUE(ui::LooksInEachShape("devtools/debugmenu/testing/Example", [](float width) {
        const base::TestClock clock;
        ui::TestInterface test({}, ui::TestInterface::Outputs::Offscreen, {}, {width, 720});
        const auto document = test.Interface.Documents().Layout("DebugMenu")->Instantiate();
        document->AddClass("layer");
        test.Interface.PanelOf({}).Root().Add(document);
        // No DebugMenuRoot runs here to show the container, so the test takes off the class that
        // hides it.
        document->Q("container")->RemoveClass("hidden");
        ShownMenu menu(*document);
        // One panel is opened and the next is left as it was added, so the picture covers both
        // looks.
        AddExampleMenu(menu).Open();
        menu.AddPanel("Tutorials");
        test.RunSeconds(0.5f);
        return test.Application.ReadScreen();
    }));
}

TEST(Developers, UseTheDeveloperConfigAndItsOverrides) {
    engine::Device::Current().ContentPath = "content/resources";
    EXPECT_EQ(LoadDeveloperConfig()->ID, "GameConfig_Debug");
    const auto fight = game::GameConfigLoader::TryLoadOverrideConfig("DeveloperFight");
    ASSERT_TRUE(fight);
    EXPECT_TRUE(fight->Gameplay.IsValid());
}

TEST(DebugMenu, OpensWithFourFingersOnTheHomeScreenAndStartsATutorial) {
    game::TestGame game(game::TestGame::AtHome());
    OpenTools();
    // The game is still starting. The test goes on once the toast manager exists, and takes the
    // menu's instance after that.
    ASSERT_TRUE(game.RunWhile([] { return !ui::ToastPresentationManager::Instance(); }));
    auto& menu = *DebugMenuRoot::Instance();
    EXPECT_FALSE(menu.Show());
    auto& input = game.Application->World().Input;
    // Sends the same phase for four fingers at x = 285, 570, 855 and 1140, then runs two frames so
    // that the game handles them.
    const auto touch = [&](engine::TouchPhase phase) {
        for (int finger = 1; finger <= 4; ++finger) {
            // The last finger is on the button PLAY.
            input.Push(
                engine::Finger{.Index = finger, .Position = {285.f * finger, 60}, .Phase = phase});
        }
        game.Application->Run(2);
    };
    touch(engine::TouchPhase::Began);
    EXPECT_TRUE(menu.Show());
    // Lifting the fingers must not toggle the menu back.
    touch(engine::TouchPhase::Ended);
    EXPECT_TRUE(menu.Show());
    // Gives a press on PLAY time to change the screen. It must not, since the fingers were meant
    // for the menu.
    game.Application->Run(30);
    EXPECT_EQ(ui::ScreenManager::Instance()->CurrentScreen()->Id(), "HomeMenuScreen");

    const auto& document = menu.SceneNode().GetComponent<ui::UIDocument>()->Root();
    for (auto* const panel : document->All<DebugPanel>()) {
        if (panel->Title == "Tutorials") panel->Open();
    }
    auto& page = *document->Q<TutorialsDebugMenu>();
    // Walks up from the element and stops at the first ancestor that is not displayed. Just
    // reaching the page means visible; the page itself and what lies above it are not examined.
    // The element must be inside the page.
    const auto isShown = [&page](const toolkit::Element* element) {
        while (element != &page && element->ResolvedStyle().Display != toolkit::Display::None) {
            element = element->Parent();
        }
        return element == &page;
    };
    // Returns the button names of the visible rows under a filter, each followed by a space.
    const auto steps = [&](const char* filter) {
        page.SetSearchFilter(filter);
        game.Application->Run(2);
        std::string shown;
        for (auto* const row : page.All({}, "debug-step")) {
            if (isShown(row)) shown += row->Q<toolkit::Button>()->Name() + " ";
        }
        return shown;
    };
    EXPECT_EQ(steps("pair"), "pair pair ");
    // The text is part of a tutorial's asset ID, not of a step's name, so that tutorial's step is
    // shown as a descendant of the match.
    EXPECT_EQ(steps("roster/aska"), "pair ");
    // The filter is case-sensitive.
    EXPECT_EQ(steps("Pair"), "");
    // The last filter hides this button, but queries and sent events reach it all the same.
    page.Q<toolkit::Button>("ready")->Send(toolkit::ClickEvent());
    const auto active = [&page] { return page.Q({}, "debug-step--active"); };
    // The highlight follows the player's progress, not the press, so it appears some frames later.
    ASSERT_TRUE(game.RunWhile([&] { return !active(); }));
    EXPECT_TRUE(active()->Q("ready"));

    // Two stages with the same name.
    game.Server.Get<localserver::AssetsService>().Put(
        "tutorials", "tutorials/debug_twice/a",
        platform::Parse<pursuits::TutorialsManager::Tutorial>(
            "stages {i_d: 'a' steps {i_d: 'first'}} stages {i_d: 'a' steps {i_d: 'second'}}"));
    // Makes the client fetch the tutorial just put on the server. The menu then rebuilds its list
    // because the assets differ.
    game::ManagerOf<platform::AssetManager>().ForceRefresh();
    ASSERT_TRUE(game.RunWhile([&] { return !page.Q("second"); }));
    // Both stages match through the tutorial's name, yet "first" is missing: the later stage "a"
    // has replaced the earlier one.
    EXPECT_EQ(steps("debug_twice"), "second ");
}

}  // namespace
}  // namespace devtools
