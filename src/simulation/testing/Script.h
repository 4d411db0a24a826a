#pragma once

#include <filesystem>
#include <string>

namespace simulation {

class AssetDatabase;
class GameRules;

/// Runs a simulation as described by a text file, and compares its events with those that the file
/// expects. In a second run, wrong predictions are simulated and rolled back in each tick, which
/// must not change the result. Returns an empty string if everything matches, and the first
/// difference otherwise.
///
///     # Two players; the second misses.
///     config {"Seed": 5, "SimulationConfig": "Toy/Config"}
///     player 0 {"PlayerNickname": "Ann"}
///     10 buttons 0 LightAttack Block      held from tick 10 on
///     11 buttons 0
///     20 command 1 CommandDropBalls {"Count": 3}
///     run 60
///     show EventBallCaught                only these events; without this line, all
///     expect
///     14 EventBallCaught {Ball: #1, ...}  entities are numbered in order of appearance
///     checksum 8F0C...                    of the last tick; omit it while the rules still change
///
/// If the environment variable UPDATE_SCRIPTS is 1, everything below `expect` is replaced by the
/// actual result. Review the differences before you commit them.
std::string CheckScript(const GameRules& rules, AssetDatabase& assets,
                        const std::filesystem::path& file);

}  // namespace simulation
