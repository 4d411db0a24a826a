#pragma once

#include "simulation/core/System.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Counts down freezes: the systems that honour a `FreezeComponent` leave its entity alone.
/// Durations are in ticks. The global forms reach everything that belongs to a team.
class FreezeSystem : public FilterSystem<FreezeComponent> {
public:
    void Update(Frame& f, EntityRef entity, FreezeComponent& freeze) override;

    /// A freeze that is running gets this length, counted from its beginning.
    static void ApplyFreeze(Frame& f, EntityRef entity, FP duration);
    static void ApplyGlobalFreeze(Frame& f, FP duration = FightingConstants::kIndefinitely);
    static void ApplyGlobalFreezeExceptOwner(Frame& f, FP duration, EntityRef owner);
    /// Spares the fighters of the owner's team.
    static void ApplyGlobalFreezeExceptOwnerFighters(Frame& f, FP duration, EntityRef owner);
    static void ResetAll(Frame& f);
};

}  // namespace simulation
