#pragma once

#include <memory>

#include "devtools/scenario/MissionLoopScenario.h"

namespace game {
struct GameConfig;
}

/// Starts the mission loop, one at a time. Main thread.
namespace devtools::ScenarioLauncher {

/// Ends as the loop does; the log tells of that too. An `InvalidOperationError` while one is
/// running, which goes on.
base::Task<> Start(int iterations, MissionLoopScenario::Options options = {});
/// Nothing while none is running.
void Cancel();
bool IsRunning();

/// A memory snapshot at home after each round.
MissionLoopScenario::Options TakingMemorySnapshots();

/// What the game is started with for the loop: the player is led home, past launcher and tutorials.
/// Null stands for the config of releases.
std::shared_ptr<game::GameConfig> ConfigFor(std::shared_ptr<game::GameConfig> config);

}  // namespace devtools::ScenarioLauncher
