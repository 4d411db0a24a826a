#pragma once

#include <cstdint>

#include "trov/assets/fighting/common/encounters/encounters.fwd.h"

namespace simulation {
class Frame;
}

namespace game::FightReport {

/// How a fight stands in this frame, as the server is told of it: still without the fight's id.
/// `leftTeam` is the index of that team's entity.
trov::assets::fighting::common::encounters::FightEncounterResolveData ExtractGameOverStats(
    const simulation::Frame& frame, std::uint32_t leftTeam);

/// The seconds for which the match has lasted.
double GetMatchTime(const simulation::Frame& frame);

}  // namespace game::FightReport
