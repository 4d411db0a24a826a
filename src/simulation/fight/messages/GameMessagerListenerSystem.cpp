/*
 * Translates signals of the fight into game messages for scripts. Each handler chooses the
 * entities in whose scope a message is sent and hands a function that builds the arguments to
 * Send, which runs it only if somebody listens. A hit is announced in stages: before it lands,
 * when it starts, before its damage, and once more with the damage known. The handlers keep no
 * state of their own and read what they need from the signal and the frame, so several of them
 * depend on the moment at which their signal is raised.
 */
#include "simulation/fight/messages/GameMessagerListenerSystem.h"

#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/messages/HitArguments.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariableConstants.h"

namespace simulation {

// Distinguishes the messages from the signal handlers of the same names.
namespace Messages = GameMessageConstants;
using namespace GameMessageConstants;

namespace {

using HitArguments::Arguments;

// Scripts receive enum values as plain numbers, so renumbering an enum changes what existing
// scripts see.
template <class E>
FP Number(E value) {
    return static_cast<int32_t>(value);
}

/// Calls `make` to create the arguments only if somebody listens to the message.
template <class MakeArguments>
void Send(Frame& f, EntityRef scope, AssetRef<GameMessage> message, MakeArguments&& make) {
    // The check saves more than time: some callbacks create variable arrays in the frame, as
    // StatusEffectImmune does, which would be wasted without a listener.
    GameMessageService& messages = GameMessages(f);
    if (messages.HasListeners(f, scope, message)) messages.Send(f, scope, message, make());
}

// With no arguments to build, there is nothing to save by asking for listeners first.
void Send(Frame& f, EntityRef scope, AssetRef<GameMessage> message) {
    GameMessages(f).Send(f, scope, message);
}

// Messages sent before the damage is known leave `damage` at its default; only the "Resolved" ones
// pass a real breakdown, of which PreMitigation is used.
void SendHit(Frame& f, EntityRef scope, AssetRef<GameMessage> message, const HitResult& result,
             bool withStatistics, const DamageBreakdown& damage = {}) {
    Send(f, scope, message,
         [&] { return HitArguments::OfHit(f, result, damage.PreMitigation, withStatistics); });
}

/// Returns the arguments of an attack message, beginning with the special attack's, if it is one.
Arguments OfAttack(const Frame& f, EntityRef source, AttackType type, int32_t index,
                   AssetRef<VariableDef> typeArgument = ARG_OnAttack_AttackType) {
    // The order is relied upon: OnAttackPhaseChanged takes the first argument for the special
    // attack. At least two arguments are returned, whatever the attack type.
    Arguments arguments = HitArguments::OfSpecial(f, source, type, index);
    arguments.push_back({typeArgument, Number(type)});
    arguments.push_back({ARG_OnHit_AttackIndex, FP(index)});
    return arguments;
}

/// Returns whether the attack missed because the defender dodged it just in time.
bool IsAttackDodged(Frame& f, const HitResult& result) {
    // A projectile that misses is never reported as dodged, even if the defender is dodging at
    // that moment.
    if (f.Has<ProjectileComponent>(result.AttackSource) ||
        !FightingUtils::IsDodging(f, result.Defender)) {
        return false;
    }
    const GameplayTuning& tuning = GameplayTuning::Get(f);
    const RuntimeAnimState& dodge =
        Anim::GetNextOrCurrentState(f.Get<AnimComponent>(result.Defender));
    // The window is converted from seconds to frames: 0.2 seconds at 60 updates per second allow
    // up to 12 elapsed frames, and the 13th is too late. The opponent must also be close enough;
    // both limits are inclusive.
    return dodge.ElapsedFrames <= tuning.DodgeWindowSeconds * f.UpdateRate() &&
           FightingUtils::GetDistanceToOpponent(f, result.Attacker) <= tuning.DodgeProximityRange;
}

// Returns null for an effect whose data isn't a status effect. The callers then send nothing, so
// other effects stay invisible to these messages.
const StatusEffectData* GetStatusEffect(const Frame& f, const EffectInstanceComponent& effect) {
    return f.FindAsset(AssetRef<StatusEffectData>(effect.EffectData));
}

}  // namespace

// Only the attacking side hears this one. AttackSource may be a projectile, and then the
// projectile is the scope, not the fighter behind it.
void GameMessagerListenerSystem::OnPreHit(Frame& f, const HitResult& result) {
    SendHit(f, result.AttackSource, OnPreHitOutgoing, result, true);
}

void GameMessagerListenerSystem::OnHitStarted(Frame& f, const HitResult& result) {
    // Both sides get the same arguments except for `other`, which tells each of them who is on the
    // opposite side.
    const auto send = [&](EntityRef scope, AssetRef<GameMessage> message,
                          const GameMessageArgument& other) {
        Send(f, scope, message, [&] {
            // The attack is looked up on the Attacker, although the message goes to the
            // AttackSource, because the two differ for projectiles.
            Arguments arguments = OfAttack(f, result.Attacker, result.AttackType,
                                           result.AttackIndex, ARG_OnHit_AttackType);
            arguments.push_back({ARG_OnHit_IsLastHit, result.HitData.IsLastHit});
            arguments.push_back(other);
            arguments.push_back({ARG_OnHit_Tags, HitArguments::GetHitTags(f, result)});
            return arguments;
        });
    };
    send(result.AttackSource, OnHitStartedOutgoing, {ARG_OnHit_Defender, result.Defender});
    send(result.Defender, OnHitStartedIncoming, {ARG_OnHit_AttackSource, result.AttackSource});
}

void GameMessagerListenerSystem::OnHitPreDamage(Frame& f, const HitResult& result) {
    const EntityRef source = result.AttackSource;
    // The three outcomes exclude each other. Blocked comes together with Hit, so it has to be
    // ruled out here, or a block would be announced as a clean hit. A glancing hit counts as a hit
    // at this stage, and a result with neither Hit nor Missed sends nothing.
    if (result.Has(HitResultFlags::Hit) && !result.Has(HitResultFlags::Blocked)) {
        SendHit(f, source, OnHitOutgoing, result, true);
        SendHit(f, result.Defender, OnHitIncoming, result, true);
        // Sent in addition to OnHitOutgoing, so a script that listens to both reacts twice to a
        // special attack.
        if (result.AttackType == AttackType::Special) {
            SendHit(f, source, OnSpecialHitOutgoing, result, true);
        }
    } else if (result.Has(HitResultFlags::Hit)) {
        SendHit(f, source, OnBlockOutgoing, result, false);
        SendHit(f, result.Defender, OnBlockIncoming, result, false);
    } else if (result.Has(HitResultFlags::Missed)) {
        SendHit(f, source, OnMissOutgoing, result, false);
        // The attacker hears of every miss, the defender only of one that was dodged.
        if (!IsAttackDodged(f, result)) return;
        SendHit(f, source, OnOutgoingAttackDodged, result, false);
        SendHit(f, result.Defender, OnIncomingAttackDodged, result, false);
    }
}

void GameMessagerListenerSystem::OnHitResult(Frame& f, const HitResult& result,
                                             const DamageBreakdown& damage) {
    const EntityRef source = result.AttackSource;
    const EntityRef defender = result.Defender;
    // Sorts the outcomes as OnHitPreDamage does, but tests for the block first, so the next branch
    // needs to check only Hit.
    if (result.Has(HitResultFlags::Hit) && result.Has(HitResultFlags::Blocked)) {
        SendHit(f, source, OnBlockResolvedOutgoing, result, false, damage);
        SendHit(f, defender, OnBlockResolvedIncoming, result, false, damage);
    } else if (result.Has(HitResultFlags::Hit)) {
        // A glancing hit gives the defender this extra message ahead of the usual one; the
        // attacker gets no separate notice.
        if (result.Has(HitResultFlags::Glancing)) {
            SendHit(f, defender, OnGlanceResolvedIncoming, result, false, damage);
        }
        SendHit(f, source, OnHitResolvedOutgoing, result, true, damage);
        SendHit(f, defender, OnHitResolvedIncoming, result, true, damage);
    } else if (result.Has(HitResultFlags::Missed)) {
        SendHit(f, source, OnMissResolvedOutgoing, result, false, damage);
    }
}

void GameMessagerListenerSystem::OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                                          const DamageBreakdown& damage) {
    // Carries the damage both before and after mitigation, so scripts can tell how much was
    // absorbed. The list is built anew for each side that has a listener.
    const auto arguments = [&]() -> Arguments {
        return {{ARG_OnHit_Damage, damage.Final},
                {ARG_OnHit_Tags, tags},
                {ARG_OnHit_PreMitigationDamage, damage.PreMitigation}};
    };
    Send(f, result.AttackSource, OnDamageDealt, arguments);
    Send(f, result.Defender, OnDamageTaken, arguments);
}

void GameMessagerListenerSystem::OnHeal(Frame& f, EntityRef target, EntityRef source, FP amount,
                                        VariableArrayPtr tags) {
    const auto arguments = [&]() -> Arguments {
        // A heal without a valid tag array passes kNoElements instead, so scripts can read the
        // argument in either case.
        return {{ARG_OnHeal_Amount, amount},
                {ARG_OnHeal_Tags, tags.IsValid() ? tags : kNoElements}};
    };
    Send(f, target, OnHealGiven, arguments);
    Send(f, source, OnHealReceived, arguments);
}

void GameMessagerListenerSystem::OnAttackStarted(Frame& f, EntityRef source, AttackType type,
                                                 int32_t index) {
    Send(f, source, Messages::OnAttackStarted, [&] { return OfAttack(f, source, type, index); });
}

void GameMessagerListenerSystem::OnAttackIntro(Frame& f, EntityRef source, AttackType type,
                                               int32_t index) {
    Send(f, source, Messages::OnAttackIntro, [&] { return OfAttack(f, source, type, index); });
}

void GameMessagerListenerSystem::OnAttackEnded(Frame& f, EntityRef source, AttackType type,
                                               int32_t index) {
    Send(f, source, Messages::OnAttackEnded, [&] { return OfAttack(f, source, type, index); });
}

void GameMessagerListenerSystem::OnAttackPhaseChanged(Frame& f, EntityRef source, AttackType type,
                                                      int32_t index, AttackPhase phase) {
    Send(f, source, Messages::OnAttackPhaseChanged, [&] {
        Arguments arguments = OfAttack(f, source, type, index);
        // OfAttack puts the special attack first if there is one. For other attacks the first
        // argument is the attack type, so the range type is added only when an asset is found for
        // the reference.
        const AssetRef<SpecialAttack> reference(arguments.front().Var.GetAsset());
        if (const SpecialAttack* special = f.FindAsset(reference)) {
            arguments.push_back({ARG_OnAttack_SpecialRangedType, Number(special->RangeType)});
        }
        arguments.push_back({ARG_OnAttack_Phase, Number(phase)});
        return arguments;
    });
}

void GameMessagerListenerSystem::SwitchState(Frame& f, EntityRef entity,
                                             FighterStateMachineComponent& machine,
                                             FightingEntityState state,
                                             const FighterStateContext&) {
    // `machine.State` must still hold the old state here. If the signal were raised after the
    // machine had been updated, both arguments would name the new state.
    Send(f, entity, OnFighterStateSwitchImmediate, [&]() -> Arguments {
        return {{ARG_OnFighterStateSwitch_CurrentState, Number(state)},
                {ARG_OnFighterStateSwitch_PreviousState, Number(machine.State)}};
    });
}

// Gets both states from the signal and, unlike SwitchState, doesn't depend on what the state
// machine holds by now.
void GameMessagerListenerSystem::OnFighterStateSwitchBuffered(Frame& f, EntityRef entity,
                                                              FightingEntityState from,
                                                              FightingEntityState to) {
    Send(f, entity, Messages::OnFighterStateSwitchBuffered, [&]() -> Arguments {
        return {{ARG_OnFighterStateSwitch_PreviousState, Number(from)},
                {ARG_OnFighterStateSwitch_CurrentState, Number(to)}};
    });
}

void GameMessagerListenerSystem::OnFSMStateChange(Frame& f, EntityRef entity, int32_t currentState,
                                                  int32_t previousState) {
    // Other entities have state machines too, and their state numbers would mean something else to
    // listeners of this message.
    if (!f.Has<WorldComponent>(entity)) return;
    Send(f, entity, OnWorldStateSwitch, [&]() -> Arguments {
        return {{ARG_OnWorldStateSwitch_CurrentState, FP(currentState)},
                {ARG_OnWorldStateSwitch_PreviousState, FP(previousState)}};
    });
}

void GameMessagerListenerSystem::OnTagOut(Frame& f, EntityRef, EntityRef tagInEntity,
                                          EntityRef tagOutEntity, TagInType type) {
    // A tag changes who the main fighter is, and scripts may listen to that role instead of a
    // fixed entity. Without updating the scopes first, a script that follows the enemy's main
    // fighter would miss the OnTagIn of the one who has just entered.
    GameMessages(f).UpdateScopes(f);
    Send(f, tagOutEntity, Messages::OnTagOut);
    Send(f, tagInEntity, OnTagIn, [&]() -> Arguments {
        const bool isEnhanced = type == TagInType::Enhanced;
        // An enhanced tag-in counts as offensive too, so it sets both flags; an offensive one sets
        // only the first, and a defensive one, as after a knockout, sets neither.
        return {{ARG_OnTagIn_IsOffensive, isEnhanced || type == TagInType::Offensive},
                {ARG_OnTagIn_IsSynergySurge, isEnhanced}};
    });
}

void GameMessagerListenerSystem::OnTagInSpecial(Frame& f, EntityRef, EntityRef tagInEntity,
                                                EntityRef, int32_t specialIndex) {
    Send(f, tagInEntity, Messages::OnTagInSpecial, [&]() -> Arguments {
        return {{ARG_OnTagInSpecial_SpecialIndex, FP(specialIndex)}};
    });
}

void GameMessagerListenerSystem::OnCinematicStart(Frame& f, EntityRef entity) {
    Send(f, entity, Messages::OnCinematicStart);
}

void GameMessagerListenerSystem::OnCinematicEnd(Frame& f, EntityRef entity) {
    Send(f, entity, Messages::OnCinematicEnd);
}

void GameMessagerListenerSystem::OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide) {
    Send(f, victim, Messages::OnWallCollision, [&]() -> Arguments {
        return {{ARG_OnWallCollision_Speed, xSpeed}};
    });
}

void GameMessagerListenerSystem::OnProjectileCollision(Frame& f, EntityRef entity) {
    Send(f, entity, Messages::OnProjectileCollision);
}

void GameMessagerListenerSystem::OnGameEnd(Frame& f) {
    // The signal names no entity, so the world entity is the scope, and scripts have to listen
    // there.
    Send(f, f.SingletonEntity<WorldComponent>(), Messages::OnGameEnd);
}

void GameMessagerListenerSystem::OnIntentChanged(Frame& f, EntityRef entity, IntentType intent,
                                                 int32_t) {
    Send(f, entity, Messages::OnIntentChanged, [&]() -> Arguments {
        return {{ARG_OnIntentChanged_Intent, Number(intent)}};
    });
}

void GameMessagerListenerSystem::OnEffectAdded(Frame& f, const EffectInstanceComponent& effect,
                                               int32_t stacks) {
    const StatusEffectData* data = GetStatusEffect(f, effect);
    if (!data) return;
    Send(f, effect.Target, OnStatusEffectApplied, [&]() -> Arguments {
        return {{ARG_StatusEffect_EffectDef, data->StatusEffect},
                {ARG_StatusEffect_Tags, VariableArray::UnparentedFrom(f, effect.Tags)},
                {ARG_StatusEffect_Instigator, effect.Source},
                {ARG_StatusEffect_Duration, effect.Duration},
                {ARG_StatusEffect_Potency, effect.WithModifier},
                {ARG_StatusEffect_StackCount, FP(stacks)}};
    });
}

void GameMessagerListenerSystem::OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) {
    // Only expiry is announced from here. Other removals go through StatusEffectRemoved, whose
    // caller supplies the reason; without this check they could be announced a second time with
    // the wrong one.
    if (effect.RemoveReason != EffectRemoveReason::Expired) return;
    StatusEffectRemoved(f, effect, StatusEffectRemoveReason::Expired);
}

void GameMessagerListenerSystem::StatusEffectRemoved(Frame& f,
                                                     const EffectInstanceComponent& effect,
                                                     StatusEffectRemoveReason reason) {
    const StatusEffectData* data = GetStatusEffect(f, effect);
    if (!data) return;
    Send(f, effect.Target, OnStatusEffectRemoved, [&]() -> Arguments {
        return {{ARG_StatusEffect_EffectDef, data->StatusEffect},
                {ARG_StatusEffect_Tags, VariableArray::UnparentedFrom(f, effect.Tags)},
                {ARG_StatusEffect_RemoveReason, Number(reason)}};
    });
}

void GameMessagerListenerSystem::StatusEffectImmune(Frame& f, const StatusEffectDef& effect,
                                                    EntityRef instigator, EntityRef target,
                                                    FP outgoingDuration, FP outgoingPotency,
                                                    VariableArrayPtr customTags) {
    Send(f, target, OnStatusEffectImmune, [&]() -> Arguments {
        // An effect that was warded off has no instance to take tags from, so a new array is
        // filled with the custom tags first and then those of the definition. `list` writes into
        // the array behind `tags`, which is why `tags` can be passed on below.
        const VariableArrayPtr tags = VariableArray::CreateUnparented(f);
        const auto list = VariableArray::Resolve(f, tags);
        for (const TrovVariable& tag : VariableArray::Resolve(f, customTags)) list.Add(tag);
        for (const AssetRef<Tag> tag : effect.Tags.Values) list.Add(tag);
        return {{ARG_StatusEffect_EffectDef, AssetRef<StatusEffectDef>(&effect)},
                {ARG_StatusEffect_Tags, tags},
                {ARG_StatusEffect_Instigator, instigator},
                {ARG_StatusEffect_Duration, outgoingDuration},
                {ARG_StatusEffect_Potency, outgoingPotency}};
    });
}

void GameMessagerListenerSystem::OnThrowEscape(Frame& f, EntityRef attacker, EntityRef defender) {
    Send(f, defender, OnTechThrowIncoming, [&]() -> Arguments {
        // The attacker is stored under VariableConstants::Attacker and not under an ARG_ name, so
        // scripts must read it by that key.
        return {{VariableConstants::Attacker, attacker}};
    });
    Send(f, attacker, OnTechThrowOutgoing, [&]() -> Arguments {
        return {{ARG_OnHit_Defender, defender}};
    });
}

}  // namespace simulation
