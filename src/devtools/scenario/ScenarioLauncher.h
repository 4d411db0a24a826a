#pragma once

#include <memory>

#include "devtools/scenario/MissionLoopScenario.h"

namespace game {
struct GameConfig;
}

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

/// Returns the configuration to start the game with for the loop. It leads straight home, without
/// the launcher and the tutorials. Null stands for the release configuration.
std::shared_ptr<game::GameConfig> ConfigFor(std::shared_ptr<game::GameConfig> config);

}  // namespace devtools::ScenarioLauncher
