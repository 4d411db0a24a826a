/*
 * Runs the common life of a fighter state: entering it picks and plays an animation and starts the
 * ability that belongs to it, and leaving it stops what was started. The instance IDs in the
 * context connect the two ends, since they tell which running abilities to stop. Each update
 * checks death first, then stun, and only then the state's own transitions. Derived states hook in
 * through the virtual functions, which are called after the shared work is done. The helpers at
 * the end are used by other states too.
 */
#include "simulation/fight/fighters/FighterStateAbilityBase.h"

#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/AbilitySystem.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"

namespace simulation {

void StateAbilities::Start(Frame& f, EntityRef owner, AssetRef<AbilityData> ability,
                           bool skipFrameZero, uint32_t& instanceID) {
    // Cleared first, so that after an early return a later `Stop` or `IsActive` doesn't act on an
    // ID left from before.
    instanceID = 0;
    const AbilityData* data = f.FindAsset(ability);
    auto* abilities = f.TryGet<AbilityComponent>(owner);
    if (!data || !abilities) return;
    f.Signal(&IOnStartAbility::StartAbility, *abilities, owner, data, FPVector3(), instanceID,
             false, skipFrameZero);
}

void StateAbilities::Stop(Frame& f, EntityRef owner, uint32_t& instanceID) {
    // The ID is zeroed before the signal goes out, so stopping twice through the same reference
    // does nothing the second time.
    const uint32_t stopped = std::exchange(instanceID, 0);
    if (!stopped) return;
    f.Signal(&IOnStopAbility::StopAbility, f.Get<AbilityComponent>(owner), stopped);
    Effects(f).RemoveEffectByAbilityInstanceID(f, owner, stopped);
}

bool StateAbilities::IsActive(const Frame& f, EntityRef owner, uint32_t instanceID) {
    const auto* abilities = f.TryGet<AbilityComponent>(owner);
    return abilities && AbilitySystem::GetActiveAbility(f, *abilities, instanceID);
}

void FighterStateAbilityBase::OnEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    if (ResetComboSequence) FightingUtils::ResetComboSequence(f, fighter);
    f.Get<AnimComponent>(fighter).EnableRootMotion = EnableRootMotion;
    // The override comes before the ability lookup below, so a replaced animation also brings the
    // ability that belongs to the replacement.
    const AssetRef<AnimString> name =
        FightingUtils::OverrideAnimation(f, fighter, GetAnimStateName(f, context));
    if (name) PlayAnimation(f, context, name);
    f.Get<MovementComponent>(fighter).RootMotionFlags = RootMotionFlags;
    // The ID is written straight into the context, where code that runs while the ability starts
    // can already find it.
    StateAbilities::Start(f, fighter, CombatUtils::GetAbilityFromAnimState(f, fighter, name),
                          SkipFrameZero(), context.AbilityInstanceID);
    StateAbilities::Start(f, fighter, GlobalAbility, SkipFrameZero(),
                          context.GlobalAbilityInstanceID);
    // Called last, so that derived states find the animation playing and both instance IDs set,
    // and can override any of these settings.
    OnPostEnter(f, context);
}

void FighterStateAbilityBase::PlayAnimation(Frame& f, const FighterStateContext& context,
                                            AssetRef<AnimString> name) const {
    const auto& anim = f.Get<AnimComponent>(context.Owner);
    const RuntimeAnimState& present = Anim::GetNextOrCurrentState(anim);
    // Only the playback is skipped. The caller still starts the abilities, so re-entering the
    // state restarts its logic while the animation runs on.
    if (DisallowAnimBlendToSelf && Anim::IsActive(present) && present.Name == name) return;
    const FP blendTime = GetAnimBlendTime(f, context);
    Anim::PlayOptions options{.RootMotionScalar = GetAnimRootMotionScalar(f, context, name),
                              .HoldEndFrame = HoldEndFrame,
                              .SnapToFirstFrame = SnapToFirstFrame,
                              .SkipFrameZero = SkipFrameZero()};
    // Without a blend time there is nothing to blend, so the option to bypass root motion blending
    // is set only for the cross-fade.
    if (blendTime <= 0) return Anim::Play(f, context.Owner, name, options);
    options.BypassRootMotionBlendOnEnter = BypassRootMotionBlendOnEnter;
    Anim::CrossFade(f, context.Owner, name, blendTime, options);
}

void FighterStateAbilityBase::OnExit(Frame& f, FighterStateContext& context) const {
    // These are the defaults between states. They are restored before `OnPostExit`, so a derived
    // state may still change them there.
    f.Get<AnimComponent>(context.Owner).EnableRootMotion = true;
    f.Get<MovementComponent>(context.Owner).RootMotionFlags = RootMotionFlags::XAxis;
    StateAbilities::Stop(f, context.Owner, context.AbilityInstanceID);
    // Without this flag the global ability outlives the state and has to end by itself.
    if (StopGlobalAbilityOnExit) {
        StateAbilities::Stop(f, context.Owner, context.GlobalAbilityInstanceID);
    }
    OnPostExit(f, context);
}

bool FighterStateAbilityBase::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    // Death is checked before stun, so a fighter who is both dies. The two permissions are
    // separate: an attack intro can't be interrupted by a stun, yet it can end in death.
    if (CanTransitionToDead() && FightingUtils::IsDead(f, fighter)) {
        const FP height = f.Get<Transform3D>(fighter).Position.Y;
        // Both conditions are needed: a fighter just above the ground dies with the ground
        // animation, and only one high enough gets the falling hit reaction.
        if (FightingUtils::IsAirborne(f, fighter) &&
            height > GameplayTuning::Get(f).DeathDoTAirBlendThreshold) {
            // No real hit has happened, so one is made up that holds just the defender and the
            // reaction's animation.
            FighterStateContext reaction;
            HitResult& result = reaction.Context.HitReact().HitResult;
            result.Defender = fighter;
            result.HitData.ReactAnimName = AnimConstants::hit_react_air;
            FightingUtils::SwitchState(f, fighter, FightingEntityState::HitReact, reaction);
        } else {
            // Fighters without their own animation for this kind of death use the general death
            // state.
            const bool hasOwnDeath = static_cast<bool>(Anim::GetAnimDataAssetRef(
                f, f.Get<AnimComponent>(fighter), AnimConstants::hit_react_dead_dot));
            FightingUtils::SwitchState(
                f, fighter, hasOwnDeath ? FightingEntityState::DeadDoT : FightingEntityState::Dead);
        }
        // The state machine goes idle on false only if its state is unchanged, so the switch above
        // stands. A switch also replaces the machine's context, which `context` refers to during
        // an update, so don't read it after switching.
        return false;
    }
    if (CanBeStunInterrupted() && FightingUtils::IsStunned(f, fighter)) {
        FightingUtils::Stun(f, fighter);
        return false;
    }
    return OnUpdateTransitions(f, context);
}

AssetRef<AnimString> FighterStateAbilityBase::GetAnimStateName(const Frame&,
                                                               const FighterStateContext&) const {
    return AnimConstants::StringToAssetRef(AnimStateName);
}

bool FighterStateAbilityBase::ShouldExit(Frame& f, const FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    // This comes first because the checks below read these components without testing for them.
    if (!f.Has<AnimComponent>(fighter) || !f.Has<AbilityComponent>(fighter) ||
        !f.Has<FighterComponent>(fighter)) {
        return true;
    }
    if (ExitOnAttackWindowOpen && !FightingUtils::IsNormalAttackWindowClosed(f, fighter)) {
        return true;
    }
    // Whichever lasts longer decides: with an animation of 1 second and an ability of 1.5 seconds,
    // the state ends after 1.5 seconds.
    return StateUtils::IsAnimationFinished(f, fighter) &&
           !StateAbilities::IsActive(f, fighter, context.AbilityInstanceID);
}

bool FighterStateAbilityBase::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    if (!ShouldExit(f, context)) return true;
    DoDefaultTransition(f, context.Owner);
    return false;
}

void FighterStateAbilityBase::DoDefaultTransition(Frame& f, EntityRef fighter) {
    auto state = FightingEntityState::Idle;
    // Landing is checked before falling, because a fighter about to touch the ground may still
    // count as airborne and would otherwise start the fall loop for a moment.
    if (StateUtils::IsLanding(f, fighter, StateUtils::kAboutToLand)) {
        state = FightingEntityState::JumpLand;
    } else if (FightingUtils::IsAirborneNotFloating(f, fighter)) {
        state = FightingEntityState::JumpFallLoop;
    }
    FightingUtils::SwitchState(f, fighter, state);
}

bool StateUtils::IsLanding(const Frame& f, EntityRef fighter, FP within) {
    const auto* movement = f.TryGet<MovementComponent>(fighter);
    return movement && movement->IsFalling && movement->TimeUntilLanding <= within;
}

bool StateUtils::IsAnimationFinished(const Frame& f, EntityRef fighter) {
    return Anim::IsCurrentStateFinished(f.Get<AnimComponent>(fighter));
}

FightingEntityState StateUtils::GetNextState(const Frame& f, EntityRef fighter) {
    const auto* transition = f.TryGet<FighterStateMachineTransitionTempComponent>(fighter);
    // The component exists only while a switch is carried out, so outside of enter and exit code
    // the result is `None`.
    return transition ? transition->ToState : FightingEntityState::None;
}

void StateUtils::ApplyToSelf(Frame& f, EntityRef fighter, AssetRef<EffectData> effect) {
    // A missing effect is skipped, so a state may leave its effect unset.
    if (const EffectData* data = f.FindAsset(effect)) {
        Effects(f).ApplyEffect(f, fighter, fighter, effect, data->Duration);
    }
}

void StateUtils::StartParryCooldown(Frame& f, EntityRef fighter) {
    ApplyToSelf(f, fighter, GameplayTuning::Get(f).ParryCooldownEffectData);
}

}  // namespace simulation
