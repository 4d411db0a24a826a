#pragma once

#include "base/Observable.h"
#include "missions/state/MissionPayload.h"

namespace ui {

/// Returns a hero's health in a mission, for its card, from the mission's data about fights. Heroes
/// that it doesn't mention have full health.
base::Observable<float> HealthInMission(
    const std::string& heroId, const base::Observable<missions::MissionPayloadPtr>& missionData);

}  // namespace ui
