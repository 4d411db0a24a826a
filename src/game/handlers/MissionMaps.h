#pragma once

#include <memory>

#include "base/Task.h"
#include "ui/core/messages/MissionMessages.h"

namespace ui {
class MissionGridScreenData;
}

namespace game {

/// Opens the map of a mission. If the mission hasn't started yet, the player first selects a team.
/// Main thread only.
base::Task<> GoToMission(ui::TrovGoToMissionMessage message);

/// Returns the data for the map's screen. The mission must have a map. The ambience of the home
/// menu is silent while the screen is open.
std::shared_ptr<ui::MissionGridScreenData> BuildMissionScreenData(
    const std::shared_ptr<const missions::MissionWithState>& mission, bool viewMapOnly);

}  // namespace game
