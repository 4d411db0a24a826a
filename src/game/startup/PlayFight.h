#pragma once

#include <string>

#include "base/Task.h"

namespace game {

struct FightResult {
    std::string Winner;    ///< the player's name; empty after a draw
    bool WasLeft = false;  ///< true if the player left before the fight was decided
    double Seconds = 0;    ///< duration in simulation time
};

/// Plays a fight on this device and then returns to the current game state. `name` is a fight of
/// the local content ("FirstFight") or one of the server ("standalonefight/fte"), which gets the
/// result. `isTraining` applies to local fights only and is meant for developers. If the fight
/// can't start or breaks off, the player sees an error message, and the task fails.
base::Task<FightResult> PlayFight(std::string name, bool isTraining = false);

}  // namespace game
