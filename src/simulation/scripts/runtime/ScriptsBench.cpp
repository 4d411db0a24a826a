/*
 * Two benchmarks that hand a ratio to base::Goal instead of a plain time: each divides the cost of
 * a script operation by that of a baseline measured in the same process. Both build their
 * simulation, script, entities and listeners before the measured loops, so only running the chain
 * or setting the variables is timed.
 */
#include "base/Bench.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

/// A chain of actions that do nothing, compared with the same number of function calls.
void ScriptNodes(benchmark::State& state) {
    constexpr int kNodes = 1000;
    std::string content = R"([{"class": "TrovGraph", "path": "Chain", "Nodes": [)";
    for (int i = 0; i < kNodes; ++i) {
        const std::string name = std::to_string(i);
        // The last node gets an empty `Out`: names run from "0" to "999", and a connection to
        // "1000" would lead nowhere and make loading fail.
        const std::string next = i + 1 < kNodes ? "\"" + std::to_string(i + 1) + ".In\"" : "";
        content += std::string(i ? "," : "") +
                   R"({"class": "ForEachActionNode", "ReadableName": ")" + name + R"(", "Out": [)" +
                   next + "]}";
    }
    TestSimulation simulation(content + "]}]", "Lattix/DB/Configs/FESimulationConfig");
    Frame& f = simulation.F;
    const TrovGraph& graph = *f.FindAsset<TrovGraph>("Chain");
    const EntityRef script = TrovScriptSystem::InitScript(f, simulation.World(), &graph);
    // IDs start at 1 while the generated names start at 0, so this is the node named "0", the head
    // of the chain.
    const TrovNode& first = graph.GetNode(1);
    const auto run = [&] {
        // Each run enters a new execution context, so the cost of setting that up is part of the
        // measured time, spread over the 1000 nodes.
        ExecutionContext::Use(f, simulation.World(), script, graph, [&](ExecutionContext& ctx) {
            ctx.Run(first, *first.FindPort<InputFlowPort>("In"));
        });
    };
    int called = 0;
    const std::vector<std::function<void()>> functions(kNodes, [&called] { ++called; });
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(1001, run, [&] {
            for (const auto& function : functions) function();
        });
        benchmark::DoNotOptimize(called);
    }
    base::Goal(state, times, 15);
}
BENCHMARK(ScriptNodes)->Iterations(1);

/// A change without listeners, compared with a change that a stacked value hides, for which no
/// listeners are looked up.
void VariableWithoutListeners(benchmark::State& state) {
    TestSimulation simulation({}, "Lattix/DB/Configs/FESimulationConfig");
    Frame& f = simulation.F;
    VariablesService& variables = Variables(f);
    const EntityRef entity = f.Create();
    const auto visible = VariableConstants::EntityDistance;
    const auto hidden = VariableConstants::TeamID;
    for (const auto variable : {visible, hidden}) variables.SetVariable(f, entity, variable, FP(0));
    variables.AddStack(f, entity, hidden, FP(1), 0);
    // The listeners are on the measured variable, but each on a new entity of its own. Setting it
    // on `entity` therefore has to look for listeners and finds none.
    for (int i = 0; i < 100; ++i) {
        variables.AddListener(f, f.Create(), visible,
                              &DynamicListener<StateNodeVariableListener>(f));
    }
    int value = 0;
    const auto measure = [&](AssetRef<VariableDef> variable) {
        return base::MedianSeconds(100, [&] {
            // The counter is shared by both variables and the loop below, so each write differs
            // from the value before it and counts as a change.
            for (int i = 0; i < 1000; ++i) variables.SetVariable(f, entity, variable, FP(++value));
        });
    };
    for (auto _ : state) variables.SetVariable(f, entity, visible, FP(++value));
    // The goal is computed apart from the loop above: 1000 writes per sample for each variable,
    // visible divided by hidden.
    base::Goal(state, measure(visible) / measure(hidden), 2);
}
BENCHMARK(VariableWithoutListeners);

}  // namespace
}  // namespace simulation
