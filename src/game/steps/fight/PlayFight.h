#pragma once

#include <string>

#include "base/Task.h"

namespace game {

struct FightResult {
    std::string Winner;  ///< the player's name; empty after a draw
    double Seconds = 0;  ///< of the simulation's time
};

/// Plays a fight of the content on this device, from its asset's path, and returns to the state in
/// which the game is now. Ends with an error when the fight can't start or breaks off.
base::Task<FightResult> PlayFight(std::string fight);

}  // namespace game
