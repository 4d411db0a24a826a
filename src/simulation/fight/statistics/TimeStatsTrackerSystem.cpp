/*
 * Adds the length of a tick to time statistics while the match timer runs: TimeAlive for tracked
 * entities that aren't dead, and the other times for living fighters off the bench. Time at full
 * energy and time spent blocking go to the team and the world as well.
 */
#include "simulation/fight/statistics/TimeStatsTrackerSystem.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/scripts/variables/VariablesService.h"

namespace simulation {

namespace {

/// On the fighter, its team and the world.
void Count(Frame& f, EntityRef fighter, EntityRef team, FP TrackedStats::* time) {
    // Entities without tracking are passed over. A call adds one tick, so when a fighter of each
    // team blocks, the world gains two ticks' worth at once.
    for (const EntityRef entity : {fighter, team, f.SingletonEntity<WorldComponent>()}) {
        auto* tracking = f.TryGet<StatTrackingComponent>(entity);
        if (tracking) tracking->Stats.*time += f.DeltaTime();
    }
}

}  // namespace

void TimeStatsTrackerSystem::Update(Frame& f) {
    if (!MatchTimerSystem::ShouldRunMatchTimer(f)) return;
    for (auto [entity, tracking] : f.Filter<StatTrackingComponent>(Without<IsDeadComponent>{})) {
        tracking.Stats.TimeAlive += f.DeltaTime();
    }
    VariablesService& variables = Variables(f);
    for (auto [entity, fighter, tracking] : f.Filter<FighterComponent, StatTrackingComponent>(
             Without<IsDeadComponent, IsBenchedComponent>{})) {
        tracking.Stats.ActiveTime += f.DeltaTime();
        // Energy is read from the team, and a value above the maximum also counts as full.
        if (variables.GetFloat(f, fighter.Team, VariableConstants::max_energy) <=
            variables.GetFloat(f, fighter.Team, VariableConstants::energy)) {
            Count(f, entity, fighter.Team, &TrackedStats::TimeWithFullEnergy);
        }
        if (FightingUtils::IsBlocking(f, entity)) {
            Count(f, entity, fighter.Team, &TrackedStats::TimeSpentBlocking);
        }
    }
}

}  // namespace simulation
