#pragma once

#include <string>

#include "base/Task.h"

namespace game {

/// Leads the player on in a mission: to the choice of who fights next, with home behind it. One that
/// is won is completed instead, and the player sees what it gives.
base::Task<> GoToMission(std::string missionId);

}  // namespace game
