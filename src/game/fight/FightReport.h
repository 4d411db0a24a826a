#pragma once

#include <cstdint>
#include <vector>

#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "ui/core/store/FightRecords.h"

namespace simulation {
class Frame;
}

namespace game::FightReport {

/// How a fight stands in this frame, as the server is told of it: still without the fight's id.
/// `leftTeam` is the index of that team's entity.
trov::assets::fighting::common::encounters::FightEncounterResolveData ExtractGameOverStats(
    const simulation::Frame& frame, std::uint32_t leftTeam);

/// What the player reads of how the fight went, in lines: first of his own teams, then of the
/// match.
std::vector<ui::GameStat> GetGameStats(const simulation::Frame& frame, std::uint32_t leftTeam);

/// The seconds for which the match has lasted.
double GetMatchTime(const simulation::Frame& frame);

}  // namespace game::FightReport
