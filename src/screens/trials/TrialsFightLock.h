#pragma once

#include <functional>

#include "missions/state/MissionWithState.h"

/// Dialogs that replace the cash-out dialog while a fight isn't over. The mission may be null.
namespace ui::TrialsFightLock {

/// If the player has left a fight, asks whether to abandon it and returns true.
bool PromptIfLocked(const missions::MissionPtr& mission, std::function<void()> onAbandon);
/// If a fight is in progress, says so and returns true. Fights that the player has left don't
/// count.
bool InformIfFightInProgress(const missions::MissionPtr& mission);

}  // namespace ui::TrialsFightLock
