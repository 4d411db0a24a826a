#pragma once

#include "devtools/scenario/MissionLoopScenario.h"

/// Runs the mission loop, one at a time. Main thread.
namespace devtools::ScenarioLauncher {

/// Starts the loop. The task completes or fails with it, and the result is logged. Throws an
/// `InvalidOperationError` if a loop is already running, which then continues.
base::Task<> Start(int iterations, MissionLoopScenario::Options options = {});
/// Does nothing if no loop is running.
void Cancel();
bool IsRunning();

/// Returns options that take a memory snapshot at home after each round.
MissionLoopScenario::Options TakingMemorySnapshots();

}  // namespace devtools::ScenarioLauncher
