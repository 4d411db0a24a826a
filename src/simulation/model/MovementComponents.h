/*
 * Holds the data of movement, collision and animation as plain fields, without logic. Gravity,
 * knockback, slides and synchronized movement each have a component of their own, so their speeds
 * and timers do not share storage. The requests for a single tick are kept apart from this lasting
 * state, in the components with Temp in their names. AnimComponent supplies root motion, which is
 * a further source of displacement.
 */
#pragma once

#include "simulation/model/Records.h"

/// Components of movement, collision and animation.
namespace simulation {

struct MovementComponent {
    FP Radius;
    simulation::RootMotionFlags RootMotionFlags{};
    // GravityMovementComponent has a YSpeed of its own; nothing in these types keeps the two
    // equal.
    FP YSpeed;
    FP YDeceleration;
    FP TimeUntilLanding;
    QBoolean IsAirborne;
    QBoolean IsFalling;
    QBoolean Teleported;
    FIELDS(MovementComponent, Radius, RootMotionFlags, YSpeed, YDeceleration, TimeUntilLanding,
           IsAirborne, IsFalling, Teleported)
};

/// The position that the entity should move to in the current tick.
struct MovementTempComponent {
    FPVector3 DesiredPosition;
    QBoolean IsTeleport;
    FIELDS(MovementTempComponent, DesiredPosition, IsTeleport)
};

struct MoveDeltaTempComponent {
    // An offset, whereas MoveToPositionTempComponent holds a point, so the two cannot be
    // exchanged.
    FPVector3 Delta;
    FIELDS(MoveDeltaTempComponent, Delta)
};

struct MoveToPositionTempComponent {
    FPVector3 Position;
    FIELDS(MoveToPositionTempComponent, Position)
};

struct GravityMovementComponent {
    FP YSpeed;
    FP Deceleration;
    // The full length of the float, next to the part that is left: with 10 and 4, 6 have passed.
    FP FloatDuration;
    FP FloatRemaining;
    FP RiseTimeRemaining;
    FP RiseGravityScale;
    FP FallGravityScale;
    QBoolean IsFloating;
    FIELDS(GravityMovementComponent, YSpeed, Deceleration, FloatDuration, FloatRemaining,
           RiseTimeRemaining, RiseGravityScale, FallGravityScale, IsFloating)
};

struct KinematicComponent {
    FPVector3 Speed;
    FPVector3 Acceleration;
    FIELDS(KinematicComponent, Speed, Acceleration)
};

struct KnockbackMovementComponent {
    FPVector3 KnockbackStartPosition;
    FP KnockbackDeceleration;
    FP KnockbackCurrentSpeed;
    FP KnockbackTime;
    FP KnockbackDuration;
    // A single value, unlike SlideDirection, which is a vector with three components.
    FP KnockbackDirection;
    FIELDS(KnockbackMovementComponent, KnockbackStartPosition, KnockbackDeceleration,
           KnockbackCurrentSpeed, KnockbackTime, KnockbackDuration, KnockbackDirection)
};

struct SlideMovementComponent {
    FPVector3 SlideDirection;
    FP SlideSpeed;
    FP SlideDuration;
    FP SlideTime;
    FP SlideClosestDistanceToOpponent;
    FIELDS(SlideMovementComponent, SlideDirection, SlideSpeed, SlideDuration, SlideTime,
           SlideClosestDistanceToOpponent)
};

/// Movement that is locked to a bone of another entity, as in a throw.
struct SyncedMovementComponent {
    EntityRef Target;
    AssetRef<AnimString> TargetAnim;
    AnimBone TargetBone{};
    AnimBone SourceBone{};
    FPVector3 Position;
    FP Speed;
    QBoolean Synced;
    FIELDS(SyncedMovementComponent, Target, TargetAnim, TargetBone, SourceBone, Position, Speed,
           Synced)
};

struct DistanceBufferTempComponent {
    FP DistanceBuffer;
    FIELDS(DistanceBufferTempComponent, DistanceBuffer)
};

struct DebugMovementComponent {
    int32_t FramesSinceTeleport{};
    FIELDS(DebugMovementComponent, FramesSinceTeleport)
};

struct ColliderComponent {
    // Stored separately from MovementComponent::Radius, so a change to one does not reach the
    // other.
    FP Radius;
    int32_t Priority{};
    FIELDS(ColliderComponent, Radius, Priority)
};

struct AnimComponent {
    EntityRef Entity;
    AssetRef<AnimInfo> Info;
    // Both states are held by value and so exist at all times; a null Data marks one that is not
    // playing.
    RuntimeAnimState CurrentState;
    RuntimeAnimState NextState;
    FPVector3 DeltaPosition;  // root motion in the current tick
    QBoolean EnableRootMotion;
    FIELDS(AnimComponent, Entity, Info, CurrentState, NextState, DeltaPosition, EnableRootMotion)
};

/// A blend between two animations in progress.
struct AnimTransitionComponent {
    // Only the timing of the blend is here; the clips are in the animation states of
    // AnimComponent.
    int32_t StartFrame{};
    FP DurationFrames;
    FP ElapsedFrames;
    FIELDS(AnimTransitionComponent, StartFrame, DurationFrames, ElapsedFrames)
};

struct CachedMoveDataComponent {
    QDictionaryPtr<AssetRef<AnimString>, AIMoveData> MoveData;
    // A constant of the type, so code can test it at compile time without an instance of the
    // component.
    static constexpr bool kAllocates = true;
    FIELDS(CachedMoveDataComponent, MoveData)
};

}  // namespace simulation
