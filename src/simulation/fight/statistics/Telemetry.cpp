/*
 * Adds to or raises script counters on an entity and, if asked, on its chain of owners. Both
 * changes run through Change, which walks up with PropagateUp; they differ just in how the old
 * value is combined with the new one.
 */
#include "simulation/fight/statistics/Telemetry.h"

#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation::TelemetryUtils {

namespace {

template <class Combine>
void Change(Frame& f, EntityRef entity, Stat stat, FP value, bool propagate, Combine&& combine) {
    for (; f.Exists(entity); entity = propagate ? PropagateUp(f, entity) : EntityRef()) {
        const auto stats = f.Resolve(f.Add<TelemetryComponent>(entity).Stats);
        const FP* present = stats.TryGet(stat);
        // The first value is stored as it is, not combined with 0, so a maximum that starts at -5
        // stays -5.
        stats.Set(stat, present ? combine(*present, value) : value);
    }
}

}  // namespace

void IncrementStat(Frame& f, EntityRef entity, Stat stat, FP amount, bool propagate) {
    Change(f, entity, stat, amount, propagate, [](FP a, FP b) { return a + b; });
}

void MaxStat(Frame& f, EntityRef entity, Stat stat, FP value, bool propagate) {
    Change(f, entity, stat, value, propagate, [](FP a, FP b) { return Max(a, b); });
}

FP GetStat(const Frame& f, EntityRef entity, Stat stat) {
    const auto* telemetry = f.TryGet<TelemetryComponent>(entity);
    const FP* value = telemetry ? f.Resolve(telemetry->Stats).TryGet(stat) : nullptr;
    return value ? *value : FP();
}

// If a pet owns the projectile, the chain leads from the projectile to the pet, its owner, that
// fighter's team and the world, where the null result ends the walk.
EntityRef PropagateUp(const Frame& f, EntityRef entity) {
    if (f.Has<WorldComponent>(entity)) return {};
    if (f.Has<TeamComponent>(entity)) return f.SingletonEntity<WorldComponent>();
    if (const auto* fighter = f.TryGet<FighterComponent>(entity)) return fighter->Team;
    if (const auto* pet = f.TryGet<PetComponent>(entity)) return pet->Owner;
    const auto* projectile = f.TryGet<ProjectileComponent>(entity);
    return projectile ? projectile->Owner : EntityRef();
}

}  // namespace simulation::TelemetryUtils
