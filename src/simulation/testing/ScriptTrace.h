#pragma once

#include "simulation/testing/TestSimulation.h"

namespace simulation {

/// A small visual script, and the ticks in which its actions are expected to run.
struct ScriptCase {
    const char* Case;
    const char* Start;  // the port where the script starts, such as "Wait.Begin"
    /// The nodes by name, in JSON with single quotes. If a connection leads to a node that isn't
    /// defined, a node that does nothing is added, so that it appears in the trace.
    const char* Nodes;
    int Ticks;
    const char* Trace;  // such as "1 Hit, 4 Done"; ticks are counted from the start of the script
};

/// Runs the script on the entity and returns its trace. The script is destroyed afterward.
/// `duringTick` is called within each tick.
std::string TraceScript(TestSimulation& simulation, const ScriptCase& script, EntityRef owner,
                        const std::function<void(int tick)>& duringTick = nullptr);

/// Runs all cases on the world entity, one after the other. Returns an empty string if all traces
/// are as expected, and the differences otherwise.
std::string CheckScripts(TestSimulation& simulation, std::span<const ScriptCase> cases);

}  // namespace simulation
