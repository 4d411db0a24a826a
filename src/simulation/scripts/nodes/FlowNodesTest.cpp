#include <gtest/gtest.h>

#include "simulation/testing/ScriptTrace.h"

namespace simulation {
namespace {

constexpr char kFrontEnd[] = "Lattix/DB/Configs/FESimulationConfig";

TEST(Scripts, RunTheirFlowInOrder) {
    TestSimulation simulation({}, kFrontEnd);
    const ScriptCase cases[] = {
        {"breadth first", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['A.In', 'B.In']},"
         " 'A': {'class': 'ForEachActionNode', 'Out': ['AfterA.In']},"
         " 'B': {'class': 'ForEachActionNode', 'Out': ['AfterB.In']}}",
         1, "1 Fork, 1 A, 1 B, 1 AfterA, 1 AfterB"},
        {"past a disabled node", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Off.In', 'On.In']},"
         " 'Off': {'class': 'ForEachActionNode', 'EnableCondition': 'false',"
         "         'Out': ['Never.In']}}",
         1, "1 Fork, 1 On"},
        {"a subgraph ends before its starter", "Outer.Begin",
         "{'Outer': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '2',"
         "           'Subgraph': ['Through.In'], 'OnEnd': ['OuterEnd.In']},"
         " 'Through': {'class': 'ForEachActionNode', 'Out': ['Inner.Begin']},"
         " 'Inner': {'class': 'WaitForFramesNode', 'OnEnd': ['InnerEnd.In'],"
         "           'OnFinished': ['Never.In']}}",
         5, "1 Through, 3 InnerEnd, 3 OuterEnd"},
        {"a subgraph that leads back to its starter", "Wait.Begin",
         "{'Wait': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '1',"
         "          'Subgraph': ['Back.In'], 'OnEnd': ['End.In']},"
         " 'Back': {'class': 'ForEachActionNode', 'Out': ['Wait.Begin']}}",
         4, "1 Back, 2 End"},
    };
    EXPECT_EQ(CheckScripts(simulation, cases), "");
}

}  // namespace
}  // namespace simulation
