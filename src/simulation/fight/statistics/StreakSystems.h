#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"
#include "simulation/model/StatisticsComponents.h"

/// What a fighter and its team do in a row.
namespace simulation {

/// Hits blocked, until one gets through.
class BlockStreakSystem : public System, public IOnHitResult {
public:
    void Update(Frame& f) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Clean hits, until the other side lands one.
class HitStreakSystem : public System, public IOnHitPreDamage {
public:
    void Update(Frame& f) override;
    void OnHitPreDamage(Frame& f, const HitResult& result) override;
};

/// Clean hits, until the victim recovers.
class ComboCounterSystem : public System, public IOnHitResult {
public:
    void Update(Frame& f) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// What kinds of attacks a fighter's present combo is made of.
class ComboProgressionTrackerSystem : public System, public IOnHitPreDamage, public IOnTagOut {
public:
    void Update(Frame& f) override;
    void OnHitPreDamage(Frame& f, const HitResult& result) override;
    /// The combo goes on with the fighter that comes in.
    void OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                  TagInType type) override;

    /// It led to where a string of attacks can lead.
    static bool RegularComboEnded(const ComboProgressionTrackerComponent& combo);
    static bool IsGreatCombo(const ComboProgressionTrackerComponent& combo);
};

}  // namespace simulation
