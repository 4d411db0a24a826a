/*
 * Runs tables of small scripts and compares which nodes ran in which tick with an expected trace.
 * The tables cover the order of the flow, branches and loops, and waiting; the last test changes
 * variables from outside while a script is running. A trace entry is the tick and the node's name.
 * Nodes that are only named as a target, such as Done, need no definition to be traced, and a node
 * called Never must not appear.
 */
#include <gtest/gtest.h>

#include "simulation/model/MatchComponents.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

constexpr char kFrontEnd[] = "Lattix/DB/Configs/FESimulationConfig";

// The order is breadth first: A and B both run before anything behind A. A disabled node drops its
// whole branch. A state that ends takes its subgraph with it, and the inner node reports first:
// Outer begins in tick 1 and ends two frames later, so InnerEnd and then OuterEnd follow in tick
// 3. Inner has no duration and is cut off, which is an end but not a finish.
TEST(Scripts, RunTheirFlowInOrder) {
    TestSimulation simulation({}, kFrontEnd);
    // Entering an active state again neither restarts it nor runs its subgraph twice, otherwise
    // the case that leads back to Wait would never settle. Aborting an idle node does nothing, and
    // aborting an active one triggers `OnAbort` but not `OnEnd`. When a script ends itself, the
    // flow that is still queued is dropped, and its active states go without `OnEnd` or `OnAbort`.
    const ScriptCase cases[] = {
        {"breadth first", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['A.In', 'B.In']},"
         " 'A': {'class': 'ForEachActionNode', 'Out': ['AfterA.In']},"
         " 'B': {'class': 'ForEachActionNode', 'Out': ['AfterB.In']}}",
         1, "1 Fork, 1 A, 1 B, 1 AfterA, 1 AfterB"},
        {"skips a disabled node", "Fork.In",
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
        {"aborted", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Idle.Abort', 'Wait.Begin', 'Stop.In']},"
         " 'Idle': {'class': 'WaitForFramesNode', 'OnAbort': ['Never.In']},"
         " 'Wait': {'class': 'WaitForFramesNode', 'OnAbort': ['Aborted.In'],"
         "          'OnEnd': ['Never.In']},"
         " 'Stop': {'class': 'ForEachActionNode', 'Out': ['Wait.Abort']}}",
         2, "1 Fork, 1 Stop, 1 Aborted"},
        {"ends itself", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Wait.Begin', 'End.In', 'Never.In']},"
         " 'Wait': {'class': 'WaitForFramesNode', 'OnEnd': ['Never.In'], 'OnAbort': ['Never.In']},"
         " 'End': {'class': 'DestroyScriptNode', 'Out': ['Never.In']}}",
         2, "1 Fork, 1 End"},
    };
    EXPECT_EQ(CheckScripts(simulation, cases), "");
}

// Any number but zero counts as true, here 2. The two chance nodes use the ends of their scales, 1
// of 1 and 0 of 100, so the result doesn't depend on the roll. An empty array makes the loop fall
// back to `Count`.
TEST(Scripts, BranchAndRepeat) {
    TestSimulation simulation({}, kFrontEnd);
    // Loop shows how iterations are spread over time: the first wait lasts from tick 1 to 2, the
    // second begins at once and lasts until 3, and the completion in tick 3 finds no iteration
    // left, so Done follows in the same tick. With zero iterations the node still begins and ends
    // properly. Clock has a period of half a frame and therefore ticks twice per update, starting
    // with the first.
    const ScriptCase cases[] = {
        {"by a condition", "If.In",
         "{'If': {'class': 'BooleanActionNode', 'Condition': '2', 'True': ['Yes.In'],"
         "        'False': ['No.In']}}",
         1, "1 If, 1 Yes"},
        {"by chance", "Gate.In",
         "{'Gate': {'class': 'ChanceGateNode', 'Chance01': '1', 'Success': ['Sure.In'],"
         "          'Failure': ['Never.In']},"
         " 'Sure': {'class': 'ChanceGateNode', 'Chance0100': '0', 'Success': ['Never.In'],"
         "          'Failure': ['Out.In']}}",
         1, "1 Gate, 1 Sure, 1 Out"},
        {"a fractional number of times, each time until its end", "Each.In",
         "{'Each': {'class': 'ForEachActionNode', 'Count': '1.5', 'ForEachOutput': ['A.In'],"
         "          'Out': ['Done.In']},"
         " 'A': {'class': 'ForEachActionNode', 'Out': ['B.In']}}",
         1, "1 Each, 1 A, 1 B, 1 A, 1 B, 1 Done"},
        {"a number of times with an empty array", "Each.In",
         "{'Each': {'class': 'ForEachActionNode', 'Array': 'Nobody.Output', 'Count': '2',"
         "          'ForEachOutput': ['A.In'], 'Out': ['Done.In']},"
         " 'Nobody': {'class': 'ConstantNode', 'Value': {'VariableType': 'ArrayPtr'}}}",
         1, "1 Each, 1 A, 1 A, 1 Done"},
        {"each time after the previous one has ended", "Loop.Begin",
         "{'Loop': {'class': 'ForLoopStateNode', 'Iterations': '2', 'OnIteration': ['Wait.Begin'],"
         "          'OnEnd': ['Done.In']},"
         " 'Wait': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '1',"
         "          'OnFinished': ['Turn.In']},"
         " 'Turn': {'class': 'ForEachActionNode', 'Out': ['Loop.IterationComplete']}}",
         5, "2 Turn, 3 Turn, 3 Done"},
        {"a duration of zero", "Loop.Begin",
         "{'Loop': {'class': 'ForLoopStateNode', 'Iterations': '0', 'OnBegin': ['Begin.In'],"
         "          'OnIteration': ['Never.In'], 'OnEnd': ['Done.In']}}",
         1, "1 Begin, 1 Done"},
        {"by time", "Clock.Begin",
         "{'Clock': {'class': 'TickingStateNode', 'PeriodFrames': '0.5', 'OnTick': ['T.In']}}", 2,
         "1 T, 1 T, 2 T, 2 T"},
    };
    EXPECT_EQ(CheckScripts(simulation, cases), "");
}

// The tick in which a wait begins doesn't count. The wait of 0.05 seconds starts in tick 1 and
// finishes in tick 4, after three updates, which is 0.05 * 60. A wait of zero finishes in the tick
// in which it begins.
TEST(Scripts, WaitForATimeOrACondition) {
    TestSimulation simulation({}, kFrontEnd);
    // If the condition is already true, the node doesn't begin at all, so neither `OnBegin` nor
    // `OnFinished` may appear. In the last case Wait has no duration, so only the condition can
    // finish it. Set changes the variable in tick 3, and Wait must react in that same tick.
    const ScriptCase cases[] = {
        {"seconds", "Wait.Begin",
         "{'Wait': {'class': 'WaitNode', 'WaitDuration': '0.05', 'ActiveSubgraph': ['Active.In'],"
         "          'OnFinished': ['Finished.In'], 'OnEnd': ['End.In']}}",
         5, "1 Active, 4 Finished, 4 End"},
        {"no time", "Wait.Begin",
         "{'Wait': {'class': 'WaitNode', 'WaitDuration': '0', 'OnFinished': ['Finished.In']}}", 2,
         "1 Finished"},
        {"the condition is already true", "Wait.Begin",
         "{'Wait': {'class': 'WaitNode', 'Condition': 'true', 'OnBegin': ['Never.In'],"
         "          'OnFinished': ['Never.In']}}",
         2, ""},
        {"the condition becomes true later", "Fork.In",
         "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Wait.Begin', 'Timer.Begin']},"
         " 'Wait': {'class': 'WaitNode', 'Condition': 'Speed.Output',"
         "          'OnFinished': ['Finished.In']},"
         " 'Timer': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '2',"
         "           'OnFinished': ['Set.In']},"
         " 'Set': {'class': 'SetVariableNode', 'Entity': 'World.Output', 'Value': '1',"
         "         'VariableName': 'Lattix/DB/Strings/Variables/EntityDistance'},"
         " 'Speed': {'class': 'GetVariableNode', 'Entity': 'World.Output',"
         "           'VariableName': 'Lattix/DB/Strings/Variables/EntityDistance'},"
         " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
         4, "1 Fork, 3 Set, 3 Finished"},
    };
    EXPECT_EQ(CheckScripts(simulation, cases), "");
}

// The switch depends on a variable of an entity that is itself stored in another variable.
TEST(Scripts, ReactToChangesOfTheirInputs) {
    TestSimulation simulation({}, kFrontEnd);
    Frame& f = simulation.F;
    VariablesService& variables = Variables(f);
    const EntityRef first = f.Create();
    const EntityRef second = f.Create();
    const auto set = [&](EntityRef entity, auto name, const TrovVariable& value) {
        variables.SetVariable(f, entity, name, value);
    };
    // The condition depends on a chain: World holds a reference to another entity, whose distance
    // is compared with 5. A change at either link has to reach the switch.
    const ScriptCase script{
        "", "Switch.Begin",
        "{'Switch': {'class': 'BooleanSwitchNode', 'Condition': 'IsFar.Output',"
        "            'TrueSubgraph': ['Far.Begin'], 'FalseSubgraph': ['Near.Begin']},"
        " 'Far': {'class': 'WaitNode', 'OnBegin': ['GetsFar.In'], 'OnEnd': ['LeavesFar.In']},"
        " 'Near': {'class': 'WaitNode', 'OnBegin': ['GetsNear.In'], 'OnEnd': ['LeavesNear.In']},"
        " 'IsFar': {'class': 'ComparisonNode', 'A': 'Distance.Output', 'B': '5',"
        "           'Comparison': 'GreaterThan'},"
        " 'Distance': {'class': 'GetVariableNode', 'Entity': 'Other.Output',"
        "              'VariableName': 'Lattix/DB/Strings/Variables/EntityDistance'},"
        " 'Other': {'class': 'GetVariableNode', 'Entity': 'World.Output',"
        "           'VariableName': 'Lattix/DB/Strings/Variables/Attacker'},"
        " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
        6, ""};
    set(simulation.World(), VariableConstants::Attacker, first);
    // No distance is set at first, which isn't greater than 5, so the script begins with Near. At
    // each switch the old subgraph leaves before the new one begins.
    EXPECT_EQ(
        TraceScript(simulation, script, simulation.World(),
                    [&](int tick) {
                        // 4 is still not greater than 5, so the trace has no entry for this tick.
                        if (tick == 2) set(first, VariableConstants::EntityDistance, FP(4));
                        if (tick == 3) set(first, VariableConstants::EntityDistance, FP(9));
                        // Only the reference changes here. The second entity has no distance yet,
                        // so the switch goes back to Near.
                        if (tick == 4) set(simulation.World(), VariableConstants::Attacker, second);
                        // The script must have stopped depending on the first entity. Its new
                        // distance would satisfy the condition, but tick 5 leaves no entry.
                        if (tick == 5) set(first, VariableConstants::EntityDistance, FP(10));
                        // This shows that the script now follows the second entity.
                        if (tick == 6) set(second, VariableConstants::EntityDistance, FP(6));
                    }),
        "1 GetsNear, 3 LeavesNear, 3 GetsFar, 4 LeavesFar, 4 GetsNear, 6 LeavesNear, 6 GetsFar");
}

}  // namespace
}  // namespace simulation
