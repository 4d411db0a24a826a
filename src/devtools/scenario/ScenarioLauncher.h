#pragma once

#include "devtools/scenario/MissionLoopScenario.h"

/// Starts the mission loop, one at a time. Main thread.
namespace devtools::ScenarioLauncher {

/// Ends as the loop does; the log tells of that too. An `InvalidOperationError` while one is
/// running, which goes on.
base::Task<> Start(int iterations, MissionLoopScenario::Options options = {});
/// Nothing while none is running.
void Cancel();
bool IsRunning();

}  // namespace devtools::ScenarioLauncher
