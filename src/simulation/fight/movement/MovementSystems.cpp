/*
 * Moves entities through components that hold an ongoing motion: the static Apply methods write a
 * slide, knockback or knockup into one, and the Update methods advance it tick by tick. The movers
 * leave a delta or a target position on the entity, so MovementSystem has to run after them; it
 * consumes both and writes a MovementTempComponent instead of changing Transform3D. An entity with
 * a SyncedMovementComponent gets its position from the entity it is attached to, so the other
 * movers skip it. A FreezeComponent pauses slides, kinematic motion, knockbacks and gravity, and
 * leaves their timers as they are.
 */
#include "simulation/fight/movement/MovementSystems.h"

#include "base/Exception.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

constexpr FP kHalf = 0.5_fp;
// Serves as the duration of open-ended slides, which are meant to end through ResetSlide and not
// by their timer.
constexpr FP kLongest = FP::FromRaw(INT64_MAX);

// Forward is the local z axis, so the facing is the sign of that axis along world x. Exactly 0
// counts as left.
bool FacesRight(const Transform3D& transform) { return transform.Forward().X > 0; }

// Relies on Add handing back the component that the entity already has, so that a slide and a
// knockback in the same tick add up.
void AddDelta(Frame& f, EntityRef entity, const FPVector3& delta) {
    f.Add<MoveDeltaTempComponent>(entity).Delta += delta;
}

}  // namespace

// Follows the target only while it still plays TargetAnim. After that the link is cut and the
// entity changes to hit_react_up, which is why a fighter has to be in the hit reaction state by
// then.
void SyncedMovementSystem::Update(Frame& f, EntityRef entity, SyncedMovementComponent& synced,
                                  AnimComponent&, Transform3D& transform, IsActiveComponent&) {
    const EntityRef target = synced.Target;
    if (!f.Exists(target)) {
        f.Remove<SyncedMovementComponent>(entity);
        return;
    }
    const auto* anim = f.TryGet<AnimComponent>(target);
    // A target without an AnimComponent yields a null name, which differs from any TargetAnim that
    // is set and so releases the entity.
    const AssetRef<AnimString> playing =
        anim ? Anim::GetNextOrCurrentState(*anim).Name : AssetRef<AnimString>();
    if (playing != synced.TargetAnim) {
        f.Remove<SyncedMovementComponent>(entity);
        Anim::Play(f, entity, AnimConstants::hit_react_up);
        if (auto* machine = f.TryGet<FighterStateMachineComponent>(entity)) {
            if (machine->State != FightingEntityState::HitReact) {
                throw base::InvalidOperationError(
                    "Synced movement requires the fighter to be in a hit reaction");
            }
            machine->Context.Context.HitReact().DontTransitionToFall = true;
        }
        return;
    }
    const auto targetBone = Anim::TryGetBonePosition(f, target, synced.TargetBone);
    const auto sourceBone = Anim::TryGetBonePosition(f, entity, synced.SourceBone);
    // If either bone has no position, the entity isn't moved in this tick, but the link stays and
    // is tried again in the next one.
    if (!targetBone || !sourceBone) return;
    // The two face each other, so the forward offsets of their bones add up. With a target at x =
    // 3 whose bone is 1 ahead, and an entity facing left whose bone is 0.5 ahead, the entity goes
    // to 3 + 1.5 = 4.5 and both bones meet at x = 4.
    const FP forward = targetBone->Z + sourceBone->Z;
    const FPVector3& at = f.Get<Transform3D>(target).Position;
    f.Set(entity, MoveToPositionTempComponent{{at.X + (FacesRight(transform) ? -forward : forward),
                                               at.Y + targetBone->Y - sourceBone->Y, at.Z}});
}

void RootMotionMovementSystem::Update(Frame& f) {
    for (auto [entity, movement, anim, transform] :
         f.Filter<MovementComponent, AnimComponent, Transform3D>(
             Without<SyncedMovementComponent>())) {
        // Clips are authored facing along z, so their z becomes world x, signed by the facing, and
        // their x becomes world z. Frozen entities need no filter here, because their animation
        // yields no movement.
        const FPVector3& moved = anim.DeltaPosition;
        if (moved == FPVector3()) continue;
        const auto has = [flags = static_cast<int32_t>(movement.RootMotionFlags)](
                             RootMotionFlags flag) { return flags & static_cast<int32_t>(flag); };
        FPVector3 delta;
        if (has(RootMotionFlags::XAxis)) delta.X = FacesRight(transform) ? moved.Z : -moved.Z;
        // Vertical root motion counts only while gravity is disabled. GravityMovementSystem checks
        // the same variable, so only one of the two drives the height.
        if (has(RootMotionFlags::YAxis) &&
            Variables(f).GetBool(f, entity, VariableConstants::disable_gravity)) {
            delta.Y = moved.Y;
        }
        if (has(RootMotionFlags::ZAxis)) delta.Z = -moved.X;
        AddDelta(f, entity, delta);
    }
}

// Steps by at most maxDistanceDelta and lands exactly on the target once it is in reach: from 0
// towards 5 with a step of 2 gives 2, towards 1.5 gives 1.5. The comparison also catches current
// == target, which would otherwise divide by zero.
FP RootMotionMovementSystem::MoveTowards(FP current, FP target, FP maxDistanceDelta) {
    const FP way = target - current;
    return Abs(way) <= maxDistanceDelta ? target : current + way / Abs(way) * maxDistanceDelta;
}

void SlideMovementSystem::Update(Frame& f) {
    for (auto [entity, slide, transform, active] :
         f.Filter<SlideMovementComponent, Transform3D, IsActiveComponent>(
             Without<FreezeComponent, SyncedMovementComponent>())) {
        AddDelta(f, entity,
                 transform.Rotation * slide.SlideDirection * (slide.SlideSpeed * f.DeltaTime()));
        // A negative distance means that there is no limit, while 0 is a real limit. The buffer is
        // requested anew in each tick of the slide.
        if (slide.SlideClosestDistanceToOpponent >= 0) {
            f.Set(entity, DistanceBufferTempComponent{slide.SlideClosestDistanceToOpponent});
        }
        // The time is checked after the movement, so the tick in which the slide runs out still
        // moves by a full step.
        slide.SlideTime += f.DeltaTime();
        if (slide.SlideTime >= slide.SlideDuration) f.Remove<SlideMovementComponent>(entity);
    }
}

void SlideMovementSystem::ApplySlide(Frame& f, EntityRef entity, FP durationInFrames, FP distance,
                                     FP closestDistanceToOpponent) {
    const FP duration = f.Context().OriginalDT * durationInFrames;
    if (duration <= 0) return;
    f.Set(entity,
          SlideMovementComponent{.SlideDirection = {0, 0, 1},
                                 .SlideSpeed = distance / duration,
                                 .SlideDuration = duration,
                                 .SlideClosestDistanceToOpponent = closestDistanceToOpponent});
}

void SlideMovementSystem::ApplySlide(Frame& f, EntityRef entity, const FPVector3& direction,
                                     FP speed) {
    // A speed of 0 doesn't stop a running slide; that takes ResetSlide.
    if (speed == 0) return;
    f.Set(entity, SlideMovementComponent{
                      .SlideDirection = direction, .SlideSpeed = speed, .SlideDuration = kLongest});
}

void SlideMovementSystem::ResetSlide(Frame& f, EntityRef entity) {
    f.Remove<SlideMovementComponent>(entity);
}

void KinematicMovementSystem::Update(Frame& f) {
    for (auto [entity, transform, kinematic] : f.Filter<Transform3D, KinematicComponent>(
             Without<FreezeComponent, SyncedMovementComponent>())) {
        // Half of the tick's speed gain is applied before the movement and half after it, so the
        // entity moves at the tick's average speed. From rest, an acceleration of 60 at 60 ticks
        // per second moves it at 0.5 and leaves it with a speed of 1.
        const FPVector3 gain = kinematic.Acceleration * (f.DeltaTime() * kHalf);
        const FPVector3 speed = kinematic.Speed + gain;
        AddDelta(f, entity, transform.Rotation * speed * f.DeltaTime());
        kinematic.Speed = speed + gain;
    }
}

void KnockbackMovementSystem::Update(Frame& f) {
    const FP dt = f.DeltaTime();
    for (auto [entity, knockback, transform, active] :
         f.Filter<KnockbackMovementComponent, Transform3D, IsActiveComponent>(
             Without<FreezeComponent, SyncedMovementComponent>())) {
        // The facing is read in each tick, so an entity that turns around during the push is
        // pushed the other way from then on.
        const FP back = FacesRight(transform) ? -1 : 1;
        const FP loss = knockback.KnockbackDeceleration * dt * kHalf;
        FP speed = knockback.KnockbackCurrentSpeed;
        // The loss is half of the tick's deceleration, and line by line the other half follows
        // after the movement. A linear knockback has no deceleration and keeps its speed.
        if (knockback.KnockbackDeceleration != 0) speed = Max(0, speed - loss);
        knockback.KnockbackTime += dt;
        const FP duration = knockback.KnockbackDuration;
        // A slowing push ends when its speed reaches 0, a linear one when its time exceeds the
        // duration. The tick that ends a push doesn't move the entity any more.
        if (speed <= 0 || (duration > 0 && knockback.KnockbackTime > duration)) {
            f.Remove<KnockbackMovementComponent>(entity);
            continue;
        }
        AddDelta(f, entity, {back * (knockback.KnockbackDirection * speed) * dt, 0, 0});
        // This may drop below 0; the next tick then clamps the speed to 0 and removes the
        // component.
        knockback.KnockbackCurrentSpeed = speed - loss;
    }
}

void KnockbackMovementSystem::ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                                             const FPVector3& startPosition) {
    ApplyKnockback(f, entity, distance, startPosition, GameplayTuning::Get(f).KnockbackForce);
}

// Picks the start speed that is used up just as the distance is covered. A distance of 1 and a
// force of 20 take sqrt(0.1) = 0.316 s, so the speed starts at 6.32, and 6.32 * 0.316 / 2 = 1. The
// sign of the distance goes into KnockbackDirection. The force has to be above 0.
void KnockbackMovementSystem::ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                                             const FPVector3& startPosition, FP knockbackForce) {
    if (distance == 0) return;
    f.Set(entity,
          KnockbackMovementComponent{
              .KnockbackStartPosition = startPosition,
              .KnockbackDeceleration = knockbackForce,
              .KnockbackCurrentSpeed = Sqrt(Abs(distance) * 2 / knockbackForce) * knockbackForce,
              .KnockbackDirection = Sign(distance)});
}

void KnockbackMovementSystem::ApplyLinearKnockback(Frame& f, EntityRef entity, FP distance,
                                                   const FPVector3& startPosition, FP duration) {
    // The raw value has 16 fractional bits, so this is about 0.001 s. It keeps the division by the
    // duration from producing a huge speed.
    constexpr FP kShortest = FP::FromRaw(67);
    if (distance == 0 || duration < kShortest) return;
    f.Set(entity, KnockbackMovementComponent{.KnockbackStartPosition = startPosition,
                                             .KnockbackCurrentSpeed = Abs(distance) / duration,
                                             .KnockbackDuration = duration,
                                             .KnockbackDirection = Sign(distance)});
}

void KnockbackMovementSystem::ResetKnockback(Frame& f, EntityRef entity) {
    f.Remove<KnockbackMovementComponent>(entity);
}

void GravityMovementSystem::Update(Frame& f) {
    using FightingConstants::kGravity;
    const FP dt = f.DeltaTime();
    for (auto [entity, gravity, transform, active] :
         f.Filter<GravityMovementComponent, Transform3D, IsActiveComponent>(
             Without<FreezeComponent, SyncedMovementComponent>())) {
        // A knockup starts on the floor with a speed above 0, so it isn't taken for standing and
        // can lift off.
        const bool stands = transform.Position.Y <= 0 && gravity.YSpeed <= 0;
        if (stands || Variables(f).GetBool(f, entity, VariableConstants::disable_gravity)) {
            // Without this reset, an entity would resume its old speed once gravity is enabled
            // again.
            gravity.YSpeed = 0;
            continue;
        }
        if (gravity.FloatDuration <= 0) {
            // A knockup without a float time rises with its own gravity and changes to the fall
            // gravity once it no longer rises.
            if (gravity.YSpeed <= 0) gravity.Deceleration = gravity.FallGravityScale * kGravity;
        } else if (gravity.IsFloating) {
            gravity.FloatRemaining -= dt;
            if (gravity.FloatRemaining <= 0) {
                gravity.IsFloating = false;
                gravity.Deceleration = gravity.FallGravityScale * kGravity;
            }
        } else if (gravity.FloatRemaining > 0 && gravity.RiseTimeRemaining > 0) {
            gravity.RiseTimeRemaining -= dt;
            if (gravity.RiseTimeRemaining <= 0) {
                // Stretch the rest of the rise into a second arc that lasts as long as the float
                // time.
                gravity.IsFloating = true;
                // For example, a speed of 2 with a deceleration of -20 and 0.5 s of floating has
                // 0.1 s and a height of 0.1 left. Reaching that height in half of the float time,
                // 0.25 s, takes a deceleration of -3.2 and a speed of 0.8. The second half brings
                // the entity back to where the arc began.
                const FP timeToTop = gravity.YSpeed / -gravity.Deceleration;
                const FP height = -gravity.Deceleration * timeToTop * timeToTop / 2;
                const FP half = gravity.FloatRemaining / 2;
                gravity.Deceleration = height * -2 / (half * half);
                gravity.YSpeed = -gravity.Deceleration * half;
            }
        }
        // Deceleration is a signed acceleration and negative for gravity, so it is added.
        gravity.YSpeed += gravity.Deceleration * dt;
        AddDelta(f, entity, {0, gravity.YSpeed * dt, 0});
    }
}

void GravityMovementSystem::OnAdded(Frame&, EntityRef, GravityMovementComponent& gravity) {
    gravity.Deceleration = FightingConstants::kGravity;
    gravity.FallGravityScale = gravity.RiseGravityScale = 1;
}

// Gives everything that can move a GravityMovementComponent as well, without which ApplyKnockup
// refuses to act.
void GravityMovementSystem::OnAdded(Frame& f, EntityRef entity, MovementComponent&) {
    f.Add<GravityMovementComponent>(entity);
}

// Computes the start speed and the air time from the height. With a gravity of 20, a height of 2
// from the floor takes sqrt(4 / 20) = 0.447 s each way, so the speed is 8.94 and the result 0.894.
// An invalid height or scale changes nothing.
FP GravityMovementSystem::ApplyKnockup(Frame& f, EntityRef entity, FP distance, FP riseGravityScale,
                                       FP fallGravityScale, FP floatTime) {
    using namespace FightingConstants;
    constexpr FP kLeastScale = FP::FromRaw(66);
    auto* gravity = f.TryGet<GravityMovementComponent>(entity);
    const auto* transform = f.TryGet<Transform3D>(entity);
    if (!gravity || !transform || distance < 0 || riseGravityScale < kLeastScale ||
        fallGravityScale < kLeastScale) {
        return 0;
    }
    const FP rise = -(riseGravityScale * kGravity);
    const FP fall = -(fallGravityScale * kGravity);
    FP riseTime = Sqrt(distance * 2 / rise);
    // The fall ends at the floor and not at the start height, so a knockup in mid-air falls for
    // longer than it rises.
    FP fallTime = Sqrt(Abs(transform->Position.Y + distance) * 2 / fall);
    if (floatTime > 0) {
        // The shorter rise time also lowers the start speed, so a floating knockup stays below the
        // requested height.
        riseTime *= kFloatStartThreshold;
        fallTime *= kFloatStartThreshold;
    }
    *gravity = {.YSpeed = rise * riseTime,
                .Deceleration = -rise,
                .FloatDuration = floatTime,
                .FloatRemaining = floatTime,
                .RiseTimeRemaining = floatTime > 0 ? riseTime : -1,
                .RiseGravityScale = riseGravityScale,
                .FallGravityScale = fallGravityScale};
    return riseTime + floatTime + fallTime;
}

// The component stays, unlike those of slides and knockbacks, because ordinary gravity needs it
// too.
void GravityMovementSystem::ResetKnockup(Frame& f, EntityRef entity) {
    auto* gravity = f.TryGet<GravityMovementComponent>(entity);
    if (!gravity) return;
    gravity->Deceleration = FightingConstants::kGravity;
    gravity->YSpeed = 0;
    gravity->FallGravityScale = gravity->RiseGravityScale = 1;
}

void MovementSystem::Update(Frame& f) {
    // Entities without a delta get a wanted position as well, namely their current one.
    for (auto [entity, transform] : f.Filter<Transform3D>(Without<SpawnedFlagComponent>())) {
        const auto* delta = f.TryGet<MoveDeltaTempComponent>(entity);
        f.Set(entity, MovementTempComponent{delta ? transform.Position + delta->Delta
                                                  : transform.Position});
    }
    // Covers entities spawned in this tick too. Their skipped delta would otherwise be added to
    // that of the next tick.
    for (auto [entity, delta] : f.Filter<MoveDeltaTempComponent>()) {
        f.Remove<MoveDeltaTempComponent>(entity);
    }
    // Runs last so that a target position replaces the sum of the deltas. There is no filter for
    // spawned entities, so these can be placed at once.
    for (auto [entity, target] : f.Filter<MoveToPositionTempComponent>()) {
        f.Set(entity, MovementTempComponent{target.Position, true});
        f.Remove<MoveToPositionTempComponent>(entity);
    }
}

void MovementSystem::OnAdded(Frame&, EntityRef, MovementComponent& movement) {
    // Overwrites the flags that the component was added with, so other axes have to be enabled
    // afterwards.
    movement.RootMotionFlags = RootMotionFlags::XAxis;
}

void MovementVariablesSystem::Update(Frame& f) {
    const FPBounds2& bounds = MapService::GetMapData(f).Bounds;
    VariablesService& variables = Variables(f);
    for (auto [entity, transform] : f.Filter<Transform3D>()) {
        const auto* fighter = f.TryGet<FighterComponent>(entity);
        const FP radius = fighter ? fighter->Radius : 0;
        const FP x = transform.Position.X;
        // Measured from the edge of the body. With walls at -10 and 10, a radius of 0.5 and x = 4,
        // the left wall is 13.5 away and the right one 5.5. An entity that faces right has the
        // left wall behind it.
        const FP left = Abs(x - (bounds.Min().X + radius));
        const FP right = Abs(x + radius - bounds.Max().X);
        const bool facesRight = FacesRight(transform);
        variables.SetVariable(f, entity, VariableConstants::CODE_FighterDistanceToBackWall,
                              facesRight ? left : right);
        variables.SetVariable(f, entity, VariableConstants::CODE_FighterDistanceToFrontWall,
                              facesRight ? right : left);
    }
}

}  // namespace simulation
