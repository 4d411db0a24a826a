#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// Queries about teams. They return a null entity if `team` isn't a team.
namespace TeamUtils {

EntityRef GetEnemyTeam(const Frame& f, EntityRef team);
EntityRef GetMainFighter(const Frame& f, EntityRef team);
EntityRef GetBenchFighter(const Frame& f, EntityRef team);
EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef team);
/// Returns null if there is no such team.
EntityRef GetTeamByID(const Frame& f, int32_t teamID);
/// Returns null until the round is decided.
EntityRef GetWinningTeam(const Frame& f);

}  // namespace TeamUtils

}  // namespace simulation
