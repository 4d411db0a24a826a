#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"
#include "simulation/model/StatisticsComponents.h"

/// Streaks and combos of fighters and their teams.
namespace simulation {

/// Counts consecutive blocked hits, until one isn't blocked.
class BlockStreakSystem : public System, public IOnHitResult {
public:
    void Update(Frame& f) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Counts unblocked hits until the other side lands one.
class HitStreakSystem : public System, public IOnHitPreDamage {
public:
    void Update(Frame& f) override;
    void OnHitPreDamage(Frame& f, const HitResult& result) override;
};

/// Counts unblocked hits until the defender recovers.
class ComboCounterSystem : public System, public IOnHitResult {
public:
    void Update(Frame& f) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Tracks which kinds of attacks a fighter's current combo consists of.
class ComboProgressionTrackerSystem : public System, public IOnHitPreDamage, public IOnTagOut {
public:
    void Update(Frame& f) override;
    void OnHitPreDamage(Frame& f, const HitResult& result) override;
    /// The fighter who tags in continues the combo.
    void OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                  TagInType type) override;

    /// Returns whether the combo has reached the end of an attack sequence.
    static bool RegularComboEnded(const ComboProgressionTrackerComponent& combo);
    static bool IsGreatCombo(const ComboProgressionTrackerComponent& combo);
};

}  // namespace simulation
