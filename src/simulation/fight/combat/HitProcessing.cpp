/*
 * Applies a resolved hit to the fight: it completes the flags, deals the damage, makes the
 * defender react, splits the knockback between both fighters and announces the outcome.
 * `ProcessHitResult` changes the passed result step by step, and its signals show handlers the
 * state reached so far, so the order of the steps matters. Missed throws are only collected here;
 * `Update` handles them once all hits have been applied.
 */
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/Health.h"
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/combat/Throws.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/model/Events.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// Expects a result whose basic flags, such as `Hit`, `Missed` and `Blocked`, are already set.
// Results that lack a fighter on either side are ignored without a signal or an event.
void HitResolverSystem::ProcessHitResult(Frame& f, HitResult& result) {
    const EntityRef attacker = result.Attacker;
    const EntityRef defender = result.Defender;
    if (!attacker || !defender) return;
    f.Signal(&IOnHitStarted::OnHitStarted, result);
    // The override belongs to the source of the attack, which may be a projectile instead of the
    // attacker. It is removed at once, so it affects a single result, even if that one is a miss.
    if (const auto* overrides = f.TryGet<OverrideHitPropertiesComponent>(result.AttackSource)) {
        OverrideHitData(result.HitData, *overrides);
        f.Remove<OverrideHitPropertiesComponent>(result.AttackSource);
    }
    const HitData& hit = result.HitData;
    // The extra knockup alone lifts only a defender who is already in the air. A block prevents
    // both.
    if (!result.Has(HitResultFlags::Blocked) &&
        (hit.Knockup > 0 ||
         (hit.ExtraAirborneKnockup > 0 && FightingUtils::IsAirborne(f, defender)))) {
        result.Flags |= HitResultFlags::KnockedUp;
    }
    // These two flags must be set before the attack phase is examined, since either of them rules
    // out a punish or counter.
    if (FightingUtils::IsUnstoppable(f, defender)) result.Flags |= HitResultFlags::Unstoppable;
    if (FightingUtils::IsIndestructible(f, defender)) {
        result.Flags |= HitResultFlags::Indestructible;
    }
    // Has a value only while the defender is attacking.
    const auto phase = FightingUtils::TryGetAttackPhase(f, defender);
    if (phase &&
        !result.Has(HitResultFlags::Blocked | HitResultFlags::Teched | HitResultFlags::Missed |
                    HitResultFlags::Invulnerable | HitResultFlags::Unstoppable |
                    HitResultFlags::Indestructible | HitResultFlags::Trade)) {
        // Being struck during recovery is a punish; during any other phase of the attack it is a
        // counter.
        result.Flags |=
            *phase == AttackPhase::Recovery ? HitResultFlags::Punish : HitResultFlags::Counter;
    }
    f.Signal(&IOnHitPreDamage::OnHitPreDamage, result);

    // Stays empty for misses and escaped throws, but is passed to the handlers of `OnHitResult`
    // all the same.
    DamageBreakdown damage;
    const bool isFighter = f.Has<FighterComponent>(defender);
    // An escaped throw also carries `Hit`, so this check has to come first. It skips damage and
    // reaction, while the freeze and the removal of the hit below still take place.
    if (result.Has(HitResultFlags::Teched)) {
        if (isFighter) f.Set(defender, ThrowEscapeTempComponent{.Attacker = attacker});
    } else if (result.Has(HitResultFlags::Hit)) {
        const HitEventEffectData* data = f.FindAsset(hit.OriginalStaticData);
        if (hit.OverrideDamage) {
            result.Damage = hit.Damage;
        } else if (data) {
            // The percentage is a plain factor: 0.5 of an attack that deals 100 gives 50.
            result.Damage = data->DamagePercent *
                            CombatInfo::GetHitDamage(f, attacker, result.AttackType,
                                                     result.AttackIndex, result.DamageTags.Items);
        }
        // Must precede `React`, which checks whether the defender has any health left. Defenders
        // that aren't fighters take damage but don't react.
        damage = FighterVariableUtils::Damage(f, defender, result, true);
        if (isFighter) React(f, result);
    }

    // A hit freezes everybody for a moment; a miss doesn't.
    if (result.Has(HitResultFlags::Hit) && hit.FreezeTime > 0) {
        // Both hits of a trade use the shared clash time, whatever their own times are.
        FreezeSystem::ApplyGlobalFreeze(f, result.Has(HitResultFlags::Trade)
                                               ? GameplayTuning::Get(f).ClashFreezeTime
                                               : hit.FreezeTime);
    }
    if (result.Has(HitResultFlags::Hit) && hit.TimeModifierCurve) {
        // The component sits on the world's single entity, so the curve of a later hit takes the
        // place of the current one and starts from the beginning.
        auto& speed = f.Add<TimeModifierCurveComponent>(f.SingletonEntity<WorldComponent>());
        speed.Curve = hit.TimeModifierCurve;
        speed.Time = 0;
    }
    if (result.Has(HitResultFlags::Missed) && result.AttackType == AttackType::Throw &&
        HitResults::IsGrabHit(result)) {
        // Postponed, because a hit later in the list may still strike the thrower, who then
        // doesn't play the miss.
        _missedThrows.push_back(result);
    }
    f.Signal(&IOnHitResult::OnHitResult, result, damage);
    if (auto* event = f.Event<EventHitResult>()) event->Result = result;
    // A hit that connected must not do so again in the next tick. A missed one stays pending and
    // is tested again.
    if (result.Has(HitResultFlags::Hit)) f.Destroy(result.HitEntity);
}

// Called after the damage has been dealt. Side switching and knockback happen even if the reaction
// is suppressed, for example in a trade.
void HitResolverSystem::React(Frame& f, HitResult& result) {
    const EntityRef defender = result.Defender;
    if (ShouldDoHitReact(f, result)) {
        // The flag is set before `HitReact`, which receives the result and can take the stagger
        // into account.
        if (DoesStagger(f, result)) result.Flags |= HitResultFlags::Staggered;
        FightingUtils::HitReact(f, defender, result);
        f.Remove<ThrowEscapeTempComponent>(defender);
        if (result.Has(HitResultFlags::Staggered)) {
            const GameplayTuning& tuning = GameplayTuning::Get(f);
            // The duration is converted to ticks: 0.5 seconds at 60 updates per second are 30
            // ticks.
            Effects(f).ApplyEffect(f, result.Attacker, defender, tuning.StaggerEffect,
                                   tuning.StaggerDuration * f.UpdateRate());
        }
    }
    FightingUtils::SwitchSides(f, defender, FightingUtils::IsSwitched(f, result.Attacker));
    ResolveKnockback(f, result);
}

bool HitResolverSystem::ShouldDoHitReact(Frame& f, const HitResult& result) {
    if (const auto* synced = f.TryGet<SyncedMovementComponent>(result.Defender)) {
        const auto* pet = f.TryGet<PetComponent>(synced->Target);
        // A defender whose movement is tied to somebody reacts only to that fighter, or to the
        // owner if it is tied to a pet. This holds even when the health is depleted.
        if ((pet ? pet->Owner : synced->Target) != result.Attacker) return false;
    }
    // Unstoppable defenders and trading fighters shrug off the hit unless it has used up their
    // health.
    return !result.Has(HitResultFlags::Unstoppable | HitResultFlags::Trade) ||
           FightingUtils::IsHealthDepleted(f, result.Defender);
}

bool HitResolverSystem::DoesStagger(Frame& f, const HitResult& result) {
    // Checked first, so that it also limits attackers with `prowess`.
    if (result.Has(HitResultFlags::Blocked) ||
        FightingUtils::IsHealthDepleted(f, result.Defender)) {
        return false;
    }
    return FightingUtils::IsDoingStaggerAttack(f, result.Attacker) ||
           (result.Has(HitResultFlags::Punish | HitResultFlags::Counter) &&
            result.HitData.ReactAnimName == AnimConstants::hit_react_knockdown);
}

void HitResolverSystem::OverrideHitData(HitData& hit,
                                        const OverrideHitPropertiesComponent& overrides) {
    // Only an unset value keeps the original. An override of 0 does replace it and can thus cancel
    // a knockback.
    const auto replace = [](FP& value, const NullableFP& by) { value = by.ValueOr(value); };
    replace(hit.HitStunTime, overrides.HitStunTime);
    replace(hit.BlockStunTime, overrides.BlockStunTime);
    replace(hit.FreezeTime, overrides.FreezeTime);
    replace(hit.Knockback, overrides.Knockback);
    if (overrides.KnockbackOnBlock) hit.KnockbackOnBlock = overrides.KnockbackOnBlock;
    replace(hit.ExtraAirborneKnockback, overrides.ExtraAirborneKnockback);
    replace(hit.Knockup, overrides.Knockup);
    replace(hit.KnockupFloatTime, overrides.KnockupFloatTime);
    replace(hit.KnockupRiseGravityScale, overrides.KnockupRiseGravityScale);
    replace(hit.KnockupFallGravityScale, overrides.KnockupFallGravityScale);
    replace(hit.ExtraAirborneKnockup, overrides.ExtraAirborneKnockup);
    if (overrides.TimeModifierCurve) hit.TimeModifierCurve = overrides.TimeModifierCurve;
}

// Divides the knockback between defender and attacker. Normally the defender takes all of it;
// immunity or a nearby wall turns some of it back on the attacker.
void HitResolverSystem::ResolveKnockback(Frame& f, const HitResult& result) {
    const EntityRef attacker = result.Attacker;
    const EntityRef defender = result.Defender;
    const HitData& hit = result.HitData;
    const GameplayTuning& tuning = GameplayTuning::Get(f);

    FP distance = hit.Knockback;
    if (FightingUtils::IsAirborne(f, defender)) distance += hit.ExtraAirborneKnockback;
    if (result.Has(HitResultFlags::Blocked)) {
        // A distance given for blocks replaces the whole sum, including the airborne extra, and
        // isn't reduced. Otherwise a factor of 0.75 would turn 2 into 1.5.
        distance =
            hit.KnockbackOnBlock.ValueOr(FightingConstants::BlockKnockbackReduction * distance);
    }

    FP reverse;  // the attacker's knockback
    if (Variables(f).GetBool(f, defender, VariableConstants::knockback_immune) ||
        HitResults::ShouldContinueGrab(f, result, defender) ||
        FightingUtils::IsUnstoppable(f, defender)) {
        // Has to be computed before the distance is cleared.
        reverse = Min(tuning.KnockbackImmune_ReverseKnockbackFactor * distance,
                      tuning.KnockbackImmune_MaxReverseKnockback);
        distance = 0;
    } else if (const FP back = FightingUtils::GetDistanceToBackWall(f, defender); distance > back) {
        // Push the attacker back by the distance that the wall takes from the defender's knockback.
        const FP overflow = distance - back;
        // With a knockback of 0.9 and 0.5 of free space, the defender moves 0.5 and the overflow
        // is 0.4.
        distance = back;
        const HitEventEffectData* data = f.FindAsset(hit.OriginalStaticData);
        // A hit without data is treated like one that isn't the last of its attack.
        if (!data || !data->IsLastHit) {
            reverse = Min(tuning.OpeningHits_ReverseKnockbackFactor * overflow,
                          tuning.OpeningHits_MaxReverseKnockback);
        } else if (result.AttackType == AttackType::AirLight && result.AttackIndex >= 3) {
            // Indices start at 0, so this is the fourth light air attack or a later one. It passes
            // on the overflow without a limit.
            reverse = overflow;
        } else {
            reverse = Min(overflow, tuning.LastHit_MaxReverseKnockback);
        }
    }

    // Read once, so that both kinds of knockback below start from the same place.
    const FPVector3 position = f.Get<Transform3D>(defender).Position;
    KnockbackMovementSystem::ApplyKnockback(f, defender, distance, position);
    if (result.Has(HitResultFlags::KnockedUp)) {
        FP height = hit.Knockup;
        if (FightingUtils::IsAirborne(f, attacker)) height += hit.ExtraAirborneKnockup;
        const FP airTime =
            GravityMovementSystem::ApplyKnockup(f, defender, height, hit.KnockupRiseGravityScale,
                                                hit.KnockupFallGravityScale, hit.KnockupFloatTime);
        // The sideways movement gets the duration of the flight, so it depends on the knockup that
        // was just applied.
        KnockbackMovementSystem::ApplyLinearKnockback(f, defender, distance, position, airTime);
    }
    if (reverse > 0 && f.Has<MovementComponent>(attacker)) {
        KnockbackMovementSystem::ApplyKnockback(f, attacker, reverse,
                                                f.Get<Transform3D>(attacker).Position);
    }
}

void AirAttackSelfKnockupSystem::OnHitResult(Frame& f, const HitResult& result,
                                             const DamageBreakdown&) {
    // Raw values count in steps of 1/65536, so 29493 / 65536 is about 0.45.
    constexpr FP kHeight = FP::FromRaw(29493);    // 0.45
    constexpr FP kFloatTime = FP::FromRaw(6554);  // 0.1
    // Blocked attacks carry `Hit` as well, so they lift the attacker too.
    if (result.Has(HitResultFlags::Hit) &&
        (result.AttackType == AttackType::AirLight || result.AttackType == AttackType::AirMedium)) {
        GravityMovementSystem::ApplyKnockup(f, result.Attacker, kHeight, 1, kFloatTime);
    }
}

}  // namespace simulation
