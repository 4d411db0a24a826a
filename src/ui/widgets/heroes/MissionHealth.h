#pragma once

#include "base/Observable.h"
#include "missions/state/MissionPayload.h"

namespace ui {

/// A hero's health in a mission, for its card, out of what the mission tells of its fights: all of
/// it where that says nothing of the hero.
base::Observable<float> HealthInMission(
    const std::string& heroId, const base::Observable<missions::MissionPayloadPtr>& missionData);

}  // namespace ui
