/*
 * Works out the final amount of a hit or a heal and how much single modifiers contributed to it.
 * An amount passes through an outgoing stage for the attacker or healer and an incoming stage for
 * the target, and both record their factors in a shared DamageModifierTracker. For damage the
 * outgoing stage must run first, because it may set the Crit or Glancing flag and the incoming
 * stage reads Glancing. The contributions come last, as they need the totals of both stages.
 */
#include "simulation/fight/combat/DamageCalculation.h"

#include "base/Exception.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/Tags.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::DamageCalculation {

namespace {

namespace Vars = VariableConstants;

// Telling an absent variable from a zero matters for factors: without a set
// attack_damage_multiplier the damage is multiplied by 1 and not wiped out.
FP ValueOr(const Frame& f, EntityRef entity, AssetRef<VariableDef> variable, FP absent) {
    const auto value = Variables(f).TryGetVariable(f, entity, variable);
    return value ? value->GetFP() : absent;
}

bool PassesFilter(const Frame& f, const CombatMod& mod, VariableArrayPtr tags) {
    // A modifier without a filter applies to all tags. A filter that is set but can't be found
    // throws, so that the modifier is neither applied to everything nor dropped unnoticed.
    if (!mod.TagFilter) return true;
    const TagFilter* filter = f.FindAsset(mod.TagFilter);
    if (!filter) {
        throw base::InvalidOperationError("Missing tag filter " + mod.TagFilter.ToString() +
                                          " of a combat modifier");
    }
    return filter->Passes(f, tags);
}

/// Returns true with a probability of `percentage`.
bool Roll(Frame& f, FP percentage) {
    // The comparison uses integers alone: the upper 16 bits of the draw, 0 to 65535, are scaled by
    // 100 to compare with the raw percentage. One number is drawn whatever the percentage is.
    return percentage.Raw() >= int64_t{f.RngSession().NextUInt32() >> 16} * 100;
}

using ModList = QListPtr<EntityRef> CombatModOwnerComponent::*;

/// Returns the amount after applying the owner's modifiers of one kind.
FP ApplyModifiers(Frame& f, EntityRef owner, ModList list, VariableArrayPtr tags, bool consumeUses,
                  FP amount, FP& additive, FP& multiplicative, FP& flat) {
    const auto* mods = f.TryGet<CombatModOwnerComponent>(owner);
    // Without the component the tracker's fields aren't written and keep the values that the
    // caller gave them.
    if (!mods) return amount;
    AccumulateModifiers(f, mods->*list, tags, additive, multiplicative, flat, consumeUses);
    // The flat bonus is added after scaling. With additive bonuses of 0.2 and 0.3, a multiplier of
    // 2, a flat bonus of 10 and an amount of 100, the result is 10 + 100 * (2 * 1.5) = 310.
    return flat + amount * (multiplicative * additive);
}

/// What one fighter's modifiers contributed, and the total of the other fighter's side.
struct Stage {
    FP Additive;
    FP Multiplicative;
    // The factors that don't come from modifiers, such as a crit, defense or the regeneration of
    // the healed.
    FP Other;
    FP Total;
    FP OtherStage;
};
// Outgoing and Incoming mirror each other, which lets WriteContributions treat both sides alike.
Stage Outgoing(const DamageModifierTracker& t) {
    return {t.AdditiveOutMods, t.MultiplicativeOutMods, t.OtherOutMod, t.TotalOutgoingMod,
            t.TotalIncomingMod};
}
Stage Incoming(const DamageModifierTracker& t) {
    return {t.AdditiveInMods, t.MultiplicativeInMods, t.OtherInMod, t.TotalIncomingMod,
            t.TotalOutgoingMod};
}

/// A modifier's share is the difference that it makes to the result.
void WriteContributions(Frame& f, EntityRef owner, ModList list, VariableArrayPtr tags,
                        const Stage& stage, FP base) {
    const auto* mods = f.TryGet<CombatModOwnerComponent>(owner);
    if (!mods) return;
    for (const EntityRef entity : f.Resolve(mods->*list)) {
        const auto* component = f.TryGet<CombatModComponent>(entity);
        if (!component || !component->Mod.ContributionVar) continue;
        const CombatMod mod = component->Mod;
        // The share stays at its default if the filter rejects the hit, and it is still written
        // below, so the variable doesn't keep the share of an earlier hit.
        FP share;
        if (PassesFilter(f, mod, tags)) {
            // This is the stage's total with the modifier taken out, so its multiplicative amount
            // must not be zero. If the additive sum is 1.5, of which 0.2 is its own, the
            // multiplier is 2 by others and the rest is 1, the total drops from 3 to 2.6. With a
            // base of 100 and 0.5 for the other stage, the share is 0.4 * 50 = 20 plus its flat
            // bonus.
            const FP without = (stage.Multiplicative / mod.MultiplicativeScaleAmount) *
                               (stage.Additive - mod.AdditiveScaleAmount) * stage.Other;
            share = mod.FlatBonusAmount + (stage.Total - without) * (stage.OtherStage * base);
        }
        Variables(f).SetVariable(f, owner, mod.ContributionVar, share);
    }
}

}  // namespace

void AccumulateModifiers(Frame& f, QListPtr<EntityRef> modifiers, VariableArrayPtr tags,
                         FP& additive, FP& multiplicative, FP& flat, bool consumeUses) {
    // The results are reset and not added to. Additive starts at 1 because the sum of the bonuses
    // is used as a factor.
    additive = multiplicative = 1;
    flat = 0;
    for (const EntityRef entity : f.Resolve(modifiers)) {
        auto* component = f.TryGet<CombatModComponent>(entity);
        if (!component || !PassesFilter(f, component->Mod, tags)) continue;
        CombatMod& mod = component->Mod;
        // Zero uses means spent, a positive number counts down, and a negative one never runs out.
        // A spent modifier may still be in the list, so it has to be skipped here.
        if (mod.RemainingUses == 0) continue;
        multiplicative *= mod.MultiplicativeScaleAmount;
        additive += mod.AdditiveScaleAmount;
        flat += mod.FlatBonusAmount;
        // The last use still counts for this amount, as the values were added above. Without
        // consumeUses the same calculation leaves the modifiers untouched.
        if (consumeUses && mod.RemainingUses > 0 && --mod.RemainingUses == 0) {
            f.Add<UnspawnComponent>(entity);
        }
    }
}

FP GetModifiedOutgoingDamage(Frame& f, HitResult& result, DamageModifierTracker& tracker,
                             VariableArrayPtr tags, bool allowCrit, bool consumeUses) {
    const FP multiplier = ValueOr(f, result.Attacker, Vars::attack_damage_multiplier, 1);
    FP damage = multiplier * result.Damage;
    tracker.OtherOutMod *= multiplier;
    // The crit comes before the modifiers, so it doesn't scale their flat bonuses. If crits aren't
    // allowed, no random number is drawn.
    if (allowCrit) CheckForCritAndGlancing(f, result, damage, tracker);
    damage = ApplyModifiers(f, result.Attacker, &CombatModOwnerComponent::OutgoingDamageMods, tags,
                            consumeUses, damage, tracker.AdditiveOutMods,
                            tracker.MultiplicativeOutMods, tracker.FlatOutMod);
    // The flat part isn't a factor and is left out of the total. It is kept in FlatOutMod.
    tracker.TotalOutgoingMod =
        tracker.MultiplicativeOutMods * tracker.OtherOutMod * tracker.AdditiveOutMods;
    return damage;
}

void CheckForCritAndGlancing(Frame& f, HitResult& result, FP& damage,
                             DamageModifierTracker& tracker) {
    VariablesService& variables = Variables(f);
    const FP critRate = variables.GetFloat(f, result.Attacker, Vars::crit_rate);
    const FP glanceRate = variables.GetFloat(f, result.Defender, Vars::Stat_GlancingRate);
    // The number of random draws affects all later ones: one if the hit is blocked, two otherwise.
    const bool isCrit = !result.Has(HitResultFlags::Blocked) && Roll(f, critRate);
    const bool isGlancing = Roll(f, glanceRate);
    // A hit that would be both critical and glancing is neither, as the two cancel out.
    if (isCrit == isGlancing) return;
    if (isGlancing) {
        // A glancing hit keeps its damage here. The flag raises the defense in
        // GetModifiedIncomingDamage.
        result.Flags |= HitResultFlags::Glancing;
        return;
    }
    const FP critDamage = ValueOr(f, result.Attacker, Vars::crit_damage, 100);
    const FP critDefense = variables.GetFloat(f, result.Defender, Vars::crit_defense);
    // Crit damage worth 0.5 after scaling against a defense worth 0.2 multiplies by 1.3. The lower
    // bound of 1 keeps a high crit defense from making a crit weaker than a normal hit.
    const FP multiplier =
        Max(1, critDamage / CritDamageScaling - critDefense / CritDefenseScaling + 1);
    damage *= multiplier;
    tracker.OtherOutMod *= multiplier;
    result.Flags |= HitResultFlags::Crit;
}

FP ApplyDefenseStage(FP damage, FP defense, DamageModifierTracker& tracker) {
    // For a positive DefenseScaling, a defense equal to it halves the damage, and more defense
    // brings the factor ever closer to 0. A negative defense of the same size gives 1.5 and
    // approaches 2. Both formulas meet at 1 for a defense of 0.
    const FP factor = defense >= 0 ? 1 - defense / (DefenseScaling + defense)
                                   : 1 + -defense / (DefenseScaling - defense);
    tracker.OtherInMod = factor * tracker.OtherInMod;
    return factor * damage;
}

FP GetModifiedIncomingDamage(Frame& f, const HitResult& result, FP damage,
                             DamageModifierTracker& tracker, VariableArrayPtr tags,
                             bool consumeUses) {
    VariablesService& variables = Variables(f);
    const EntityRef defender = result.Defender;
    // Penetration may exceed the defense. The difference is then negative and raises the damage.
    FP defense = DamageTypeVariable::AccumulateStatForDamageTags(
                     f, defender, DamageTypeVariableConstants::Stat_Defense, tags) -
                 DamageTypeVariable::AccumulateStatForDamageTags(
                     f, result.Attacker, DamageTypeVariableConstants::Stat_Penetration, tags);
    if (result.Has(HitResultFlags::Glancing)) {
        defense += variables.GetFloat(f, defender, Vars::Stat_GlancingDefense);
    }
    damage = ApplyDefenseStage(damage, defense, tracker);
    if (result.Has(HitResultFlags::Blocked)) {
        FP block = variables.GetFloat(f, defender, Vars::block_defense);
        if (result.Has(HitResultFlags::Parried)) {
            block += variables.GetFloat(f, defender, Vars::parry_proficiency);
        }
        // Block is a stage of its own and isn't added to the defense, so the factors multiply. If
        // each equals DefenseScaling, a quarter of the damage remains, where their sum would leave
        // a third. Parrying counts only for a hit that is also blocked.
        damage = ApplyDefenseStage(damage, block, tracker);
    }
    damage = ApplyModifiers(f, defender, &CombatModOwnerComponent::IncomingDamageMods, tags,
                            consumeUses, damage, tracker.AdditiveInMods,
                            tracker.MultiplicativeInMods, tracker.FlatInMod);
    tracker.TotalIncomingMod =
        tracker.AdditiveInMods * tracker.OtherInMod * tracker.MultiplicativeInMods;
    // Negative flat bonuses can push the damage below zero, and a hit must not heal. The tracker
    // keeps the unlimited factors.
    return Max(0, damage);
}

FP GetModifiedHeal(Frame& f, EntityRef healed, EntityRef healer, FP heal, VariableArrayPtr tags,
                   DamageModifierTracker& tracker, bool consumeUses) {
    heal = ApplyModifiers(f, healer, &CombatModOwnerComponent::OutgoingHealMods, tags, consumeUses,
                          heal, tracker.AdditiveOutMods, tracker.MultiplicativeOutMods,
                          tracker.FlatOutMod);
    // The variable is a percentage: 50 halves the heal, including the healer's flat bonus, but not
    // the flat bonuses of the healed, which are added later.
    const FP regeneration = Variables(f).GetFloat(f, healed, Vars::health_regen_modifier) / 100;
    tracker.OtherOutMod = regeneration;
    tracker.TotalOutgoingMod =
        tracker.MultiplicativeOutMods * regeneration * tracker.AdditiveOutMods;
    heal = regeneration * heal;
    heal = ApplyModifiers(f, healed, &CombatModOwnerComponent::IncomingHealMods, tags, consumeUses,
                          heal, tracker.AdditiveInMods, tracker.MultiplicativeInMods,
                          tracker.FlatInMod);
    // Nothing in a heal changes OtherInMod, so the value that the caller passed in goes into the
    // total.
    tracker.TotalIncomingMod =
        tracker.AdditiveInMods * tracker.OtherInMod * tracker.MultiplicativeInMods;
    return heal;
}

void CalculateDamageContributions(Frame& f, const HitResult& result, VariableArrayPtr tags,
                                  const DamageModifierTracker& tracker) {
    // The base is result.Damage, which the stages above leave unchanged as they return the new
    // amount. It must still hold the damage from before any modifiers.
    WriteContributions(f, result.Attacker, &CombatModOwnerComponent::OutgoingDamageMods, tags,
                       Outgoing(tracker), result.Damage);
    WriteContributions(f, result.Defender, &CombatModOwnerComponent::IncomingDamageMods, tags,
                       Incoming(tracker), result.Damage);
}

void CalculateHealContribution(Frame& f, EntityRef healed, EntityRef healer, FP baseHeal,
                               VariableArrayPtr tags, const DamageModifierTracker& tracker) {
    // The healer takes the attacker's place and the healed the defender's. The base is the heal
    // before both stages.
    WriteContributions(f, healer, &CombatModOwnerComponent::OutgoingHealMods, tags,
                       Outgoing(tracker), baseHeal);
    WriteContributions(f, healed, &CombatModOwnerComponent::IncomingHealMods, tags,
                       Incoming(tracker), baseHeal);
}

}  // namespace simulation::DamageCalculation
