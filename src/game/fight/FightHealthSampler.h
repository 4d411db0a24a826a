#pragma once

#include "modes/fighting/FightingManager.h"

namespace game {

/// Tells the server how the running fight goes: nothing before both sides are on the field, and for
/// the last time when one of them has no health left.
modes::FightSampleResult SampleFightHealth(modes::FightingManager::FightSample& sample);

}  // namespace game
