#pragma once

#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Health, energy and gauge of fighters and teams. They are named variables; these are the ways in
/// which a fight changes them.
namespace FighterVariableUtils {

/// The hit's damage, with all modifiers, on `entity`, which may die of it later in the tick.
/// `result` gets the damage that was done. Without valid `tags`, the hit's own ones count. Nothing
/// happens once the round is decided.
DamageBreakdown Damage(Frame& f, EntityRef entity, HitResult& result, bool allowCrits,
                       VariableArrayPtr tags = {});
/// Whatever protects the fighter; only what holds every death back can hold this one. Nothing
/// happens to the dead, and once the round is decided.
void Kill(Frame& f, EntityRef killer, EntityRef fighter);
/// White health is the most that a heal restores, unless it is a true one.
void Heal(Frame& f, EntityRef source, EntityRef entity, FP amount, bool trueHeal,
          bool isHealOverTime, VariableArrayPtr tags = {});

void ConsumeEnergy(Frame& f, EntityRef team, FP energy);
void SetEnergy(Frame& f, EntityRef team, FP energy);
void SetGauge(Frame& f, EntityRef fighter, FP gauge);

}  // namespace FighterVariableUtils

/// What both sides of a hit gain from it.
class EnergySystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// Damage leaves white health while a script says so; it fades.
class WhiteHealthSystem : public System, public IOnDamage {
public:
    void Update(Frame& f) override;
    void OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                  const DamageBreakdown& damage) override;
};

/// Lets those die whose health ran out, once nothing holds their death back.
class BufferedDeathSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Clocks that scripts share for changes of health over time. Who needs one clears `DoDelete` in
/// every tick.
class ModifyHealthSyncedTimerSystem : public FilterSystem<ModifyHealthSyncedTimerComponent> {
public:
    void Update(Frame& f, EntityRef entity, ModifyHealthSyncedTimerComponent& timer) override;
};

}  // namespace simulation
