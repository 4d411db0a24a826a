/*
 * Runs small script graphs in a test simulation and compares the traced nodes or the resulting
 * variables with expected text. Each test describes its nodes in a string and passes it to
 * TraceScript with the input where the flow enters, a number of ticks and an owner entity.
 * Callbacks given to TraceScript run once per tick, so they can read or change variables while
 * nodes are active. Some tests share one simulation between their cases, so variables carry over
 * from case to case.
 */
#include <gtest/gtest.h>

#include "simulation/model/ScriptComponents.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/DataFlow.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

constexpr char kFrontEnd[] = "Lattix/DB/Configs/FESimulationConfig";
// Also closes the node set: it begins with the comma after the previous node and ends with the
// outermost brace, so it has to be the last piece of the text.
constexpr char kWorld[] = ", 'World': {'class': 'GetEntityNode', 'Option': 'World'}}";

TEST(VariableNodes, CalculateValues) {
    // Dividing by 0 gives 0, modulo by 0 returns A, and a remainder takes the sign of A, so -7.5
    // modulo 2 is -1.5. The number 1 doesn't equal true. Array matching has a direction: T4 in B
    // matches its ancestor T1 in A, but T1 in B doesn't match T4 in A, and ExactMatchOnly rules
    // out matches by ancestry.
    const struct {
        const char* Node;  // the settings of node X
        const char* Value;
    } cases[] = {
        {"'class': 'MathNode', 'Operation': 'Multiply', 'A': '0.5', 'B': '-3'", "[FP: -1.5]"},
        {"'class': 'MathNode', 'Operation': 'Divide', 'A': '7', 'B': '0'", "[FP: 0]"},
        {"'class': 'MathNode', 'Operation': 'Modulo', 'A': '-7.5', 'B': '2'", "[FP: -1.5]"},
        {"'class': 'MathNode', 'Operation': 'Modulo', 'A': '7', 'B': '0'", "[FP: 7]"},
        {"'class': 'LogicNode', 'Operation': 'And', 'A': 'false'", "[bool: False]"},
        {"'class': 'LogicNode', 'Operation': 'NOr', 'A': '0', 'B': 'false'", "[bool: True]"},
        {"'class': 'ComparisonNode', 'Comparison': 'EqualTo', 'A': '1', 'B': 'true'",
         "[bool: False]"},
        {"'class': 'ComparisonNode', 'Comparison': 'LessThanOrEqual', 'A': '1', 'B': '1'",
         "[bool: True]"},
        {"'class': 'ClampNode', 'A': '5', 'B': '1', 'C': '3'", "[FP: 3]"},
        {"'class': 'RandomNode', 'MinInclusive': 3.2, 'MaxInclusive': 3.9, 'IntegerOnly': true",
         "[FP: 3]"},
        {"'class': 'ArrayOperationsNode', 'Operation': 'ContainsAny', 'A': 'Low.Output',"
         " 'B': 'High.Output'",
         "[bool: False]"},
        {"'class': 'ArrayOperationsNode', 'Operation': 'ContainsAll', 'A': 'High.Output',"
         " 'B': 'Low.Output'",
         "[bool: True]"},
        {"'class': 'ArrayOperationsNode', 'Operation': 'ContainsAll', 'A': 'High.Output',"
         " 'B': 'Low.Output', 'ExactMatchOnly': true",
         "[bool: False]"},
        {"'class': 'ContainsDescendantNode', 'Array': 'Low.Output', 'Tag': 'Top.Output'",
         "[bool: False]"},
    };
    // Each tag is the parent of the next one.
    TestSimulation simulation(R"([
        {"class": "Tag", "path": "T0"}, {"class": "Tag", "path": "T1", "Parent": "T0"},
        {"class": "Tag", "path": "T2", "Parent": "T1"}, {"class": "Tag", "path": "T3", "Parent": "T2"},
        {"class": "Tag", "path": "T4", "Parent": "T3"}])",
                              kFrontEnd);
    for (const auto& [node, value] : cases) {
        // Set pulls X.Output when it runs, so X needs no flow of its own. Operands such as '-3'
        // are wires that the linker turns into constant nodes. High, Low and Top supply what such
        // a literal can't express: the arrays [T1] and [T4], and the tag T0.
        const std::string nodes =
            "{'Set': {'class': 'SetVariableNode', 'Entity': 'World.Output', 'Value': 'X.Output',"
            "         'VariableName': 'Lattix/DB/Strings/Variables/EntityDistance'},"
            " 'High': {'class': 'ConstantNode', 'Value': {'VariableType': 'ArrayPtr',"
            "          'ArrayValue': [{'VariableType': 'Asset_Ref', 'AssetRefValue': 'T1'}]}},"
            " 'Low': {'class': 'ConstantNode', 'Value': {'VariableType': 'ArrayPtr',"
            "         'ArrayValue': [{'VariableType': 'Asset_Ref', 'AssetRefValue': 'T4'}]}},"
            " 'Top': {'class': 'ConstantNode',"
            "         'Value': {'VariableType': 'Asset_Ref', 'AssetRefValue': 'T0'}},"
            " 'X': {" +
            std::string(node) + "}" + kWorld;
        TraceScript(simulation, {node, "Set.In", nodes.c_str(), 1}, simulation.World());
        // The text contains the type, so FP 0 and bool False count as different results.
        EXPECT_EQ(ToString(Variables(simulation.F)
                               .GetVariable(simulation.F, simulation.World(),
                                            VariableConstants::EntityDistance)),
                  value)
            << node;
    }
}

TEST(VariableNodes, ChangeAVariableWhileTheyAreActive) {
    TestSimulation simulation(R"([{"class": "DataFlow", "path": "Glow", "Default": 0.25}])",
                              kFrontEnd);
    Frame& f = simulation.F;
    const EntityRef world = simulation.World();
    const AssetRef<DataFlow> glow(AssetGuid::FromPath("Glow"));
    Variables(f).SetVariable(f, world, VariableConstants::EntityDistance, FP(1));
    Variables(f).SetVariableBase(f, world, VariableConstants::slide_distance, 10);
    const auto read = [&] {
        return Variables(f).GetFloat(f, world, VariableConstants::EntityDistance).ToString() + " " +
               Variables(f).GetFloat(f, world, VariableConstants::slide_distance).ToString() + " " +
               DataFlow::GetValue(f, world, glow).ToString();
    };
    const std::string nodes =
        "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Stack.Begin', 'Modify.Begin',"
        "                                                'Glow.Begin']},"
        " 'Stack': {'class': 'StackNode', 'Target': 'World.Output', 'Value': '5',"
        "           'Variable': 'Lattix/DB/Strings/Variables/EntityDistance'},"
        " 'Modify': {'class': 'ApplyVariableModifierStateNode', 'Target': 'World.Output',"
        "            'AdditiveModifier': '2', 'MultiplicativeModifier': '0.5',"
        "            'Variable': 'Lattix/DB/Strings/Variables/slide_distance'},"
        " 'Glow': {'class': 'SetDataFlowStateNode', 'Target': 'World.Output', 'Value': '3',"
        "          'DataFlow': 'Glow'}" +
        std::string(kWorld);
    std::string during;
    TraceScript(simulation, {"", "Fork.In", nodes.c_str(), 2}, world,
                [&](int) { during = read(); });
    // Stack replaces 1 by 5. Modify yields 10 * (1 + 0.5) + 2 = 17, so the multiplier is added to
    // 1 and the additive part isn't scaled. Glow is set to 3 but reads as 1.
    EXPECT_EQ(during, "5 17 1");
    // The changes last only as long as the nodes: after the run, the variable, the base value and
    // the default of the data flow show through again.
    EXPECT_EQ(read(), "1 10 0.25");
}

// The node is aborted as soon as it changes the world's variable. That happens when it begins, or
// when its target changes in tick 2.
TEST(VariableNodes, CanBeAbortedByTheirOwnChanges) {
    const std::string modify =
        "'class': 'ApplyVariableModifierStateNode', 'AdditiveModifier': '5', 'Target': 'T.Output',"
        " 'Variable': 'Lattix/DB/Strings/Variables/slide_distance'";
    const std::string stack =
        "'class': 'StackNode', 'Value': '5', 'Target': 'T.Output',"
        " 'Variable': 'Lattix/DB/Strings/Variables/slide_distance'";
    // With Watch first, slide_distance is still 0 and the condition false. X then raises it to 5,
    // and the True output aborts X while it is still beginning, so neither Begun nor Below may
    // run. With X first, Watch starts with a true condition and fires in tick 2, when X leaves the
    // world and the value there drops back to 0.
    const struct {
        std::string Node;
        const char* Order;
        const char* When;
        const char* Trace;
    } cases[] = {
        {modify, "'Watch.Begin', 'X.Begin'", "True", "1 Fork, 1 Stop"},
        {stack, "'Watch.Begin', 'X.Begin'", "True", "1 Fork, 1 Stop"},
        {modify, "'X.Begin', 'Watch.Begin'", "False", "1 Fork, 1 Begun, 1 Below, 2 Stop"},
        {stack, "'X.Begin', 'Watch.Begin'", "False", "1 Fork, 1 Begun, 1 Below, 2 Stop"},
    };
    for (const auto& each : cases) {
        TestSimulation simulation({}, kFrontEnd);
        Frame& f = simulation.F;
        const EntityRef world = simulation.World();
        const EntityRef other = f.Create();
        // T reads this variable, so X first targets the world, whose slide_distance is the one
        // that Watch compares.
        Variables(f).SetVariable(f, world, VariableConstants::Attacker, world);
        const std::string nodes =
            "{'Fork': {'class': 'ForEachActionNode', 'Out': [" + std::string(each.Order) +
            "]}, 'Watch': {'class': 'BooleanSwitchNode', 'Condition': 'High.Output', '" +
            each.When +
            "': ['X.Abort', 'Stop.In']},"
            " 'High': {'class': 'ComparisonNode', 'Comparison': 'GreaterThan', 'A': 'Now.Output',"
            "          'B': '1'},"
            " 'Now': {'class': 'GetVariableNode', 'Entity': 'World.Output',"
            "         'VariableName': 'Lattix/DB/Strings/Variables/slide_distance'},"
            " 'T': {'class': 'GetVariableNode', 'Entity': 'World.Output',"
            "       'VariableName': 'Lattix/DB/Strings/Variables/Attacker'},"
            " 'X': {'OnBegin': ['Begun.In'], 'Subgraph': ['Below.In'], " +
            each.Node + "}" + kWorld;
        std::string values;
        EXPECT_EQ(TraceScript(simulation, {"", "Fork.In", nodes.c_str(), 3}, world,
                              [&](int tick) {
                                  // Moves the target of X to the other entity. In the cases where
                                  // X was aborted in tick 1, this must have no effect.
                                  if (tick == 2) {
                                      Variables(f).SetVariable(f, world,
                                                               VariableConstants::Attacker, other);
                                  }
                                  values.clear();
                                  for (const EntityRef entity : {world, other}) {
                                      values += Variables(f)
                                                    .GetFloat(f, entity,
                                                              VariableConstants::slide_distance)
                                                    .ToString() +
                                                " ";
                                  }
                              }),
                  each.Trace)
            << each.Node;
        // These are the values after the last tick. An abort in the middle of the node's own
        // change must leave the effect neither on the old target nor on the new one.
        EXPECT_EQ(values, "0 0 ") << each.Node;
    }
}

// A subgraph that is queued when the node ends must not start afterward, because nothing would end
// it.
TEST(FlowNodes, DoNotStartSubgraphsAfterTheirEnd) {
    TestSimulation simulation({}, kFrontEnd);
    // OnBegin aborts X while Below.In is still waiting in the queue. Only OnAbort may lead
    // anywhere then, so the trace holds End but no Below, even though a second tick follows.
    EXPECT_EQ(
        TraceScript(simulation,
                    {"", "X.Begin",
                     "{'X': {'class': 'WaitNode', 'WaitDuration': '9', 'OnBegin': ['X.Abort'],"
                     "       'Subgraph': ['Below.In'], 'OnAbort': ['End.In']}}",
                     2},
                    simulation.World()),
        "1 End");
}

// A team may have only one fighter.
TEST(VariableNodes, SkipMissingEntities) {
    constexpr char kVariable[] = "'Lattix/DB/Strings/Variables/slide_distance'";
    // A, B and C form a chain, and all of them take their entity from Bench. If one of them threw
    // or stopped the flow because there is no such entity, the trace would break off before End.
    const std::string nodes =
        std::string("{'A': {'class': 'SetVariableBaseNode', 'Value': '5',") +
        "'Entity': 'Bench.Output', 'Out': ['B.In'], 'Variable': " + kVariable +
        "}, 'B': {'class': 'ModifyResourceNode', 'Amount': '5',"
        "'Entity': 'Bench.Output', 'Out': ['C.Begin'], 'Variable': " +
        kVariable +
        "}, 'C': {'class': 'StackNode', 'Value': '5', 'Target': 'Bench.Output',"
        "'OnBegin': ['End.In'], 'Variable': " +
        kVariable + "}, 'Bench': {'class': 'GetEntityNode', 'Option': 'BenchFighter'}}";
    TestFight fight([](RuntimePlayer& player) { player.BenchCharacter = {}; });
    EXPECT_EQ(TraceScript(fight, {"", "A.In", nodes.c_str(), 2}, fight.Main(1)), "1 A, 1 B, 1 End");
}

// At the end of tick 3, something else sets the variable to 1.
TEST(VariableNodes, MoveAVariableToATargetValue) {
    // A rate of 120 moves the variable by 2 per tick, which means 60 ticks per second. A duration
    // of 0.116 is then 6.96 ticks, of which six are used: 12 / 6 = 2 per tick. After the change to
    // 1, the default continues with 8 regardless, KeepResume spreads the remaining 11 over three
    // ticks (4.67, 8.33, 12), and KeepStop ends the node at once without Finished.
    const struct {
        const char* Settings;
        const char* Values;  // after each tick
        // Finished and End are separate: in the last case the step from 6 to 8 is capped at 7 and
        // reports Finished in tick 4, but the node stays active and no End follows.
        const char* Trace;
    } cases[] = {
        {"'TargetValue': '12', 'Duration': '0.116'", "2 4 6 8 10 12 12", "6 Finished, 6 End"},
        {"'TargetValue': '12', 'Duration': '0.116', 'OnChaseVarModified': 'KeepResume'",
         "2 4 6 5 8 12 12", "6 Finished, 6 End"},
        {"'TargetValue': '12', 'Duration': '0.116', 'OnChaseVarModified': 'KeepStop'",
         "2 4 6 1 1 1 1", "3 End"},
        {"'TargetValue': '7', 'Rate': '120', 'RemainActiveAfterComplete': true", "2 4 6 7 7 7 7",
         "4 Finished"},
    };
    TestSimulation simulation({}, kFrontEnd);
    Frame& f = simulation.F;
    const EntityRef world = simulation.World();
    // The variable outlives each case, for example with 12 after the first one, so the cases rely
    // on InitialValue to start from 0 again.
    for (const auto& [settings, values, trace] : cases) {
        const std::string nodes =
            "{'Chase': {'class': 'ChaseVarNode', 'TargetEntity': 'World.Output',"
            "           'InitialValue': '0', 'OnFinished': ['Finished.In'], 'OnEnd': ['End.In'],"
            "           'OutputVariable': 'Lattix/DB/Strings/Variables/EntityDistance', " +
            std::string(settings) + "}" + kWorld;
        std::string seen;
        const auto read = [&] {
            const FP value = Variables(f).GetFloat(f, world, VariableConstants::EntityDistance);
            seen += (seen.empty() ? "" : " ") + std::to_string(RoundToInt(value));
        };
        EXPECT_EQ(TraceScript(simulation, {settings, "Chase.Begin", nodes.c_str(), 7}, world,
                              [&](int tick) {
                                  // Reading comes before the change, so the third entry is still
                                  // the node's own 6, and the effect of the 1 shows from the
                                  // fourth entry on.
                                  read();
                                  if (tick != 3) return;
                                  Variables(f).SetVariable(
                                      f, world, VariableConstants::EntityDistance, FP(1));
                              }),
                  trace)
            << settings;
        EXPECT_EQ(seen, values) << settings;
    }
}

}  // namespace
}  // namespace simulation
