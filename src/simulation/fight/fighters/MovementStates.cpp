/*
 * Implements the movement states as hooks that run on entry, during updates and on exit. Entry
 * hooks start the motion through the gravity, slide or knockback systems, and the transition hooks
 * then watch range, height or elapsed frames to choose what comes next. A jump passes from Jump to
 * JumpFallLoop and on to JumpLand or Idle. A dash records its start frame and the enemy's position
 * in its context, which later updates read to decide when to attack.
 */
#include "simulation/fight/fighters/MovementStates.h"

#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

FP PositionX(const Frame& f, EntityRef entity) { return f.Get<Transform3D>(entity).Position.X; }

void SetFlag(Frame& f, EntityRef fighter, AssetRef<VariableDef> variable, bool value) {
    Variables(f).SetVariable(f, fighter, variable, value);
}

}  // namespace

void FighterStateIdle::OnPostEnter(Frame& f, FighterStateContext& context) const {
    f.Add<IsActiveComponent>(context.Owner);
    f.Add<IsAliveComponent>(context.Owner);
    f.Remove<IsDeadComponent>(context.Owner);
}

bool FighterStateIdle::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    auto next = FightingEntityState::None;
    if (!FightingUtils::IsAirborne(f, fighter)) {
        if (FightingUtils::CanRun(f, fighter)) next = FightingEntityState::Run;
    } else if (StateUtils::IsLanding(f, fighter, StateUtils::kAboutToLand)) {
        next = FightingEntityState::JumpLand;
    } else if (FightingUtils::IsFalling(f, fighter)) {
        next = FightingEntityState::JumpFallLoop;
    }
    if (next == FightingEntityState::None) return true;
    FightingUtils::SwitchState(f, fighter, next);
    return false;
}

FP FighterStateRun::GetAnimRootMotionScalar(const Frame& f, const FighterStateContext& context,
                                            AssetRef<AnimString> name) const {
    const AnimSimData* clip =
        f.FindAsset(Anim::GetAnimDataAssetRef(f, f.Get<AnimComponent>(context.Owner), name));
    const FP speed = clip ? clip->GetAverageSpeed().Z : FP();
    // With a RunSpeed of 6 and a clip that averages 4, the root motion is scaled by 1.5. A missing
    // clip or one without forward speed keeps its own motion, which also avoids dividing by zero.
    return speed > 0 ? RunSpeed / speed : FP(1);
}

bool FighterStateRun::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // Reports the end of the run once the opponent is within the buffer zone, but doesn't pick the
    // next state itself.
    return !FightingUtils::InRange(f, context.Owner, FightingConstants::MeleeBufferZone);
}

void FighterStateJump::OnPostEnter(Frame& f, FighterStateContext& context) const {
    GravityMovementSystem::ApplyKnockup(f, context.Owner, JumpHeight, GravityScale, 1, FloatTime);
}

bool FighterStateJump::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    if (!FightingUtils::IsFalling(f, context.Owner)) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::JumpFallLoop, context);
    return false;
}

bool FighterStateJumpFallLoop::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // Tested before IsAirborne, since a fighter about to land can still be in the air. One that is
    // already on the ground without meeting this test goes straight to Idle.
    if (StateUtils::IsLanding(f, context.Owner, StateUtils::kAboutToLand)) {
        FightingUtils::SwitchState(f, context.Owner, FightingEntityState::JumpLand, context);
        return false;
    }
    if (FightingUtils::IsAirborne(f, context.Owner)) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::Idle);
    return false;
}

void FighterStateDashBase::OnPostEnter(Frame& f, FighterStateContext& context) const {
    // The fighter's variable is a factor: a DashSpeed of 10 and a dash_speed of 1.5 give a slide
    // of 15.
    SlideMovementSystem::ApplySlide(
        f, context.Owner,
        DashSpeed * Variables(f).GetFloat(f, context.Owner, VariableConstants::dash_speed));
}

bool FighterStateDashBase::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, fighter);
    if (!f.Exists(enemy)) return true;
    FighterStateDashContext& dash = context.Context.Dash();
    // The gap between the two bodies, not their centres: from X 2 to a recorded X of 5 with radii
    // of 0.5 each, it is 3 - 1 = 2.
    const FP distance =
        Abs(PositionX(f, fighter) - dash.DashXLocation) -
        (f.Get<FighterComponent>(fighter).Radius + f.Get<FighterComponent>(enemy).Radius);
    // Reaching the recorded position counts as arriving too, so the dash also ends in an attack
    // when the enemy is no longer there.
    if (FightingUtils::InRange(f, fighter, FightingConstants::MeleeBufferZone) ||
        distance <= FightingConstants::MeleeBufferZone) {
        SlideMovementSystem::ResetSlide(f, fighter);
        FightingUtils::Attack(f, fighter, dash.StartFrame, AttackType::Medium, 0);
        return false;
    }
    // Follows the enemy only while it has a state machine; otherwise the dash keeps heading for
    // the last recorded position. The new value is first used in the next update.
    if (f.Has<FighterStateMachineComponent>(enemy)) dash.DashXLocation = PositionX(f, enemy);
    return true;
}

// The next state decides which flags survive. Moving on to Dash or DashLoop keeps all three, an
// attack clears just CODE_IsDashing so that it still counts as a dash attack, and everything else
// clears them all.
void FighterStateDashBase::OnPostExit(Frame& f, FighterStateContext& context) const {
    using enum FightingEntityState;
    const EntityRef fighter = context.Owner;
    SlideMovementSystem::ResetSlide(f, fighter);
    const FightingEntityState next = StateUtils::GetNextState(f, fighter);
    if (next == Dash || next == DashLoop) return;
    SetFlag(f, fighter, VariableConstants::CODE_IsDashing, false);
    if (next == Attack || next == AttackIntro) return;
    SetFlag(f, fighter, VariableConstants::CODE_IsDashAttacking, false);
    SetFlag(f, fighter, VariableConstants::CODE_IsBasicAttacking, false);
}

void FighterStateDash::OnPostEnter(Frame& f, FighterStateContext& context) const {
    FighterStateDashBase::OnPostEnter(f, context);
    FighterStateDashContext& dash = context.Context.Dash();
    // Both the minimum dash length and the attack that ends the dash use this frame.
    dash.StartFrame = f.Number();
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, context.Owner);
    if (f.Exists(enemy)) dash.DashXLocation = PositionX(f, enemy);
    SetFlag(f, context.Owner, VariableConstants::CODE_IsDashing, true);
    SetFlag(f, context.Owner, VariableConstants::CODE_IsDashAttacking, true);
    SetFlag(f, context.Owner, VariableConstants::CODE_IsBasicAttacking, true);
}

bool FighterStateDash::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    // The base class may start the attack, so it isn't asked before the minimum has passed: with a
    // start at frame 100 and a minimum of 5, that is frame 105. If it does attack, returning here
    // keeps the switch to DashLoop below from replacing the attack.
    if (f.Number() - context.Context.Dash().StartFrame >= MinimumDashFrames &&
        !FighterStateDashBase::OnUpdateTransitions(f, context)) {
        return false;
    }
    if (ShouldExit(f, context)) {
        FightingUtils::SwitchState(f, context.Owner, FightingEntityState::DashLoop, context);
    }
    return true;
}

void FighterStateDodge::OnPostEnter(Frame& f, FighterStateContext& context) const {
    KnockbackMovementSystem::ApplyKnockback(f, context.Owner, Distance, context.StartPosition,
                                            Deceleration);
}

void FighterStateBlock::OnPostExit(Frame& f, FighterStateContext& context) const {
    // Runs on every exit, however the block ended.
    StateUtils::StartParryCooldown(f, context.Owner);
}

bool FighterStateStun::OnUpdate(Frame& f, FighterStateContext& context) const {
    return FightingUtils::IsStunned(f, context.Owner) ||
           FightingUtils::IsHitStunned(f, context.Owner);
}

void FighterStateCustom::OnEnter(Frame& f, FighterStateContext& context) const {
    const FighterStateCustomContext& custom = context.Context.Custom();
    // Set before the check for an animation, so a script can change root motion without playing
    // one.
    f.Get<AnimComponent>(context.Owner).EnableRootMotion = custom.EnableRootMotion;
    if (!custom.AnimName) return;
    Anim::CrossFade(f, context.Owner, custom.AnimName, Max(0, custom.AnimBlendTime),
                    {.SkipFrameZero = true});
}

void FighterStateCustom::OnExit(Frame& f, FighterStateContext& context) const {
    // Turns root motion back on whatever it was before OnEnter, so a script's setting doesn't leak
    // into the next state.
    f.Get<AnimComponent>(context.Owner).EnableRootMotion = true;
}

AssetRef<AnimString> FighterStateCinematic::GetAnimStateName(
    const Frame&, const FighterStateContext& context) const {
    // A context of another type yields a null name rather than failing.
    const auto* cinematic = context.Context.TryAs<FighterStateCinematicContext>();
    return cinematic ? cinematic->AbilityName : AssetRef<AnimString>();
}

}  // namespace simulation
