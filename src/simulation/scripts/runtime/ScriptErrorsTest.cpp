/*
 * Runs scripts that fail at different stages, from reading the graph to updating an active node.
 * Each error must say which script and which place it comes from, and must leave the execution
 * state as if nothing had run.
 */
#include <gtest/gtest.h>

#include "simulation/scripts/runtime/ExecutionContext.h"
#include "simulation/testing/ScriptTrace.h"

namespace simulation {
namespace {

TEST(ScriptErrors, ContainTheScriptAndTheNode) {
    // Two cases need a limit at run time. A loop through a `WaitNode` isn't rejected as endless
    // when the graph is read, but with a duration of 0 it never pauses and hits the step limit. A
    // message that triggers its own sender starts a run inside the previous one until the depth
    // reaches 10.
    const struct {
        const char* Start;
        const char* Nodes;
        // Only a part of the message. The unconnected `BooleanActionNode` appears twice, to check
        // both the inner error and the text that is put around it.
        const char* Error;
    } cases[] = {
        {"A.In", "{'A': {'class': 'FlyNode'}}", "Nodes[0]: no class FlyNode"},
        {"A.In", "{'A': {'class': 'ForEachActionNode', 'Out': ['A.Out']}}",
         "node A: no port to connect to at A.Out"},
        {"Begin.In",
         "{'A': {'class': 'MinNode', 'A': 'B.Output'}, 'B': {'class': 'MinNode', 'B': 'A.Output'}}",
         "node A: its value depends on itself (circular connection)"},
        {"A.In",
         "{'A': {'class': 'ForEachActionNode', 'Out': ['B.In']},"
         " 'B': {'class': 'ForEachActionNode', 'Out': ['A.In']}}",
         "node A: its flow forms an endless loop"},
        {"A.In", "{'A': {'class': 'BooleanActionNode'}}",
         "on node A: The required input Condition isn't connected"},
        {"A.In",
         "{'A': {'class': 'ForEachActionNode', 'Out': ['B.Begin']},"
         " 'B': {'class': 'WaitNode', 'WaitDuration': '0', 'OnFinished': ['B.Begin']}}",
         "The script's flow exceeds the maximum number of steps"},
        {"A.In",
         "{'A': {'class': 'SendGameMessageNode', 'Target': 'World.Output',"
         "       'GameMessage': 'Lattix/DB/GameMessages/OnFTEEvent'},"
         " 'B': {'class': 'OnGameMessageNode', 'Scope': 'World', 'Out': ['A.In'],"
         "       'GameMessageType': 'Lattix/DB/GameMessages/OnFTEEvent'},"
         " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
         "on node A: Exceeded max script execution depth (10)!"},
        {"A.In", "{'A': {'class': 'BooleanActionNode'}}", "Error while initializing script Test"},
        {"A.Begin",
         "{'A': {'class': 'ChaseVarNode', 'TargetEntity': 'World.Output',"
         "  'OutputVariable': 'Lattix/DB/Strings/Variables/hp'},"
         " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
         "Error while running script Test"},
    };
    for (const auto& [start, nodes, error] : cases) {
        TestSimulation simulation({}, "Lattix/DB/Configs/FESimulationConfig");
        // Stays empty if nothing is thrown, which fails both searches below.
        std::string message;
        try {
            TraceScript(simulation, {"Bad", start, nodes, 1}, simulation.World());
        } catch (const std::exception& caught) {
            message = caught.what();
        }
        EXPECT_NE(message.find("Bad"), message.npos) << message;
        EXPECT_NE(message.find(error), message.npos) << message;
        const ScriptExecution& execution = simulation.F.Service<ScriptExecution>();
        // The exception leaves through all nested runs, and each has to take back its own level.
        // Otherwise, later scripts would reach the depth limit too early.
        EXPECT_EQ(execution.Depth, 0);
        EXPECT_TRUE(execution.ShuttingDown.empty());
    }
}

}  // namespace
}  // namespace simulation
