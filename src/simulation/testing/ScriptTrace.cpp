/*
 * Turns a ScriptCase into a TrovGraph asset, runs it in a TestSimulation and writes down which of
 * its nodes ran in which tick. GraphContent completes the short node list to a full graph,
 * TraceScript starts that graph and collects node events through the listener of ScriptExecution,
 * and CheckScripts compares the traces with the expected ones. The cases of one CheckScripts call
 * share a simulation, so what one case changes in the world is still there for the next.
 */
#include "simulation/testing/ScriptTrace.h"

#include "base/Json.h"
#include "base/Text.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

namespace {

const std::string kStart = "Start";
const std::string kTick = "Tick";

// Single quotes become double quotes before parsing, so a string in a case can't contain an
// apostrophe.
std::string GraphContent(const ScriptCase& script, const std::string& path) {
    base::Json nodes = base::ParseJson(base::ReplaceAll(script.Nodes, "'", "\""));
    // The start node fires the port under test and also a ticking node with a period of one frame.
    // "Tick", the target of that node, is left undefined here, so the loop over the wires below
    // adds it.
    nodes[kStart] = {{"class", "OnStartNode"}, {"Out", {script.Start, "Ticks.Begin"}}};
    nodes["Ticks"] = {
        {"class", "TickingStateNode"}, {"PeriodFrames", "1"}, {"OnTick", {kTick + ".In"}}};
    // Wires are collected first because adding nodes while iterating over `nodes` would disturb
    // the iteration.
    std::vector<std::string> wires;
    for (const base::Json& node : nodes) {
        for (const base::Json& port : node) {
            // A port is recognized by its shape alone: a nonempty array that begins with a string.
            // Its other elements must then be strings too.
            if (!port.is_array() || port.empty() || !port[0].is_string()) continue;
            for (const base::Json& wire : port) wires.push_back(wire.get<std::string>());
        }
    }
    for (const std::string& wire : wires) {
        // The node is the part before the first dot: "Done.In" leads to "Done".
        const std::string name = wire.substr(0, wire.find('.'));
        if (!nodes.contains(name)) nodes[name] = {{"class", "ForEachActionNode"}};
    }
    base::Json graph{{"class", "TrovGraph"},
                     {"path", path},
                     {"LifetimeSettings", {{"RunDuringIntro", true}, {"RunAfterFightEnd", true}}}};
    for (auto& [name, node] : nodes.items()) {
        node["ReadableName"] = name;
        graph["Nodes"].push_back(node);
    }
    return base::Json::array({graph}).dump();
}

}  // namespace

std::string TraceScript(TestSimulation& simulation, const ScriptCase& script, EntityRef owner,
                        const std::function<void(int tick)>& duringTick) {
    Frame& f = simulation.F;
    // The frame number keeps paths apart when a case runs again later: case "Wait" in frame 12
    // becomes "Test/Scripts/12Wait".
    const std::string path = "Test/Scripts/" + std::to_string(f.Number()) + script.Case;
    simulation.Content.Assets.AddContent(GraphContent(script, path));

    const AssetRef<TrovGraph> reference(f.Context().Assets.IdOf(path));
    const TrovGraph& graph = TrovGraph::Get(f, reference);
    std::string trace;
    const int start = f.Number();
    auto& listener = f.Service<ScriptExecution>().Listener;
    // Set before InitScript, so that events during the start are recorded as well. The lambda
    // refers to local variables of this call.
    listener = [&](const NodeEvent& event) {
        // Ignore other scripts, such as those of the fighters.
        if (event.Node.ID > graph.Nodes.size() || &graph.GetNode(event.Node.ID) != &event.Node) {
            return;
        }
        const int tick = f.Number() - start;
        const std::string& name = event.Node.ReadableName;
        // The helper node drives the callback, but like the start node it stays out of the trace.
        if (name == kTick && duringTick) duringTick(tick);
        if (name == kStart || name == kTick) return;
        if (!trace.empty()) trace += ", ";
        trace += std::to_string(tick) + " " + name;
    };
    const EntityRef entity = TrovScriptSystem::InitScript(f, owner, reference);
    simulation.Run(script.Ticks);
    // Must be reset before this function returns, because the lambda refers to its locals. Doing
    // it before Destroy also keeps the teardown out of the trace.
    listener = nullptr;
    f.Destroy(entity);
    simulation.Run();
    return trace;
}

std::string CheckScripts(TestSimulation& simulation, std::span<const ScriptCase> cases) {
    std::string differences;
    for (const ScriptCase& each : cases) {
        const std::string trace = TraceScript(simulation, each, simulation.World());
        if (trace == each.Trace) continue;
        // Only the actual trace is reported, as in "Wait: 1 Hit, 5 Done", which can be copied into
        // the case if the change is intended.
        differences += std::string(each.Case) + ": " + trace + "\n";
    }
    return differences;
}

}  // namespace simulation
