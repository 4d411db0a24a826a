#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// Who is in which team. An entity that isn't a team has no fighters.
namespace TeamUtils {

EntityRef GetEnemyTeam(const Frame& f, EntityRef team);
EntityRef GetMainFighter(const Frame& f, EntityRef team);
EntityRef GetBenchFighter(const Frame& f, EntityRef team);
EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef team);
/// None if there is no such team.
EntityRef GetTeamByID(const Frame& f, int32_t teamID);
/// None while the round isn't decided.
EntityRef GetWinningTeam(const Frame& f);

}  // namespace TeamUtils

}  // namespace simulation
