#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/HitResult.h"

namespace simulation {

/// Records what each stage of a damage or healing calculation contributed. "Other" stands for all
/// multipliers that don't come from combat modifiers.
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

/// Calculates the damage that the defender takes from a hit's base damage, `HitResult::Damage`, and
/// healing in the same way. Doesn't change any health. `tags` are tested by the filters of the
/// combat modifiers.
namespace DamageCalculation {

inline constexpr FP DefenseScaling = 100;
inline constexpr FP CritDamageScaling = 100;
inline constexpr FP CritDefenseScaling = 100;

/// May mark the hit as critical or glancing.
FP GetModifiedOutgoingDamage(Frame& f, HitResult& result, DamageModifierTracker& tracker,
                             VariableArrayPtr tags, bool allowCrit, bool consumeUses);
void CheckForCritAndGlancing(Frame& f, HitResult& result, FP& damage,
                             DamageModifierTracker& tracker);
/// Never returns less than 0.
FP GetModifiedIncomingDamage(Frame& f, const HitResult& result, FP damage,
                             DamageModifierTracker& tracker, VariableArrayPtr tags,
                             bool consumeUses);
FP ApplyDefenseStage(FP damage, FP defense, DamageModifierTracker& tracker);
FP GetModifiedHeal(Frame& f, EntityRef healed, EntityRef healer, FP heal, VariableArrayPtr tags,
                   DamageModifierTracker& tracker, bool consumeUses);

/// Accumulates all modifiers in the list whose filters accept the tags. `consumeUses` also uses up
/// one of their remaining uses.
void AccumulateModifiers(Frame& f, QListPtr<EntityRef> modifiers, VariableArrayPtr tags,
                         FP& additive, FP& multiplicative, FP& flat, bool consumeUses);

// These write each modifier's share of the result to the variable that the modifier names, on the
// modifier's owner.
void CalculateDamageContributions(Frame& f, const HitResult& result, VariableArrayPtr tags,
                                  const DamageModifierTracker& tracker);
void CalculateHealContribution(Frame& f, EntityRef healed, EntityRef healer, FP baseHeal,
                               VariableArrayPtr tags, const DamageModifierTracker& tracker);

}  // namespace DamageCalculation

}  // namespace simulation
