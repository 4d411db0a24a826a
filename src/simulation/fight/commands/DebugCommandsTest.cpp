/*
 * Tests the debug commands by sending them through the player input of a fight. DebuggedFight
 * serializes a command, reads it back, hands it to player 0 and runs the fight, after which the
 * tests inspect the frame. They cover killing fighters until the match ends, toggling the AI,
 * setting energy, and playing and stopping a script.
 */
#include "simulation/fight/commands/DebugCommands.h"

#include <gtest/gtest.h>

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

struct DebuggedFight : TestFight {
    using TestFight::TestFight;

    template <class C>
    void Send(const std::function<void(C&)>& fill) {
        auto command = std::make_shared<C>();
        fill(*command);
        // Serialize the command, as if it came from a device.
        _input.Players[0].Command =
            Content.Rules.Commands().TryRead(Content.Rules.Commands().Write(*command));
        Run();
        // Clearing the input keeps later runs from sending the command again.
        _input = {};
    }
    void KillRight() {
        Send<CommandDebugKillMainCharacter>([this](auto& kill) { kill.Team = Team(2); });
    }
};

// Nothing protects a fighter from this command, and a fighter is only killed once.
TEST(DebugCommands, KillTheFightersOneAfterTheOther) {
    DebuggedFight fight;
    // Read before the kill, because this fighter becomes the main one afterwards.
    const EntityRef bench = fight.Bench(2);
    Variables(fight.F).SetVariable(fight.F, fight.Main(2), VariableConstants::indestructible,
                                   FP(1));
    // Runs the fight until it leaves the given state. The limit of 1000 runs makes a state that
    // never ends fail the test instead of hanging it.
    const auto runWhile = [&fight](WorldStateType state) {
        for (int i = 0; i < 1000 && WorldStateMachine::GetWorldState(fight.F) == state; ++i) {
            fight.Run();
        }
        return WorldStateMachine::GetWorldState(fight.F);
    };
    fight.KillRight();
    // Sent while the first fighter is already down, so it must not cost the team its second one.
    fight.KillRight();
    EXPECT_EQ(runWhile(WorldStateType::KO), WorldStateType::Fight);
    EXPECT_EQ(fight.Main(2), bench);
    fight.KillRight();
    // With no partner left, the KO leads to the outro instead of back to the fight.
    EXPECT_EQ(runWhile(WorldStateType::KO), WorldStateType::Outro);
    EXPECT_EQ(TeamUtils::GetWinningTeam(fight.F), fight.Team(1));
}

TEST(DebugCommands, ToggleTheAI) {
    DebuggedFight fight;
    const auto toggle = [&fight](FP difficulty) {
        fight.Send<CommandDebugToggleAI>([&](auto& command) {
            command.Team = fight.Team(2);
            command.Difficulty = difficulty;
        });
        const auto* ai = fight.F.TryGet<AIComponent>(fight.Main(2));
        // -1 stands for a fighter without an AI.
        return ai ? ai->Difficulty : FP(-1);
    };
    EXPECT_EQ(toggle(0.5_fp), 0.5_fp);
    EXPECT_EQ(toggle(0), -1);
    // Difficulty 0 falls back to the 0.5 from the first toggle, which outlives the removal of the
    // AI.
    EXPECT_EQ(toggle(0), 0.5_fp);
}

TEST(DebugCommands, SetEnergyOfTeamsOnly) {
    DebuggedFight fight;
    // Only the team entity may take the value. For the fighter and the null entity, the variable
    // must still read 0.
    for (const EntityRef entity : {fight.Team(1), fight.Main(1), EntityRef()}) {
        fight.Send<CommandDebugSetEnergy>([entity](auto& command) {
            command.Team = entity;
            command.Energy = 250;
        });
        const FP energy = Variables(fight.F).GetFloat(fight.F, entity, VariableConstants::energy);
        EXPECT_EQ(energy, entity == fight.Team(1) ? 250 : 0);
    }
}

TEST(DebugCommands, StartAndStopScripts) {
    // The extra content defines a graph at the path "Script", and the reference below derives its
    // GUID from that same path.
    DebuggedFight fight({}, R"([{"class": "TrovGraph", "path": "Script"}])");
    const AssetRef<TrovGraph> graph(AssetGuid::FromPath("Script"));
    const auto find = [&] {
        for (auto [entity, script] : fight.F.Filter<ScriptComponent>()) {
            if (script.Graph == graph) return entity;
        }
        return EntityRef();
    };
    fight.Send<CommandDebugPlayScript>([&](auto& play) {
        play.TargetEntity = fight.Main(1);
        play.Script = graph;
        play.VariableName = VariableConstants::EntityDistance;
        play.VariableValue = FP(3);
    });
    const EntityRef script = find();
    // The checks below need an existing entity, so the test ends here if no script was started.
    ASSERT_TRUE(script);
    EXPECT_EQ(Variables(fight.F).GetFloat(fight.F, script, VariableConstants::EntityDistance), 3);
    EXPECT_EQ(fight.F.Get<ChildComponent>(script).Owner, fight.Main(1));
    fight.Send<CommandDebugStopScript>([&](auto& stop) { stop.ScriptEntity = script; });
    EXPECT_FALSE(find());
}

}  // namespace
}  // namespace simulation
