/*
 * Answers questions about teams from their components, either by reading a link stored on a given
 * team or by searching all teams.
 */
#include "simulation/model/Teams.h"

#include "simulation/model/FighterComponents.h"

namespace simulation::TeamUtils {

namespace {

// The member pointer selects which link to read, so the check for a missing component is written
// only once.
EntityRef Read(const Frame& f, EntityRef team, EntityRef TeamComponent::*field) {
    const auto* component = f.TryGet<TeamComponent>(team);
    return component ? component->*field : EntityRef();
}

}  // namespace

EntityRef GetEnemyTeam(const Frame& f, EntityRef team) {
    return Read(f, team, &TeamComponent::EnemyTeam);
}

EntityRef GetMainFighter(const Frame& f, EntityRef team) {
    return Read(f, team, &TeamComponent::MainFighter);
}

EntityRef GetBenchFighter(const Frame& f, EntityRef team) {
    return Read(f, team, &TeamComponent::BenchFighter);
}

// A null enemy team passes through `GetMainFighter` and comes out as a null entity, so no check is
// needed between the steps.
EntityRef GetEnemyTeamMainFighter(const Frame& f, EntityRef team) {
    return GetMainFighter(f, GetEnemyTeam(f, team));
}

EntityRef GetTeamByID(const Frame& f, int32_t teamID) {
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        if (team.TeamID == teamID) return entity;
    }
    return {};
}

// Considers only teams that also have round results. Without a `Win` among them, the result is
// null.
EntityRef GetWinningTeam(const Frame& f) {
    for (auto [entity, team, results] : f.Filter<TeamComponent, TeamRoundResultsComponent>()) {
        if (results.Result == RoundResult::Win) return entity;
    }
    return {};
}

}  // namespace simulation::TeamUtils
