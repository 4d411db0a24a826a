#pragma once

#include <string>

#include "base/Task.h"

namespace game {

/// Leads the player on in a mission: to his team before it begins, then to the choice of who fights
/// next, with home behind it. One that is over is completed, and the player sees what it gives.
base::Task<> GoToMission(std::string missionId);

}  // namespace game
