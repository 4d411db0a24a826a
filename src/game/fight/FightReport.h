#pragma once

#include <cstdint>
#include <vector>

#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "ui/core/store/FightRecords.h"

namespace simulation {
class Frame;
}

namespace game::FightReport {

/// Returns the state of a fight in this frame as a report for the server. The caller must add the
/// fight's id. `leftTeam` is the entity index of the left team.
trov::assets::fighting::common::encounters::FightEncounterResolveData ExtractGameOverStats(
    const simulation::Frame& frame, std::uint32_t leftTeam);

/// Returns the statistics that are shown to the player after a fight: first those of the left team,
/// then the duration of the match.
std::vector<ui::GameStat> GetGameStats(const simulation::Frame& frame, std::uint32_t leftTeam);

/// Returns the duration of the match in seconds.
double GetMatchTime(const simulation::Frame& frame);

}  // namespace game::FightReport
