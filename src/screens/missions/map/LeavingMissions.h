#pragma once

#include "base/Task.h"
#include "missions/state/MissionWithState.h"

namespace ui {

namespace MissionMapUtils {
/// Opens the screen on which the player selects missions of that type.
void GoToMissionTypeSelect(const std::string& missionId, const std::string& missionType);
}  // namespace MissionMapUtils

/// Returns to the home screen. The mission isn't ended.
void LeaveMissionMap();

/// Completes a mission that has been won. Afterwards the player returns to the mission that it
/// interrupted, if any, or else to where the next one is selected.
base::Task<> CompleteAndLeaveMissionMap(const missions::MissionPtr& mission, bool withRewards);

}  // namespace ui
