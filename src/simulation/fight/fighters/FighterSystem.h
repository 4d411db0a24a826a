#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Updates the data that fighters keep about themselves: how they are moving, and their last hit.
class FighterSystem : public System,
                      public IOnComponentAdded<FighterComponent>,
                      public IOnHitResult,
                      public IOnMoveComplete {
public:
    void OnAdded(Frame& f, EntityRef entity, FighterComponent& fighter) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from, const FPVector3& to,
                        bool isTeleport) override;
};

/// Counts down each team's tag-in cooldown.
class CooldownSystem : public System, public IOnFightStart {
public:
    void Update(Frame& f) override;
    void OnFightStart(Frame& f) override;
};

/// Starts a queued tag-in special when the main fighter's attack reaches its recovery phase.
class QueuedTagInSpecialSystem : public System,
                                 public IOnComponentAdded<QueuedTagInSpecialComponent>,
                                 public IOnComponentRemoved<QueuedTagInSpecialComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef team, QueuedTagInSpecialComponent& queued) override;
    void OnRemoved(Frame& f, EntityRef team, QueuedTagInSpecialComponent& queued) override;
};

}  // namespace simulation
