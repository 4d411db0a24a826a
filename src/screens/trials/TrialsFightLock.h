#pragma once

#include <functional>

#include "missions/state/MissionWithState.h"

/// What the player is told before an offer, as long as a fight isn't over. The mission may be null.
namespace ui::TrialsFightLock {

/// Asks whether to abandon the fight that was left. False where there is none.
bool PromptIfLocked(const missions::MissionPtr& mission, std::function<void()> onAbandon);
/// False for a fight that was left, too.
bool InformIfFightInProgress(const missions::MissionPtr& mission);

}  // namespace ui::TrialsFightLock
