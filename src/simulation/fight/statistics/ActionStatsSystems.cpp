/*
 * Records tag-ins, escaped throws, dashes, dodges and time spent in the fight. The first three
 * systems react to signals and hand StatTracking::Update a small function that raises the right
 * counter for a fighter and its team. The last one runs every frame and adds the frame's duration,
 * partly straight to the fighter's own component.
 */
#include "simulation/fight/statistics/ActionStatsSystems.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/fight/statistics/StatTracking.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void TagInStatsTrackingSystem::OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef,
                                        TagInType type) {
    // Adding a comparison adds 0 or 1, so at most one counter rises. Defensive tag-ins are counted
    // as NeutralTagIns.
    StatTracking::Update(f, tagInEntity, team, [type](TrackedStats& stats) {
        stats.OffensiveTagIns += type == TagInType::Offensive;
        stats.NeutralTagIns += type == TagInType::Defensive;
        stats.ComboTags += type == TagInType::Enhanced;
    });
}

void TagInStatsTrackingSystem::OnTagInSpecial(Frame& f, EntityRef team, EntityRef tagInEntity,
                                              EntityRef, int32_t) {
    StatTracking::Update(f, tagInEntity, team, [](TrackedStats& stats) { ++stats.SuperTags; });
}

// The count goes to the attacker whose throw was escaped, not to the defender who escaped.
void ThrowEscapeStatsTrackingSystem::OnThrowEscape(Frame& f, EntityRef attacker, EntityRef) {
    StatTracking::Update(f, attacker, FightingUtils::GetTeamEntity(f, attacker),
                         [](TrackedStats& stats) { ++stats.HeavyEscaped; });
}

void MovementStatsTrackingSystem::SwitchState(Frame& f, EntityRef entity,
                                              FighterStateMachineComponent&,
                                              FightingEntityState state,
                                              const FighterStateContext&) {
    if (state != FightingEntityState::Dash && state != FightingEntityState::Dodge) return;
    StatTracking::Update(f, entity, f.Get<FighterComponent>(entity).Team,
                         [state](TrackedStats& stats) {
                             // Both operands are lvalues of the same type, so the increment
                             // reaches the chosen counter itself. The early return guarantees that
                             // anything but Dash is Dodge here.
                             ++(state == FightingEntityState::Dash ? stats.Dashes : stats.Dodges);
                         });
}

void TimeStatsTrackerSystem::Update(Frame& f) {
    if (!MatchTimerSystem::ShouldRunMatchTimer(f)) return;
    // Includes benched fighters, unlike the loop below: waiting on the bench adds to TimeAlive but
    // not to ActiveTime.
    for (auto [entity, tracking] : f.Filter<StatTrackingComponent>(Without<IsDeadComponent>{})) {
        tracking.Stats.TimeAlive += f.DeltaTime();
    }
    VariablesService& variables = Variables(f);
    for (auto [entity, fighter, tracking] : f.Filter<FighterComponent, StatTrackingComponent>(
             Without<IsDeadComponent, IsBenchedComponent>{})) {
        tracking.Stats.ActiveTime += f.DeltaTime();
        // Energy belongs to the team, and a value above the maximum also counts as full.
        const bool hasFullEnergy =
            variables.GetFloat(f, fighter.Team, VariableConstants::max_energy) <=
            variables.GetFloat(f, fighter.Team, VariableConstants::energy);
        const bool isBlocking = FightingUtils::IsBlocking(f, entity);
        if (!hasFullEnergy && !isBlocking) continue;
        StatTracking::Update(f, entity, fighter.Team, [&](TrackedStats& stats) {
            if (hasFullEnergy) stats.TimeWithFullEnergy += f.DeltaTime();
            if (isBlocking) stats.TimeSpentBlocking += f.DeltaTime();
        });
    }
}

}  // namespace simulation
