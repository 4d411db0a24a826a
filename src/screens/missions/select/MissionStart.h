#pragma once

#include <functional>
#include <string>

#include "missions/state/MissionWithState.h"

/// The road into a mission that hasn't begun.
namespace ui::MissionStartHelper {

/// Leads to the choice of its team. First, whoever is in another mission of its kind chooses which
/// it shall be, and whoever can't pay for its rewards is warned.
void CheckPlayerCurrencyForMissionStart(const missions::MissionPtr& mission);

/// Lets the player go to the running mission of that category, or give it up, which is followed by
/// `startNew`. False if there is none but the one that he wants to begin.
bool ShowMissionInProgressModal(const std::string& inspectedMissionId,
                                const std::string& activityCategory,
                                std::function<void()> startNew);

}  // namespace ui::MissionStartHelper
