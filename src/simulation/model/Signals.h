/*
 * Declares one interface with a single method for each signal, covering abilities, effects,
 * fighter states, attacks, hits, health, tags, movement and the course of the fight. The methods
 * return nothing, so a receiver can answer only by changing the frame or another argument passed
 * by mutable reference, such as the ability component or the state machine. As the call is
 * synchronous, the raiser can use such changes as soon as the signal returns, and systems later in
 * the list see what earlier ones did.
 */
#pragma once

#include "simulation/core/System.h"
#include "simulation/model/HitResult.h"
#include "simulation/model/Records.h"

/// The signals of the game. A signal is a synchronous call to all systems that implement its
/// interface, in the order of the system list. It is raised like this:
/// `f.Signal(&IOnDeath::OnDeath, attacker, victim)`.
namespace simulation {

// Forward declarations are enough because the signals take these types only by reference. A system
// that reads their members has to include the definitions.
struct AbilityComponent;
struct EffectInstanceComponent;
struct FighterStateMachineComponent;

/// Sets `instanceID` to the number of the started ability, or to 0 if it is already running. Does
/// nothing if `data` is null.
struct IOnStartAbility {
    // All receivers share the one `instanceID` variable, so the last write counts. Initialise it
    // before raising the signal, since nothing is written to it if `data` is null.
    virtual void StartAbility(Frame& f, AbilityComponent& abilities, EntityRef owner,
                              const AbilityData* data, const FPVector3& target,
                              uint32_t& instanceID, bool loop, bool skipFrameZero) = 0;
};
struct IOnStopAbility {
    // Takes the number that `StartAbility` reported, so whoever wants to stop an ability early has
    // to keep it.
    virtual void StopAbility(Frame& f, AbilityComponent& abilities, uint32_t instanceID) = 0;
};
struct IOnEffectRemoved {
    // The effect is read-only and passed by reference. A receiver that needs its data after the
    // call has to copy it.
    virtual void OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) = 0;
};
struct IOnEffectAdded {
    virtual void OnEffectAdded(Frame& f, const EffectInstanceComponent& effect, int32_t stacks) = 0;
};
struct IOnStatusEffectImmune {
    // Passes the definition of the effect, not an instance as the other effect signals do, so
    // duration and potency come as separate values.
    virtual void StatusEffectImmune(Frame& f, const StatusEffectDef& effect, EntityRef instigator,
                                    EntityRef target, FP outgoingDuration, FP outgoingPotency,
                                    VariableArrayPtr customTags) = 0;
};
struct IOnStatusEffectRemoved {
    // Unlike `OnEffectRemoved`, this tells why the effect ended, so reactions that depend on the
    // reason belong here.
    virtual void StatusEffectRemoved(Frame& f, const EffectInstanceComponent& effect,
                                     StatusEffectRemoveReason reason) = 0;
};
struct IOnIntentChanged {
    virtual void OnIntentChanged(Frame& f, EntityRef entity, IntentType intent,
                                 int32_t specialIndex) = 0;
};
struct IOnSwitchState {
    // `machine` is mutable so that a receiver can change it in place, while `context` is
    // read-only.
    virtual void SwitchState(Frame& f, EntityRef entity, FighterStateMachineComponent& machine,
                             FightingEntityState state, const FighterStateContext& context) = 0;
};
struct IOnFighterStateSwitchBuffered {
    virtual void OnFighterStateSwitchBuffered(Frame& f, EntityRef entity, FightingEntityState from,
                                              FightingEntityState to) = 0;
};
struct IOnAttackStarted {
    // The four attack signals share `source`, `type` and `index`, by which a receiver can match
    // them. Two attacks by one source with equal type and index can't be told apart this way.
    virtual void OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t index) = 0;
};
struct IOnAttackEnded {
    virtual void OnAttackEnded(Frame& f, EntityRef source, AttackType type, int32_t index) = 0;
};
struct IOnAttackIntro {
    virtual void OnAttackIntro(Frame& f, EntityRef source, AttackType type, int32_t index) = 0;
};
struct IOnAttackPhaseChanged {
    virtual void OnAttackPhaseChanged(Frame& f, EntityRef source, AttackType type, int32_t index,
                                      AttackPhase phase) = 0;
};
struct IOnDamage {
    // Has the same result and damage as `OnHitResult` but also the tags, so a receiver that
    // filters by tag needs this signal.
    virtual void OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                          const DamageBreakdown& damage) = 0;
};
struct IOnHeal {
    // The target comes before the source here, the reverse of `ModifyHealthTicked`. Both are
    // entities, so the compiler doesn't notice swapped arguments.
    virtual void OnHeal(Frame& f, EntityRef target, EntityRef source, FP amount,
                        VariableArrayPtr tags) = 0;
};
struct IOnDeath {
    virtual void OnDeath(Frame& f, EntityRef attacker, EntityRef victim) = 0;
};
struct IOnThrowEscape {
    virtual void OnThrowEscape(Frame& f, EntityRef attacker, EntityRef defender) = 0;
};
struct IOnTagOut {
    // The entity that comes in precedes the one that goes out, as in `OnTagInSpecial`. All three
    // entities have the same type, so their order needs care.
    virtual void OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                          TagInType type) = 0;
};
struct IOnTagInSpecial {
    virtual void OnTagInSpecial(Frame& f, EntityRef team, EntityRef tagInEntity,
                                EntityRef tagOutEntity, int32_t specialIndex) = 0;
};
struct IOnFSMStateChange {
    // The new state comes first, whereas `OnFighterStateSwitchBuffered` names the old one first.
    // The states are plain integers here, not `FightingEntityState` values.
    virtual void OnFSMStateChange(Frame& f, EntityRef entity, int32_t currentState,
                                  int32_t previousState) = 0;
};
/// Called before a hit is resolved.
struct IOnPreHit {
    virtual void OnPreHit(Frame& f, const HitResult& result) = 0;
};
struct IOnHitStarted {
    virtual void OnHitStarted(Frame& f, const HitResult& result) = 0;
};
struct IOnHitPreDamage {
    // There is no damage argument yet. The breakdown is passed to `OnHitResult`.
    virtual void OnHitPreDamage(Frame& f, const HitResult& result) = 0;
};
/// Called after the damage of a hit has been applied.
struct IOnHitResult {
    virtual void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) = 0;
};
struct IOnMoveComplete {
    virtual void OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from,
                                const FPVector3& to, bool isTeleport) = 0;
};
struct IOnWallCollision {
    virtual void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) = 0;
};
struct IOnProjectileCollision {
    // Only one entity is passed, so a receiver has to find out from the frame what else was
    // involved.
    virtual void OnProjectileCollision(Frame& f, EntityRef entity) = 0;
};
struct IOnModifyHealthTicked {
    virtual void ModifyHealthTicked(Frame& f, EntityRef source, EntityRef target, FP amount,
                                    HealthModificationType type, AssetRef<TrovGraph> script,
                                    VariableArrayPtr tags, const DamageBreakdown& damage) = 0;
};
struct IOnGameEnd {
    virtual void OnGameEnd(Frame& f) = 0;
};
struct IOnCinematicStart {
    virtual void OnCinematicStart(Frame& f, EntityRef entity) = 0;
};
struct IOnCinematicEnd {
    virtual void OnCinematicEnd(Frame& f, EntityRef entity) = 0;
};
struct IOnFightStart {
    virtual void OnFightStart(Frame& f) = 0;
};

}  // namespace simulation
