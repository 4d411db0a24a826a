#pragma once

#include <string>

#include "base/Task.h"

namespace game {

struct FightResult {
    std::string Winner;    ///< the player's name; empty after a draw
    bool WasLeft = false;  ///< before it was decided
    double Seconds = 0;    ///< of the simulation's time
};

/// Plays a fight on this device, and returns to the state in which the game is now: one of the
/// content ("FirstFight"), or one of the server's ("standalonefight/fte"), which is told of it.
/// Developers may train in those of the content. When the fight can't start or breaks off, the
/// player is told so there, and it ends with the error.
base::Task<FightResult> PlayFight(std::string name, bool isTraining = false);

}  // namespace game
