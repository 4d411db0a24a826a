#pragma once

#include <functional>
#include <string>

#include "missions/state/MissionWithState.h"

/// The steps before a mission begins.
namespace ui::MissionStartHelper {

/// Opens the team selection for the mission. If another mission of its kind is running, the player
/// first chooses between the two. Players who can't pay for the rewards are warned.
void CheckPlayerCurrencyForMissionStart(const missions::MissionPtr& mission);

/// Lets the player return to the running mission of that category or abandon it, after which
/// `startNew` is called. Returns false if no mission but the inspected one is running.
bool ShowMissionInProgressModal(const std::string& inspectedMissionId,
                                const std::string& activityCategory,
                                std::function<void()> startNew);

}  // namespace ui::MissionStartHelper
