#pragma once

#include <memory>

#include "base/Task.h"
#include "ui/core/messages/MissionMessages.h"

namespace ui {
class MissionGridScreenData;
}

namespace game {

/// Opens a mission's map, or first lets the player choose his team for it. Main thread.
base::Task<> GoToMission(ui::TrovGoToMissionMessage message);

/// The mission must have a map. The home menu's sounds are silent while it is on show.
std::shared_ptr<ui::MissionGridScreenData> BuildMissionScreenData(
    const std::shared_ptr<const missions::MissionWithState>& mission, bool viewMapOnly);

}  // namespace game
