/*
 * Drives the developer scripts and the controls panel through running fights and checks the
 * outcome. The script tests call a function, step the fight so that the request takes effect, and
 * then read variables from the verified frame. The panel test instead runs two fights in turn
 * against one debug layer.
 */
#include "devtools/debuglayer/DebugScripts.h"

#include <gtest/gtest.h>

#include "devtools/debuglayer/ControlsPanel.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/testing/RunningFight.h"
#include "fight/core/Frames.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/variables/VariablesService.h"
#include "ui/foundation/InterfaceTesting.h"

namespace devtools {
namespace {

using namespace simulation;

struct DebugScripts : testing::Test {
    // The members are built before this body runs, so the interface and the fight already exist
    // when the options are created.
    DebugScripts() { GameplayDebugOptions::Create(); }

    Frame& F() const { return fight::ForQuery(*Fight.Game->VerifiedFrame()); }
    EntityRef Main(int team) const {
        return TeamUtils::GetMainFighter(F(), TeamUtils::GetTeamByID(F(), team));
    }
    float Value(int team, AssetRef<VariableDef> variable) const {
        return Variables(F()).GetFloat(F(), Main(team), variable).ToFloat();
    }

    ui::TestInterface Test;
    RunningFight Fight;
};

TEST_F(DebugScripts, ToggleInvulnerabilityOfBothTeams) {
    // Sums the variable over both main fighters: 0 + 0 when neither is protected, 1 + 1 = 2 when
    // both are.
    const auto protection = [this] {
        return Value(1, VariableConstants::indestructible) +
               Value(2, VariableConstants::indestructible);
    };
    EXPECT_EQ(protection(), 0);
    DebugScriptUtils::ToggleGodmode();
    Fight.Step(8);
    EXPECT_EQ(protection(), 2);
    DebugScriptUtils::ToggleGodmode();
    Fight.Step(8);
    EXPECT_EQ(protection(), 0);

    // Without ticks in between, as while the fight is paused.
    DebugScriptUtils::ToggleGodmode();
    // The second call doesn't undo the first, because no tick has passed in which the script could
    // be confirmed as running. A single later toggle must still clear everything.
    DebugScriptUtils::ToggleGodmode();
    Fight.Step(16);
    EXPECT_GT(protection(), 0);
    DebugScriptUtils::ToggleGodmode();
    Fight.Step(16);
    EXPECT_EQ(protection(), 0);
    EXPECT_TRUE(GameplayDebugOptions::Instance()->ActiveScripts().empty());
}

TEST_F(DebugScripts, LetTheAIRepeatOneAction) {
    const auto& script = GameplayDebugOptions::Instance()->TrainingMode.AIScripts.at(0);
    DebugScriptUtils::ToggleGodmode();
    Fight.Step(300);
    const auto attacks = [this] {
        Fight.Step(60);  // an attack may still be in progress
        int ticks = 0;
        for (int i = 0; i < 600; ++i) {
            Fight.Step();
            // The main fighter is looked up again on each tick, so the count follows a change of
            // fighter.
            ticks += FightingUtils::IsAttacking(F(), Main(2));
        }
        return ticks;
    };
    DebugScriptUtils::RunAIScript(script, IntentType::Block);
    EXPECT_EQ(attacks(), 0);
    DebugScriptUtils::RunAIScript(script, IntentType::None);
    EXPECT_GT(attacks(), 0);
}

TEST_F(DebugScripts, AllowSpecialMovesWithoutEnergy) {
    // Energy is stored on the team's entity rather than on a fighter, so `Value` can't read it.
    const auto energy = [this] {
        return Variables(F())
            .GetFloat(F(), TeamUtils::GetTeamByID(F(), 2), VariableConstants::energy)
            .ToInt();
    };
    Fight.Step(100);
    DebugSpecialButtonPressed(2, 1);
    Fight.Step(2);
    EXPECT_GE(energy(), 200);
}

TEST(ControlsPanel, ResetsInEachFight) {
    ui::TestInterface test;
    DebugLayer& layer = DebugLayer::Create();
    AddControlsPanel(layer);
    const auto touchControls = [&]() -> toolkit::Toggle& {
        return *layer.GetPanelIfExist("Controls")->Q<toolkit::Toggle>();
    };
    {
        const RunningFight fight;
        touchControls().SetValue(false);
    }
    // The first fight ended with its scope, after its toggle was switched off. The second must
    // find it on again.
    const RunningFight fight;
    EXPECT_TRUE(touchControls().Value());
}

}  // namespace
}  // namespace devtools
