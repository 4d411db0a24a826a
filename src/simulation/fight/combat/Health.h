#pragma once

#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Changes the health, energy and gauge of fighters and teams, which are stored as named variables.
namespace FighterVariableUtils {

/// Applies the hit's damage, with all modifiers, to `entity`. If its health runs out, it dies later
/// in the tick. `result.Damage` is set to the damage that was dealt. Without valid `tags`, the
/// hit's own tags are used. Does nothing once the round is decided.
DamageBreakdown Damage(Frame& f, EntityRef entity, HitResult& result, bool allowCrits,
                       VariableArrayPtr tags = {});
/// Kills the fighter regardless of any protection; only `buffer_death` can delay the death. Does
/// nothing if the fighter is already dead or the round is decided.
void Kill(Frame& f, EntityRef killer, EntityRef fighter);
/// Restores at most the fighter's white health, unless `trueHeal` is set.
void Heal(Frame& f, EntityRef source, EntityRef entity, FP amount, bool trueHeal,
          bool isHealOverTime, VariableArrayPtr tags = {});

void ConsumeEnergy(Frame& f, EntityRef team, FP energy);
void SetEnergy(Frame& f, EntityRef team, FP energy);
void SetGauge(Frame& f, EntityRef fighter, FP gauge);

}  // namespace FighterVariableUtils

/// Gives energy and gauge to both sides of a hit.
class EnergySystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

/// While a script enables it, damage turns into white health, which then decays.
class WhiteHealthSystem : public System, public IOnDamage {
public:
    void Update(Frame& f) override;
    void OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                  const DamageBreakdown& damage) override;
};

/// Completes the death of fighters whose health has run out, once `buffer_death` no longer delays
/// it.
class BufferedDeathSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Timers that scripts share for damage or healing over time. A script that needs a timer must
/// clear `DoDelete` in every tick, or the timer is removed.
class ModifyHealthSyncedTimerSystem : public FilterSystem<ModifyHealthSyncedTimerComponent> {
public:
    void Update(Frame& f, EntityRef entity, ModifyHealthSyncedTimerComponent& timer) override;
};

}  // namespace simulation
