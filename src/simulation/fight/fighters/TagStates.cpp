/*
 * Takes fighters from the bench into the fight and back. An entering fighter slides towards a
 * remembered X position of the enemy until it is close enough, then switches to the release
 * attack. A leaving fighter waits out a number of frames, plays its tag-out and ends on the bench,
 * where it stays disabled until that state is left. Since the methods are const, whatever must
 * last between frames is kept in the state context.
 */
#include "simulation/fight/fighters/TagStates.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/movement/MovementSystems.h"

namespace simulation {

void FighterStateTagInIntroBase::AimSlide(Frame& f, EntityRef fighter, EntityRef enemy,
                                          FP targetX) const {
    const auto& transform = f.Get<Transform3D>(fighter);
    const FP targetY = f.Get<Transform3D>(enemy).Position.Y + TargetHeightOffset;
    const FPVector3 way{targetX - transform.Position.X, targetY - transform.Position.Y, 0};
    const FPQuaternion& rotation = transform.Rotation;
    // The conjugate of a unit quaternion is its inverse, so it turns the world direction into the
    // fighter's own space before the slide is applied.
    const FPQuaternion toLocal{-rotation.X, -rotation.Y, -rotation.Z, rotation.W};
    SlideMovementSystem::ApplySlide(f, fighter, toLocal * Normalize(way), DashSpeed);
}

void FighterStateTagInIntroBase::OnPostEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, context.Owner);
    if (!f.Exists(enemy)) return;
    FP& targetX = context.Context.TagIn().TagInXLocation;
    targetX = f.Get<Transform3D>(enemy).Position.X;
    AimSlide(f, context.Owner, enemy, targetX);
}

bool FighterStateTagInIntroBase::OnUpdate(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    const EntityRef enemy = FightingUtils::GetEnemyTeamMainFighter(f, fighter);
    if (!f.Exists(enemy)) return false;
    FP& targetX = context.Context.TagIn().TagInXLocation;
    // The target X follows the enemy only while it is hit-stunned. Otherwise the dash keeps
    // heading for the remembered spot, so the enemy can move away from it.
    if (FightingUtils::IsHitStunned(f, enemy)) targetX = f.Get<Transform3D>(enemy).Position.X;
    // The gap between the two bodies, not their centres: 3 apart with radii of 0.5 each leaves 2.
    // It turns negative when they overlap, hence the `Max` below.
    const FP distance =
        Abs(f.Get<Transform3D>(fighter).Position.X - targetX) -
        (f.Get<FighterComponent>(fighter).Radius + f.Get<FighterComponent>(enemy).Radius);
    // Reaching either the enemy itself or the remembered X ends the dash, so it also ends when the
    // enemy has left that spot.
    if (!FightingUtils::InRange(f, fighter, Range) && Max(0, distance) > Range) {
        AimSlide(f, fighter, enemy, targetX);
        return true;
    }
    FighterStateContext release;
    release.Context.Attack().AttackType = AttackType::TagIn;
    FightingUtils::SwitchState(f, fighter, FightingEntityState::TagInRelease, release);
    return false;
}

void FighterStateTagInIntroBase::OnPostExit(Frame& f, FighterStateContext& context) const {
    SlideMovementSystem::ResetSlide(f, context.Owner);
}

void FighterStatePreTagOut::OnPostEnter(Frame& f, FighterStateContext& context) const {
    context.Context.TagOut().TagOutFrame = f.Number();
}

bool FighterStatePreTagOut::OnUpdate(Frame& f, FighterStateContext& context) const {
    // With a tag-out frame of 100 and a wait of 10, frame 109 still waits and frame 110 switches.
    if (f.Number() - context.Context.TagOut().TagOutFrame < PreTagOutTimeInFrames) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::TagOut);
    return false;
}

bool FighterStateTagOut::OnUpdate(Frame& f, FighterStateContext& context) const {
    if (FighterStateAbilityBase::OnUpdate(f, context)) return true;
    FightingUtils::SwitchState(f, context.Owner, FightingEntityState::Bench);
    return false;
}

bool FighterStateTagOut::OnUpdateTransitions(Frame& f, FighterStateContext& context) const {
    return !ShouldExit(f, context);
}

void FighterStateBench::OnPostEnter(Frame& f, FighterStateContext& context) const {
    const EntityRef fighter = context.Owner;
    FightingUtils::SetEnabled(f, fighter, false);
    // The countdown can place a benched fighter at an offset in Z, so its depth is set back to 0
    // here.
    f.Get<Transform3D>(fighter).Position.Z = 0;
    FightingUtils::SwitchSides(f, fighter, false);
    f.Remove<IsActiveComponent>(fighter);
}

void FighterStateBench::OnPostExit(Frame& f, FighterStateContext& context) const {
    FightingUtils::SetEnabled(f, context.Owner, true);
    f.Add<IsActiveComponent>(context.Owner);
}

}  // namespace simulation
