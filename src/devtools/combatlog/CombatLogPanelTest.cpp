/*
 * Runs the combat log panel over a running fight and checks what it shows and what it does to the
 * clock. `ReadFight` records the fight's events in a log and reads the panel's elements back, so
 * that the tests can compare the visible entries with the recorded ones. The clock's time scale is
 * shared between the fight, the panel and the tests, which is why one test sets it by hand to play
 * the part of a pause menu.
 */
#include "devtools/combatlog/CombatLogPanel.h"

#include <gtest/gtest.h>

#include "devtools/testing/RunningFight.h"
#include "engine/core/World.h"
#include "engine/device/Preferences.h"
#include "simulation/session/Runners.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/UIDocument.h"

namespace devtools {
namespace {

/// A fight with a combat log, and the panel that shows it.
struct ReadFight {
    // The members are built in the order of their declaration, so the fight and the panel exist
    // before the body runs. The handler is in place before the 1200 steps, so that the log
    // receives the events they raise.
    explicit ReadFight(ui::TestInterface& test) : Test(test) {
        Log = &game::CombatLog::Begin();
        Listening = simulation::Runners::Instance().OnEvent<simulation::EventCombatLog>(
            [this](const auto& event, const auto& game) {
                Log->Add(*game.VerifiedFrame(), event);
            });
        Fight.Step(1200);
    }

    /// Returns the types of the visible events, one letter each.
    std::string Shown() {
        // The panel updates in `LateUpdate`, so frames must pass before its entries and their
        // styles can be read.
        Test.Application.Run(2);
        std::string types;
        const auto& list = Panel.SceneNode().GetComponent<ui::UIDocument>()->Root();
        const auto entries = list->Q<toolkit::ScrollView>("events")->Children();
        // Entry i stands for record i, and a hidden entry keeps its index. The log must hold at
        // least as many records as the list has entries.
        for (size_t i = 0; i < entries.size(); ++i) {
            if (entries[i]->ResolvedStyle().Display == toolkit::Display::None) continue;
            types += base::TextOf(Log->Records()[i].Type)[0];
        }
        return types;
    }
    float TimeScale() const { return engine::World::Current().Clock.timeScale; }
    template <class T>
    T& Part(const char* name) {
        return *Panel.SceneNode().GetComponent<ui::UIDocument>()->Root()->Q<T>(name);
    }

    ui::TestInterface& Test;
    game::CombatLog* Log;
    base::Subscription Listening;
    RunningFight Fight;
    CombatLogPanel& Panel = CombatLogPanel::Create();
};

TEST(CombatLogPanel, PausesTheFightWhileItIsOpen) {
    ui::TestInterface test;
    ReadFight fight(test);
    EXPECT_EQ(fight.Shown(), "");
    fight.Panel.SetShow(true);
    EXPECT_EQ(fight.TimeScale(), 0);
    EXPECT_EQ(fight.Shown().size(), fight.Log->Records().size());
    fight.Part<toolkit::Toggle>("pause").SetValue(false);
    EXPECT_EQ(fight.TimeScale(), 1);
    // Pauses again, so that closing has to bring the clock back from 0 to 1.
    fight.Part<toolkit::Toggle>("pause").SetValue(true);
    test.Tap(fight.Part<toolkit::Button>("close"));
    EXPECT_FALSE(fight.Panel.Show());
    EXPECT_EQ(fight.TimeScale(), 1);
    // The pause menu is open below the panel.
    engine::World::Current().Clock.timeScale = 0;
    // The clock stands at 0 before the panel opens, so closing must leave it there.
    fight.Panel.SetShow(true);
    fight.Panel.SetShow(false);
    EXPECT_EQ(fight.TimeScale(), 0);
    // Here the clock changes while the panel is open, and closing must not put back the 0 it had
    // before.
    fight.Panel.SetShow(true);
    engine::World::Current().Clock.timeScale = 1;  // the pause menu is closed
    fight.Panel.SetShow(false);
    EXPECT_EQ(fight.TimeScale(), 1);
}

TEST(CombatLogPanel, ShowsWhetherTheFightIsPaused) {
    ui::TestInterface test;
    CombatLogPanel& panel = CombatLogPanel::Create();
    panel.SetShow(true);
    const auto& root = panel.SceneNode().GetComponent<ui::UIDocument>()->Root();
    EXPECT_FALSE(root->Q<toolkit::Toggle>("pause")->Value());  // there is no fight to pause
}

TEST(CombatLogPanel, MatchesItsPicture) {
    EXPECT_TRUE(ui::LooksInEachShape("devtools/combatlog/testing/CombatLog", [](float width) {
        ui::TestInterface test({}, ui::TestInterface::Outputs::Offscreen, {}, {width, 720});
        ReadFight fight(test);
        fight.Panel.SetShow(true);
        fight.Shown();
        const auto& events = fight.Part<toolkit::ScrollView>("events").Children();
        // Opens the twelfth entry from the end, so the list needs at least 12. The cast throws if
        // that entry isn't a foldout.
        dynamic_cast<toolkit::Foldout&>(**(events.end() - 12)).SetValue(true);
        test.RunSeconds(0.2f);
        return test.Application.ReadScreen();
    }));
}

}  // namespace
}  // namespace devtools
