#pragma once

#include "simulation/testing/TestSimulation.h"

namespace simulation {

/// A small visual script, and which of its actions run in which ticks.
struct ScriptCase {
    const char* Case;
    const char* Start;  // what the script begins with: "Wait.Begin"
    /// The nodes by name, in JSON with single quotes. Where flow leads to a node that isn't there,
    /// one that does nothing is added, so that the trace shows it.
    const char* Nodes;
    int Ticks;
    const char* Trace;  // "1 Hit, 4 Done", counted from the script's first tick
};

/// Runs the script on the entity, and returns its trace. Afterwards it is gone. `duringTick` is
/// called within each tick.
std::string TraceScript(TestSimulation& simulation, const ScriptCase& script, EntityRef owner,
                        const std::function<void(int tick)>& duringTick = nullptr);

/// Runs all on the world, one after the other. The answer is empty if all traces are as they should
/// be, else it tells the differences.
std::string CheckScripts(TestSimulation& simulation, std::span<const ScriptCase> cases);

}  // namespace simulation
