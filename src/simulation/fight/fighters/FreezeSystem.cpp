/*
 * Runs freezes as a counter on a component: starting one adds the component with a duration, and
 * Update raises the counter until it removes the component again. The global variants loop over
 * the entities with a `TeamMember` and hand those they don't spare to ApplyFreeze.
 */
#include "simulation/fight/fighters/FreezeSystem.h"

#include "simulation/variables/VariablesService.h"

namespace simulation {

void FreezeSystem::Update(Frame& f, EntityRef entity, FreezeComponent& freeze) {
    const FP extra = Variables(f).GetFloat(f, entity, VariableConstants::Debug_ExtraFreeze);
    // With a duration of 3 and no extra, a counter starting at 0 reaches 3 in three updates, and
    // the fourth removes the component.
    if (freeze.FreezeTime < freeze.FreezeDuration + extra) {
        freeze.FreezeTime += 1;
    } else {
        f.Remove<FreezeComponent>(entity);
    }
}

void FreezeSystem::ApplyFreeze(Frame& f, EntityRef entity, FP duration) {
    f.Add<FreezeComponent>(entity).FreezeDuration = duration;
}

void FreezeSystem::ApplyGlobalFreeze(Frame& f, FP duration) {
    ApplyGlobalFreezeExceptOwner(f, duration, {});
}

void FreezeSystem::ApplyGlobalFreezeExceptOwner(Frame& f, FP duration, EntityRef owner) {
    for (auto [entity, member] : f.Filter<TeamMember>()) {
        if (entity != owner) ApplyFreeze(f, entity, duration);
    }
}

void FreezeSystem::ApplyGlobalFreezeExceptOwnerFighters(Frame& f, FP duration, EntityRef owner) {
    const auto* ownerMember = f.TryGet<TeamMember>(owner);
    // An owner without a `TeamMember` spares nobody, so everyone is frozen.
    const EntityRef team = ownerMember ? ownerMember->TeamEntity : EntityRef();
    for (auto [entity, member] : f.Filter<TeamMember>()) {
        const bool isSpared =
            ownerMember && member.TeamEntity == team && f.Has<FighterComponent>(entity);
        if (!isSpared) ApplyFreeze(f, entity, duration);
    }
}

void FreezeSystem::ResetAll(Frame& f) {
    for (auto [entity, member] : f.Filter<TeamMember>()) f.Remove<FreezeComponent>(entity);
}

}  // namespace simulation
