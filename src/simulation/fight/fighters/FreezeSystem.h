#pragma once

#include "simulation/core/System.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Counts down freezes. Systems that respect `FreezeComponent` skip frozen entities. Durations are
/// in ticks. The global functions affect all entities that belong to a team.
class FreezeSystem : public FilterSystem<FreezeComponent> {
public:
    void Update(Frame& f, EntityRef entity, FreezeComponent& freeze) override;

    /// If the entity is already frozen, the duration of that freeze changes, counted from its
    /// start.
    static void ApplyFreeze(Frame& f, EntityRef entity, FP duration);
    static void ApplyGlobalFreeze(Frame& f, FP duration = FightingConstants::kIndefinitely);
    static void ApplyGlobalFreezeExceptOwner(Frame& f, FP duration, EntityRef owner);
    /// Doesn't freeze the fighters of the owner's team.
    static void ApplyGlobalFreezeExceptOwnerFighters(Frame& f, FP duration, EntityRef owner);
    static void ResetAll(Frame& f);
};

}  // namespace simulation
