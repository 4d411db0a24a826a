#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/HitResult.h"

namespace simulation {

/// What the stages of one computation of damage or healing did. "Other" are all multipliers that
/// are no combat modifiers.
struct DamageModifierTracker {
    FP TotalOutgoingMod = 1;
    FP AdditiveOutMods = 1;
    FP MultiplicativeOutMods = 1;
    FP OtherOutMod = 1;
    FP FlatOutMod;
    FP TotalIncomingMod = 1;
    FP AdditiveInMods = 1;
    FP MultiplicativeInMods = 1;
    FP OtherInMod = 1;
    FP FlatInMod;
};

/// From the base damage of a hit, `HitResult::Damage`, to what the defender takes, and the same for
/// healing. Changes no health. `tags` are what the filters of combat modifiers test.
namespace DamageCalculation {

inline constexpr FP DefenseScaling = 100;
inline constexpr FP CritDamageScaling = 100;
inline constexpr FP CritDefenseScaling = 100;

/// May make the hit critical or glancing.
FP GetModifiedOutgoingDamage(Frame& f, HitResult& result, DamageModifierTracker& tracker,
                             VariableArrayPtr tags, bool allowCrit, bool consumeUses);
void CheckForCritAndGlancing(Frame& f, HitResult& result, FP& damage,
                             DamageModifierTracker& tracker);
/// Never below 0.
FP GetModifiedIncomingDamage(Frame& f, const HitResult& result, FP damage,
                             DamageModifierTracker& tracker, VariableArrayPtr tags,
                             bool consumeUses);
FP ApplyDefenseStage(FP damage, FP defense, DamageModifierTracker& tracker);
FP GetModifiedHeal(Frame& f, EntityRef healed, EntityRef healer, FP heal, VariableArrayPtr tags,
                   DamageModifierTracker& tracker, bool consumeUses);

/// Sums up all modifiers in the list that the tags pass; `consumeUses` counts down theirs.
void AccumulateModifiers(Frame& f, QListPtr<EntityRef> modifiers, VariableArrayPtr tags,
                         FP& additive, FP& multiplicative, FP& flat, bool consumeUses);

// Write each modifier's share into the variable that it names, on its owner.
void CalculateDamageContributions(Frame& f, const HitResult& result, VariableArrayPtr tags,
                                  const DamageModifierTracker& tracker);
void CalculateHealContribution(Frame& f, EntityRef healed, EntityRef healer, FP baseHeal,
                               VariableArrayPtr tags, const DamageModifierTracker& tracker);

}  // namespace DamageCalculation

}  // namespace simulation
