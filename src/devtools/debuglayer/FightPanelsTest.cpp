/*
 * Checks the panels by their text, as a developer would read it. The fixture creates the layers
 * and adds the panels; a test then starts a fight, lets the application run some frames so that
 * the panels refresh, and compares the labels' text. Fights in the same test are kept in separate
 * scopes, so that one ends before the next begins.
 */
#include "devtools/debuglayer/FightPanels.h"

#include <gtest/gtest.h>

#include <regex>

#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/debuglayer/TeamPanels.h"
#include "devtools/debuglayer/TrainingModeLayer.h"
#include "devtools/testing/RunningFight.h"
#include "engine/device/Preferences.h"
#include "fight/input/InputDebugTrace.h"
#include "simulation/session/LoopbackRelay.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"

namespace devtools {

namespace {

using namespace std::chrono_literals;

struct FightPanels : testing::Test {
    FightPanels() {
        // Must come before the panels are added, since the camera switches are backed by
        // preferences and would otherwise start with values left by an earlier run.
        engine::Preferences::DeleteAll();
        AddFightPanels(Layer);
        Layer.SetShow(true);
    }

    /// Returns the panel's text; empty if it is hidden.
    std::string Read(const char* name, int frames = 3) {
        Test.Application.Run(frames);
        toolkit::Element& panel = *Layer.GetPanelIfExist(name);
        std::string text;
        if (panel.ResolvedStyle().Display == toolkit::Display::None) return text;
        // Ends each label with a line break. Panel titles aren't part of the result, which the
        // exact comparison for "Netcode" relies on.
        for (const auto* const label : panel.All<toolkit::Label>()) text += label->Text() + "\n";
        return text;
    }

    // Declared first, so the interface exists before the two layers are created.
    ui::TestInterface Test;
    TrainingModeLayer& Training = TrainingModeLayer::Create();
    DebugLayer& Layer = DebugLayer::Create();
};

TEST_F(FightPanels, ShowFrameDataInTrainingFights) {
    {
        // The argument `false` starts a match in which the panel must stay hidden.
        const RunningFight match(false);
        EXPECT_EQ(Read("Frame Data"), "");
    }
    RunningFight fight;
    // Describes one side with a finished measurement. The placeholders with dashes don't match, so
    // each side needs a move with hits and a measured advantage.
    const std::string side =
        "<b>Team \\d — [A-Z][A-Za-z ]+</b>\n"
        "Move: \\w+\n"
        "S \\d+ \\| A \\d+ \\(x\\d\\) \\| R \\d+ \\| T \\d+\n"
        "On Hit [+-]\\d+ \\| On Block [+-]\\d+\n"
        "<color=#\\w+>Measured: [+-]\\d+</color>\n";
    const std::regex both(side + side);
    std::string text;
    // Both sides must match at the same moment, which depends on how the fight goes. The loop
    // therefore reads after each tick and gives up after 1500.
    for (int tick = 0; tick < 1500 && !std::regex_match(text, both); ++tick) {
        fight.Step();
        text = Read("Frame Data", 1);
    }
    EXPECT_TRUE(std::regex_match(text, both)) << text;
}

TEST_F(FightPanels, ShowTheInputHistory) {
    const RunningFight fight;
    using namespace fight;
    using simulation::InputButtons;
    InputDebugTrace::Record(InputDebugEventKind::BlockStart, InputButtons::Block);
    InputDebugTrace::Record(InputDebugEventKind::Tap,
                            InputButtons::LightAttack | InputButtons::Block);
    InputDebugTrace::Record(InputDebugEventKind::BlockEnd, InputButtons::None);
    const std::string time = "\\[\\d+\\.\\d\\d\\] ", text = Read("Input History");
    // The events were recorded in the opposite order, since the panel puts the newest on top. The
    // pattern is anchored only at the start, so older events may follow.
    EXPECT_TRUE(std::regex_search(text, std::regex("^" + time + "Block end\n" + time +
                                                   "Tap  LA BL\n" + time + "Block start  BL\n")))
        << text;
}

TEST_F(FightPanels, CycleThroughTheTeamValuesWithTheDebugKey) {
    AddTeamPanels(Layer);
    Layer.GetPanelIfExist("TeamDebugPanel255")->Open();
    ToggleDebugMode();
    RunningFight fight;
    fight.Step(400);
    EXPECT_FALSE(Layer.GetPanelIfExist("TeamDebugPanel2")->IsOpen());
    ToggleDebugMode();  // opens both panels
    // Listed in the order in which the key steps through them. "State: " occurs in two modes, so
    // the check of the mode's name is what tells these apart.
    const std::pair<const char*, const char*> modes[] = {{"Main", "\nCan Attack: "},
                                                         {"Effects", "\nState: "},
                                                         {"Variables", "\nhp: [FP: "},
                                                         {"EntityManager", "\nState: "},
                                                         {"TimelineController", "\nCurr Anim: "}};
    for (const auto& [mode, told] : modes) {
        const std::string text = Read("TeamDebugPanel2");
        EXPECT_NE(text.find("-- " + std::string(mode) + " (press"), std::string::npos) << text;
        EXPECT_NE(text.find(told), std::string::npos) << text;
        ToggleDebugMode();
    }
    const std::string memory = Read("TeamDebugPanel255");
    EXPECT_NE(
        memory.find("Entity Count: " + std::to_string(fight.Game->VerifiedFrame()->EntityCount())),
        std::string::npos)
        << memory;
}

TEST_F(FightPanels, ShowNetworkStatistics) {
    {
        const RunningFight fight;
        EXPECT_EQ(Read("Netcode"),
                  "Conn: no network client (local game)\nRTT: -\nTraffic: -\nSim: -\n"
                  "Session: ping 0ms offset 0 pred 0 resim 0\n");
    }
    // Declared before the client and the fight, so it is destroyed after both.
    simulation::LoopbackRelay relay;
    relay.SetNetwork({.Delay = 40ms, .Jitter = 5ms, .Loss = 0.02});
    const std::shared_ptr<simulation::RelayClient> client = relay.CreateClient();
    client->Connect({});
    client->JoinOrCreateRoom("dojo", {});
    // Lets the client connect and enter the room before the fight receives it.
    for (int i = 0; i < 10; ++i) client->Service();
    const RunningFight fight(true, client);
    // The panel refreshes every quarter of a second and needs two samples for a rate, so one
    // second is enough to replace the dash after "Traffic:".
    Test.RunSeconds(1);
    const std::string text = Read("Netcode");
    EXPECT_TRUE(text.starts_with("Conn: Connected local room dojo players 1\nRTT: ")) << text;
    EXPECT_NE(text.find(" B/s\nSim: ON lag 40/40ms jitter 5ms loss 2/2%\n"), std::string::npos)
        << text;
}

}  // namespace
}  // namespace devtools
