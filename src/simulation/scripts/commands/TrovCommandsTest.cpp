/*
 * Checks commands on their way from a client to a frame: their numbers in the protocol, their
 * fields after writing and reading, and their effect in a tick. The last test runs a separate
 * simulation for each game mode.
 */
#include <gtest/gtest.h>

#include "simulation/core/Log.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/scripts/commands/CommonCommandSystem.h"
#include "simulation/scripts/commands/ScriptCommands.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

using VariableConstants::EntityDistance;

TEST(TrovCommands, HaveFixedIdsInTheProtocol) {
    const TrovRules rules;
    const std::pair<const char*, int> cases[] = {{"CommandTagIn", 3},
                                                 {"CommandPlayScript", 6},
                                                 {"CommandSkipCinematic", 11},
                                                 {"CommandFrontEndStateNodeFlow", 12},
                                                 {"CommandDebugStopScript", 22}};
    for (const auto& [name, number] : cases) {
        // The first byte written is the number of the command, so adding or reordering commands
        // must not shift these numbers.
        EXPECT_EQ(rules.Commands().Write(*rules.Commands().Make(name))[0], number) << name;
    }
}

TEST(TrovCommands, SurviveSerialization) {
    const TrovRules rules;
    CommandPlayScript play;
    play.CommandID = 7;
    play.VariableValue = FP(3);
    const auto read = rules.Commands().TryRead(rules.Commands().Write(play));
    ASSERT_TRUE(read);
    EXPECT_EQ(base::TextOf(read->Class(), read.get()), base::TextOf(play));

    CommandGameMessage message;
    message.Args.resize(12);
    // Index 7 is the last one within the limit of 8 arguments; the other 4 of the 12 are left out
    // when writing.
    message.Args[7].Var = FP(5);
    const auto readMessage = std::dynamic_pointer_cast<const CommandGameMessage>(
        rules.Commands().TryRead(rules.Commands().Write(message)));
    ASSERT_TRUE(readMessage);
    ASSERT_EQ(readMessage->Args.size(), 8);
    EXPECT_EQ(readMessage->Args[7].Var.GetFP(), 5);
    EXPECT_EQ(message.Args.size(), 12) << "sending must not change the message";
}

TEST(CommonCommandSystem, IgnoresItsCommandsInPvPFights) {
    // In PvE, setting 1 and then 2 leaves 2, as the inner commands run in order. In PvP neither
    // runs, and the variable reads as 0.
    for (const auto& [mode, value] : {std::pair(TrovGameMode::PvE, 2), {TrovGameMode::PvP, 0}}) {
        TestSimulation simulation;
        // The mode is changed in a copy of the config, which is then given to a second simulation;
        // the first one only lends its rules and assets.
        auto config =
            std::make_shared<RuntimeConfig>(simulation.F.Context().RuntimeConfig<RuntimeConfig>());
        config->GameMode = mode;
        Simulation other(simulation.Content.Rules, simulation.Content.Assets, config, 60);
        Frame f(other.Context());
        other.Start(f);

        auto compound = std::make_shared<CompoundCommand>();
        for (int i = 1; i <= 2; ++i) {
            auto set = std::make_shared<CommandTutorialSetVariable>();
            set->Name = EntityDistance;
            set->Value = FP(i);
            compound->Commands.push_back(std::move(set));
        }
        TickInput input;
        input.Players[1].Command = compound;
        other.Tick(f, input, true);
        EXPECT_EQ(Variables(f).GetFloat(f, f.SingletonEntity<WorldComponent>(), EntityDistance),
                  value);
    }
}

}  // namespace
}  // namespace simulation
