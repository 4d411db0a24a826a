#pragma once

#include "simulation/model/Signals.h"
#include "simulation/scripts/messages/GameMessageService.h"

namespace simulation {

/// Turns the signals of a fight into messages to the scripts of the entities involved. Also updates
/// the list of message listeners in every tick.
class GameMessagerListenerSystem : public System,
                                   public IOnPreHit,
                                   public IOnHitStarted,
                                   public IOnHitPreDamage,
                                   public IOnHitResult,
                                   public IOnDamage,
                                   public IOnHeal,
                                   public IOnAttackStarted,
                                   public IOnAttackIntro,
                                   public IOnAttackEnded,
                                   public IOnAttackPhaseChanged,
                                   public IOnSwitchState,
                                   public IOnFighterStateSwitchBuffered,
                                   public IOnFSMStateChange,
                                   public IOnTagOut,
                                   public IOnTagInSpecial,
                                   public IOnCinematicStart,
                                   public IOnCinematicEnd,
                                   public IOnWallCollision,
                                   public IOnProjectileCollision,
                                   public IOnGameEnd,
                                   public IOnIntentChanged,
                                   public IOnEffectAdded,
                                   public IOnEffectRemoved,
                                   public IOnStatusEffectRemoved,
                                   public IOnStatusEffectImmune,
                                   public IOnThrowEscape {
public:
    void Update(Frame& f) override { GameMessages(f).FindListeners(f); }
    void OnRollback(Frame& f) override { GameMessages(f).Reset(); }

    void OnPreHit(Frame& f, const HitResult& result) override;
    void OnHitStarted(Frame& f, const HitResult& result) override;
    void OnHitPreDamage(Frame& f, const HitResult& result) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                  const DamageBreakdown& damage) override;
    void OnHeal(Frame& f, EntityRef target, EntityRef source, FP amount,
                VariableArrayPtr tags) override;
    void OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t index) override;
    void OnAttackIntro(Frame& f, EntityRef source, AttackType type, int32_t index) override;
    void OnAttackEnded(Frame& f, EntityRef source, AttackType type, int32_t index) override;
    void OnAttackPhaseChanged(Frame& f, EntityRef source, AttackType type, int32_t index,
                              AttackPhase phase) override;
    void SwitchState(Frame& f, EntityRef entity, FighterStateMachineComponent& machine,
                     FightingEntityState state, const FighterStateContext& context) override;
    void OnFighterStateSwitchBuffered(Frame& f, EntityRef entity, FightingEntityState from,
                                      FightingEntityState to) override;
    void OnFSMStateChange(Frame& f, EntityRef entity, int32_t currentState,
                          int32_t previousState) override;
    void OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                  TagInType type) override;
    void OnTagInSpecial(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                        int32_t specialIndex) override;
    void OnCinematicStart(Frame& f, EntityRef entity) override;
    void OnCinematicEnd(Frame& f, EntityRef entity) override;
    void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) override;
    void OnProjectileCollision(Frame& f, EntityRef entity) override;
    void OnGameEnd(Frame& f) override;
    void OnIntentChanged(Frame& f, EntityRef entity, IntentType intent,
                         int32_t specialIndex) override;
    void OnEffectAdded(Frame& f, const EffectInstanceComponent& effect, int32_t stacks) override;
    void OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) override;
    void StatusEffectRemoved(Frame& f, const EffectInstanceComponent& effect,
                             StatusEffectRemoveReason reason) override;
    void StatusEffectImmune(Frame& f, const StatusEffectDef& effect, EntityRef instigator,
                            EntityRef target, FP outgoingDuration, FP outgoingPotency,
                            VariableArrayPtr customTags) override;
    void OnThrowEscape(Frame& f, EntityRef attacker, EntityRef defender) override;
};

}  // namespace simulation
