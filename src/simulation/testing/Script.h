#pragma once

#include <filesystem>
#include <string>

namespace simulation {

class AssetDatabase;
class GameRules;

/// Runs a simulation from a text file and compares what happens with what the file says. Each tick
/// is also predicted wrongly and taken back, which must not change anything. The answer is empty if
/// all is well, else it tells the first difference.
///
///     # Two players; the second misses.
///     config {"Seed": 5, "SimulationConfig": "Toy/Config"}
///     player 0 {"PlayerNickname": "Ann"}
///     10 buttons 0 LightAttack Block      held from tick 10 on
///     11 buttons 0
///     20 command 1 CommandDropBalls {"Count": 3}
///     run 60
///     show EventBallCaught                only these events; all without this line
///     expect
///     14 EventBallCaught {Ball: #1, ...}  entities are numbered as they appear
///     checksum 8F0C...                    of the last tick; leave it out while rules still change
///
/// With UPDATE_SCRIPTS=1 in the environment everything below `expect` is written anew: read the
/// difference before you commit it.
std::string CheckScript(const GameRules& rules, AssetDatabase& assets,
                        const std::filesystem::path& file);

}  // namespace simulation
