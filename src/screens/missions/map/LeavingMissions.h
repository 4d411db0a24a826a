#pragma once

#include "base/Task.h"
#include "missions/state/MissionWithState.h"

namespace ui {

namespace MissionMapUtils {
/// To the screen from which missions of that type are chosen.
void GoToMissionTypeSelect(const std::string& missionId, const std::string& missionType);
}  // namespace MissionMapUtils

/// To home, while the mission goes on.
void LeaveMissionMap();

/// Ends a mission that is won, and leads to where the next one is chosen, or back into one that it
/// has interrupted.
base::Task<> CompleteAndLeaveMissionMap(const missions::MissionPtr& mission, bool withRewards);

}  // namespace ui
