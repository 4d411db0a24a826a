#pragma once

#include "modes/fighting/FightingManager.h"

namespace game {

/// Fills a report of the running fight for the server. Skips the sample while one of the teams
/// isn't on the field yet, and asks to stop sampling when a team has no health left.
modes::FightSampleResult SampleFightHealth(modes::FightingManager::FightSample& sample);

}  // namespace game
