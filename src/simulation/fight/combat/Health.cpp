/*
 * Changes health in three ways: `Damage` and `Heal` run an amount through DamageCalculation, write
 * the variable and report it through an event and a signal, while `Kill` sets the health to 0
 * directly. None of them completes a death: they mark the fighter with BufferedDeathComponent, and
 * BufferedDeathSystem does the rest. Until then the component prevents further loss of health,
 * healing and a second death. Once the round is over, all three return at once.
 */
#include "simulation/fight/combat/Health.h"

#include "simulation/fight/combat/DamageCalculation.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/model/Events.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::FighterVariableUtils {

namespace {

namespace Vars = VariableConstants;

/// Returns the hit's own tags as an array that is freed at the end of the tick.
VariableArrayPtr TagsOf(Frame& f, const HitResult& result) {
    if (result.DamageTagCount == 0) return kNoElements;
    const VariableArrayPtr tags = VariableArray::Create(f, {});
    const QList<TrovVariable> list = VariableArray::Resolve(f, tags);
    for (int i = 0; i < result.DamageTagCount; ++i) list.Add(result.DamageTags[i]);
    return tags;
}

}  // namespace

DamageBreakdown Damage(Frame& f, EntityRef entity, HitResult& result, bool allowCrits,
                       VariableArrayPtr tags) {
    if (RoundResultUtils::IsRoundOver(f)) return {};
    VariablesService& variables = Variables(f);
    const FP health = variables.GetFloat(f, entity, Vars::hp);
    const FP maxHealth = variables.GetFloat(f, entity, Vars::max_hp);
    if (!tags.IsValid()) tags = TagsOf(f, result);

    DamageModifierTracker tracker;
    // May add flags to the hit, such as a critical one, which the incoming stage, the event and
    // the signal then see.
    const FP outgoing =
        DamageCalculation::GetModifiedOutgoingDamage(f, result, tracker, tags, allowCrits, true);
    FP damage =
        DamageCalculation::GetModifiedIncomingDamage(f, result, outgoing, tracker, tags, true);
    DamageCalculation::CalculateDamageContributions(f, result, tags, tracker);
    const FP indestructible = variables.GetFloat(f, entity, Vars::indestructible);
    // With 500 of 1000 health and a value of 0.1, 100 health must remain, so 450 damage becomes
    // 400. If the health is already below that floor, the inner Max gives 0 instead of a negative
    // amount.
    if (indestructible > 0) damage = Min(Max(0, health - indestructible * maxHealth), damage);
    damage = Max(0, damage);
    // Must be built before `result.Damage` is overwritten below. Until then that field holds the
    // base damage, which is also what the handlers of OnDamage see.
    const DamageBreakdown breakdown{result.Damage, damage, outgoing};

    // A fighter whose death is delayed loses no more health, but the damage is still reported.
    const bool isDying = f.Has<BufferedDeathComponent>(entity);
    if (!isDying) variables.SetVariable(f, entity, Vars::hp, health - damage);
    if (auto* event = f.Event<EventDamageEvent>()) {
        event->Amount = damage;
        event->Target = result.Defender;
        event->HasDuration = result.Has(HitResultFlags::DamageOverTime);
        event->Baseline = result.Damage;
        event->RemainingHealth = variables.GetFloat(f, entity, Vars::hp);
        event->MaxHealth = variables.GetFloat(f, entity, Vars::max_hp);
        event->Attacker = result.Attacker;
        event->HitFlags = result.Flags;
    }
    f.Signal(&IOnDamage::OnDamage, result, tags, breakdown);
    result.Damage = damage;

    // The signal's handlers may have healed or killed the fighter.
    if (!isDying && health > 0 && !f.Has<BufferedDeathComponent>(entity) &&
        variables.GetFloat(f, entity, Vars::hp) <= 0) {
        // Only reached if the health was above 0 before the hit, so a fighter already at 0 doesn't
        // die again with each further hit. A death that a handler has started keeps its own
        // killer.
        variables.SetVariable(f, entity, Vars::hp, FP(0));
        f.Set(result.Defender, KilledByAttackComponent{result.AttackType});
        // BufferedDeathSystem marks `entity` as dead but names the defender as the victim of the
        // knockout.
        f.Set(entity, BufferedDeathComponent{result.Attacker, result.Defender});
    }
    return breakdown;
}

void Kill(Frame& f, EntityRef killer, EntityRef fighter) {
    if (RoundResultUtils::IsRoundOver(f) || f.Has<IsDeadComponent>(fighter) ||
        f.Has<BufferedDeathComponent>(fighter)) {
        return;
    }
    // No damage is calculated, so `indestructible` has no say, and neither OnDamage nor a damage
    // event is sent.
    Variables(f).SetVariable(f, fighter, Vars::hp, FP(0));
    f.Set(fighter, BufferedDeathComponent{killer, fighter});
}

void Heal(Frame& f, EntityRef source, EntityRef entity, FP amount, bool trueHeal,
          bool isHealOverTime, VariableArrayPtr tags) {
    if (RoundResultUtils::IsRoundOver(f)) return;
    VariablesService& variables = Variables(f);
    const FP health = variables.GetFloat(f, entity, Vars::hp);
    const FP maxHealth = variables.GetFloat(f, entity, Vars::max_hp);
    if (!tags.IsValid()) tags = kNoElements;

    DamageModifierTracker tracker;
    FP heal = DamageCalculation::GetModifiedHeal(f, entity, source, amount, tags, tracker, true);
    DamageCalculation::CalculateHealContribution(f, entity, source, amount, tags, tracker);
    const FP white = variables.GetFloat(f, entity, Vars::Resource_WhiteHealth);
    // With 20 white health, healing of 50 becomes 20 and leaves 0, and healing of 10 leaves 10.
    // True healing neither looks at the white health nor uses it up.
    if (!trueHeal) heal = Min(heal, white);
    const FP whiteLeft = white - heal;
    heal = Max(heal, 0);
    // Comes after the calculation, so healing a dying fighter still spends uses of modifiers and
    // writes their contributions.
    if (f.Has<BufferedDeathComponent>(entity)) return;

    variables.SetVariable(f, entity, Vars::hp, Min(health + heal, maxHealth));
    if (!trueHeal) variables.SetVariable(f, entity, Vars::Resource_WhiteHealth, whiteLeft);
    // The reported amount isn't cut to what fits below the maximum: true healing of 900 at 500 of
    // 1000 health is reported as 900.
    f.Signal(&IOnHeal::OnHeal, entity, source, heal, tags);
    if (auto* event = f.Event<EventHealEvent>()) {
        event->Amount = heal;
        event->Target = entity;
        event->HasDuration = isHealOverTime;
        event->Source = source;
    }
}

void ConsumeEnergy(Frame& f, EntityRef team, FP energy) {
    // Energy is kept on the team's entity, while gauge is kept on the single fighter.
    SetEnergy(f, team, Variables(f).GetFloat(f, team, Vars::energy) - energy);
}

void SetEnergy(Frame& f, EntityRef team, FP energy) {
    Variables(f).SetVariable(f, team, Vars::energy, energy);
}

void SetGauge(Frame& f, EntityRef fighter, FP gauge) {
    Variables(f).SetVariable(f, fighter, Vars::gauge, gauge);
}

}  // namespace simulation::FighterVariableUtils
