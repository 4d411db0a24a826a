/*
 * Takes a fighter from the moment it is hit until it gets up, is stunned or lies dead. Updates
 * return true to stay in the state, and false once they have switched or nothing holds the fighter
 * there any more. A fighter in the air goes through the fall loop to the landing, handing its
 * context on, and then gets up or lies dead. One who dies on the ground passes through Dead first
 * and then joins the same path. Stun, animation progress and the time left until landing decide
 * when each step happens.
 */
#include "simulation/fight/fighters/ReactionStates.h"

#include "simulation/fight/combat/Throws.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/scripts/runtime/TimelineSystem.h"

namespace simulation {

namespace {

constexpr FP kLanding = FP::FromRaw(0xCCC);  // 0.05 seconds

/// Returns whether the current animation has reached this point and no other one is being blended
/// in.
bool HasReached(const Frame& f, EntityRef fighter, FP normalizedTime) {
    // During a blend this is false even if the current animation is past the point, so transitions
    // based on it wait until the blend is over.
    const auto& anim = f.Get<AnimComponent>(fighter);
    return !Anim::IsInTransition(anim) &&
           Anim::GetCurrentStateNormalizedTime(anim) >= normalizedTime;
}

bool IsRising(const Frame& f, EntityRef fighter) {
    const auto* gravity = f.TryGet<GravityMovementComponent>(fighter);
    return gravity && gravity->YSpeed > 0;
}

/// Moves the defender along with the attacker's animation.
void FollowAttacker(Frame& f, EntityRef defender, const HitResult& result) {
    // Without an active attacker animation, no synced movement is set up, and OnUpdate handles the
    // hit like an ordinary one.
    const auto* anim = f.TryGet<AnimComponent>(result.Attacker);
    if (!anim) return;
    const RuntimeAnimState& grab = Anim::GetNextOrCurrentState(*anim);
    if (!Anim::IsActive(grab)) return;
    f.Set(defender,
          SyncedMovementComponent{.Target = result.Attacker,
                                  .TargetAnim = grab.Name,
                                  .TargetBone = result.HitData.SyncReactData.AttackerBone,
                                  .SourceBone = result.HitData.SyncReactData.DefenderBone});
}

}  // namespace

// Picks the reaction animation, then applies the stun. A later choice overrides an earlier one: a
// block replaces the hit's own animation, and a continued grab replaces even that. OnExit undoes
// the root motion change and stops the ability started here.
void FighterStateHitReact::OnEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    FighterStateHitReactContext& reaction = context.Context.HitReact();
    const HitResult& result = reaction.HitResult;
    const bool isBlocked = result.Has(HitResultFlags::Blocked);
    const bool isKnockedUp = result.Has(HitResultFlags::KnockedUp);
    reaction.AnimName = result.HitData.ReactAnimName;
    FightingUtils::ResetComboSequence(f, fighter);
    if (isBlocked) {
        reaction.AnimName = AnimConstants::block_react;
    } else {
        // The launch animation only suits a fighter who really leaves the ground, so a launching
        // hit without knock-up plays the left hit reaction instead.
        if (!isKnockedUp && reaction.AnimName == AnimConstants::hit_react_launch_up) {
            reaction.AnimName = AnimConstants::hit_react_left;
        }
        if (result.HitData.ReactType == HitReactType::Sync) FollowAttacker(f, fighter, result);
    }
    const AssetRef<AnimString> grab = HitResults::GetContinuedGrab(f, result, fighter);
    if (grab) reaction.AnimName = grab;

    f.Get<AnimComponent>(fighter).EnableRootMotion = false;
    if (reaction.AnimName) {
        // A continued grab isn't snapped to its first frame, so that it can carry on from the
        // animation before it.
        Anim::Play(f, fighter, reaction.AnimName,
                   {.SnapToFirstFrame = !grab, .SkipFrameZero = true});
    }
    SlideMovementSystem::ResetSlide(f, fighter);
    // Block stun and hit stun are the same effect and differ only in duration, so IsHitStunned
    // covers blocked hits too.
    Effects(f).ApplyEffect(f, result.Attacker, fighter, HitStunEffectData,
                           isBlocked ? result.HitData.BlockStunTime : result.HitData.HitStunTime);
    if (isKnockedUp && !isBlocked) {
        StateAbilities::Start(f, fighter, AirHitStunAbility, true, context.GlobalAbilityInstanceID);
    }
}

void FighterStateHitReact::OnExit(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    const FighterStateHitReactContext& reaction = context.Context.HitReact();
    StateAbilities::Stop(f, fighter, context.GlobalAbilityInstanceID);
    // The name stored by OnEnter tells whether the hit was blocked. If a continued grab replaced
    // the block animation, no parry cooldown starts.
    if (reaction.AnimName == AnimConstants::block_react) StateUtils::StartParryCooldown(f, fighter);
    f.Get<MovementComponent>(fighter).RootMotionFlags = RootMotionFlags::XAxis;
    f.Get<AnimComponent>(fighter).EnableRootMotion = true;
    if (reaction.HitResult.HitData.ReactType == HitReactType::Sync) {
        f.Remove<SyncedMovementComponent>(fighter);
    }
}

// Only certain hits may lead to a fall, and only while the fighter is already on the way down.
// Most reactions give way at once, but hit_react_air plays on until its blend-out time or until
// the ground is 0.05 seconds away.
bool FighterStateHitReact::ShouldFall(Frame& f, EntityRef fighter,
                                      const FighterStateHitReactContext& reaction) const {
    const AttackType type = reaction.HitResult.AttackType;
    const bool mayFall = reaction.AnimName == AnimConstants::hit_react_knockdown ||
                         reaction.HitResult.Has(HitResultFlags::KnockedUp) ||
                         type == AttackType::AirLight || type == AttackType::AirMedium ||
                         type == AttackType::Throw;
    if (!mayFall || reaction.DontTransitionToFall || !FightingUtils::IsFalling(f, fighter)) {
        return false;
    }
    return reaction.AnimName != AnimConstants::hit_react_air ||
           Anim::GetCurrentStateNormalizedTime(f.Get<AnimComponent>(fighter)) >= AirBlendOutTime ||
           StateUtils::IsLanding(f, fighter, kLanding);
}

bool FighterStateHitReact::OnUpdate(Frame& f, FighterStateContext& context) const {
    using enum FightingEntityState;
    const EntityRef fighter = context.Owner;
    // While the fighter is tied to the attacker's animation, that movement is in charge and no
    // transition is considered.
    if (f.Has<SyncedMovementComponent>(fighter)) return true;
    // The fall states are given the current context, so they still know the hit. The other targets
    // start with an empty one.
    const auto leaveFor = [&](FightingEntityState state, const FighterStateContext& next = {}) {
        FightingUtils::SwitchState(f, fighter, state, next);
        return false;
    };

    const FighterStateHitReactContext& reaction = context.Context.HitReact();
    if (ShouldFall(f, fighter, reaction)) return leaveFor(HitReactFallLoop, context);

    // A fighter with upward speed counts as airborne even if IsAirborne doesn't say so, which
    // prevents ground transitions at the start of a knock-up.
    const bool isAirborne = FightingUtils::IsAirborne(f, fighter) || IsRising(f, fighter);
    const bool isDead = FightingUtils::IsDead(f, fighter);
    const bool isHitStunned = FightingUtils::IsHitStunned(f, fighter);
    if (!isAirborne && isDead) {
        // The last hit of an attack leads to Dead immediately; after any other hit, or if the
        // effect data can't be found, the reaction plays to its blend-out time first. A fighter
        // who dies in the air stays here until it falls or lands.
        const HitEventEffectData* hit = f.FindAsset(reaction.HitResult.HitData.OriginalStaticData);
        if ((hit && hit->IsLastHit) || HasReached(f, fighter, HitReactToDeadBlendOutTime)) {
            return leaveFor(Dead);
        }
    }
    if (!isAirborne && FightingUtils::IsStunned(f, fighter) &&
        HasReached(f, fighter, HitReactToStunBlendOutTime)) {
        return leaveFor(Stun);
    }
    // Reached when the stun outlasts the animation. On the ground, a knockdown continues lying
    // down and other reactions become Stun; in the air, a knockdown stays in this state and others
    // go to the fall loop. Blocked hits just wait for the stun to end.
    if (StateType != BlockReact && isHitStunned && HasReached(f, fighter, HitReactBlendOutTime)) {
        if (reaction.AnimName != AnimConstants::hit_react_knockdown) {
            return isAirborne ? leaveFor(HitReactFallLoop, context) : leaveFor(Stun);
        }
        if (!isAirborne) return leaveFor(HitReactKnockdownIdle);
    }
    return isHitStunned || isDead || isAirborne;
}

// Close to the ground, a knockdown animation that is already playing or being blended in is kept:
// the empty name is returned in place of the fall animation.
AssetRef<AnimString> FighterStateHitReactFallLoop::GetAnimStateName(
    const Frame& f, const FighterStateContext& context) const {
    const RuntimeAnimState& present =
        Anim::GetNextOrCurrentState(f.Get<AnimComponent>(context.Owner));
    const FP height = f.Get<Transform3D>(context.Owner).Position.Y;
    if (Anim::IsActive(present) && present.Name == AnimConstants::hit_react_knockdown &&
        height < IgnoreAnimHeightThreshold) {
        return {};
    }
    return FighterStateAbilityBase::GetAnimStateName(f, context);
}

// Converts the height to a fraction of the height range and applies it to the time range. If
// heights ran from 0 to 2 and times from 0.1 to 0.3, a fighter at height 1 would get 0.2.
FP FighterStateHitReactFallLoop::GetAnimBlendTime(const Frame& f,
                                                  const FighterStateContext& context) const {
    const FP height = f.Get<Transform3D>(context.Owner).Position.Y;
    return Lerp(BlendTimeStart, BlendTimeEnd,
                InverseLerp(BlendHeightStart, BlendHeightEnd, height));
}

bool FighterStateHitReactFallLoop::OnUpdateTransitions(Frame& f,
                                                       FighterStateContext& context) const {
    // Landing begins 0.05 seconds before the ground is reached, or at once if the fighter is no
    // longer airborne.
    if (FightingUtils::IsAirborne(f, context.Owner) &&
        !StateUtils::IsLanding(f, context.Owner, kLanding)) {
        return true;
    }
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::HitReactFallLand, context);
    return false;
}

bool FighterStateHitReactFallLand::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    // Only a dead fighter has to finish the landing animation. A living one follows the knockdown
    // rules straight away and can get up as soon as its hit stun is over.
    if (FightingUtils::IsDead(f, fighter) && !StateUtils::IsAnimationFinished(f, fighter)) {
        return true;
    }
    return FighterStateHitReactKnockdownIdle::OnUpdate(f, context);
}

// Also decides for the landing state, which calls it. The dead wait until they are on the ground
// and then go to DeadIdle; the living wait for their stun to end and for the ground before they
// get up.
bool FighterStateHitReactKnockdownIdle::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    const bool isAirborne = FightingUtils::IsAirborne(f, fighter);
    auto next = FightingEntityState::GetUp;
    if (FightingUtils::IsDead(f, fighter)) {
        if (isAirborne) return true;
        next = FightingEntityState::DeadIdle;
    } else {
        if (FightingUtils::IsHitStunned(f, fighter)) return true;
        if (isAirborne) return FighterStateAbilityBase::OnUpdate(f, context);
    }
    FightingUtils::SwitchState(f, fighter, next, context);
    return false;
}

// Ends the movement that carried the fighter to the wall, so it stays there while the animation
// plays.
void FighterStateHitReactWall::OnPostEnter(Frame& f, FighterStateContext& context) const {
    GravityMovementSystem::ResetKnockup(f, context.Owner);
    KnockbackMovementSystem::ResetKnockback(f, context.Owner);
    SlideMovementSystem::ResetSlide(f, context.Owner);
}

bool FighterStateHitReactWall::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    if (!HasReached(f, fighter, 1)) return true;
    FightingUtils::SwitchState(
        f, fighter,
        FightingUtils::IsDead(f, fighter) ? FightingEntityState::Dead : FightingEntityState::Stun);
    return false;
}

void FighterStateStagger::OnPostEnter(Frame& f, FighterStateContext& context) const {
    constexpr FP kLeast = FP::FromRaw(0x28F);  // 0.01
    // Aims for a fixed height rather than a fixed rise. With a KnockUpDistance of 2, a fighter
    // starting at 0.5 rises by 1.5, and one starting at 3 by the minimum of 0.01. The upper limit
    // matters below height 0, where the difference would exceed 2.
    const FP rise = Clamp(KnockUpDistance - context.StartPosition.Y, kLeast, KnockUpDistance);
    GravityMovementSystem::ApplyKnockup(f, context.Owner, rise, KnockUpGravityScale,
                                        KnockupFloatTime);
    KnockbackMovementSystem::ApplyKnockback(f, context.Owner, KnockBackDistance,
                                            context.StartPosition);
}

// Keeps leftover motion from carrying over into the next state.
void FighterStateStagger::OnPostExit(Frame& f, FighterStateContext& context) const {
    GravityMovementSystem::ResetKnockup(f, context.Owner);
    KnockbackMovementSystem::ResetKnockback(f, context.Owner);
    SlideMovementSystem::ResetSlide(f, context.Owner);
}

bool FighterStateStagger::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    // The way up is never interrupted here; landing and the end of the animation count only once
    // the fighter is falling.
    if (!FightingUtils::IsFalling(f, fighter)) return true;
    const bool isLanding = StateUtils::IsLanding(f, fighter, kLanding);
    if (!isLanding && !HasReached(f, fighter, 1)) return true;
    // The animation can end high above the ground.
    FightingUtils::SwitchState(
        f, fighter,
        isLanding ? FightingEntityState::HitReactFallLand : FightingEntityState::HitReactFallLoop,
        context);
    return false;
}

void FighterStateDead::OnPostEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    f.Remove<IsAliveComponent>(fighter);
    f.Add<IsDeadComponent>(fighter);
    // Stops the timelines aimed at this fighter, whichever entity they run on.
    for (auto [entity, timeline] : f.Filter<ActiveTimelineComponent>()) {
        if (timeline.Target == fighter) TimelineSystem::StopTimeline(f, entity);
    }
}

bool FighterStateDead::OnUpdate(Frame& f, FighterStateContext& context) const {
    if (!StateUtils::IsAnimationFinished(f, context.Owner)) return true;
    // Passes through the landing state, which sends a dead fighter on to DeadIdle once its
    // animation has finished.
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::HitReactFallLand);
    return false;
}

void FighterStateDeadIdle::OnPostEnter(Frame& f, FighterStateContext& context) const {
    // Needed because a fighter who dies in the air gets here by way of the fall loop and the
    // landing, without entering Dead, and would otherwise keep IsAliveComponent.
    FighterStateDead::OnPostEnter(f, context);
    context.Context.DeadIdle().TimeInState = 0;
}

bool FighterStateDeadIdle::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    FP& time = context.Context.DeadIdle().TimeInState;
    time += f.DeltaTime();
    const EntityRef team = FightingUtils::GetTeamEntity(f, fighter);
    // Only a defeated bench fighter returns to the bench; a main fighter remains lying. The time
    // also runs outside the Fight state, so the switch can follow as soon as the fight resumes.
    if (WorldStateMachine::GetWorldState(f) != WorldStateType::Fight || time < MaxTimeInState ||
        TeamUtils::GetBenchFighter(f, team) != fighter) {
        return true;
    }
    FightingUtils::SwitchState(f, fighter, FightingEntityState::Bench);
    return false;
}

}  // namespace simulation
