#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"

/// What moves entities in a tick, in the order in which it runs. Each system adds to the entity's
/// `MoveDeltaTempComponent`; `MovementSystem` makes of it the position that the entity wants, which
/// `CollisionSystem` then corrects. Places are along x, with y up and the floor at 0.
namespace simulation {

/// Keeps an entity with one of its bones at a bone of another one, as throws need it.
class SyncedMovementSystem
    : public FilterSystem<SyncedMovementComponent, AnimComponent, Transform3D, IsActiveComponent> {
public:
    void Update(Frame& f, EntityRef entity, SyncedMovementComponent& synced, AnimComponent& anim,
                Transform3D& transform, IsActiveComponent& active) override;
};

class RootMotionMovementSystem : public System {
public:
    void Update(Frame& f) override;
    static FP MoveTowards(FP current, FP target, FP maxDistanceDelta);
};

/// Moves at one speed, for a time.
class SlideMovementSystem : public System {
public:
    void Update(Frame& f) override;
    /// Forward, and no closer to the opponent than the last argument.
    static void ApplySlide(Frame& f, EntityRef entity, FP durationInFrames, FP distance,
                           FP closestDistanceToOpponent);
    /// Until it is reset; `direction` is the entity's own.
    static void ApplySlide(Frame& f, EntityRef entity, const FPVector3& direction, FP speed);
    static void ApplySlide(Frame& f, EntityRef entity, FP speed) {
        ApplySlide(f, entity, {0, 0, 1}, speed);
    }
    static void ResetSlide(Frame& f, EntityRef entity);
};

/// Moves with a speed and an acceleration.
class KinematicMovementSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Pushes an entity back; a negative distance pushes it forward.
class KnockbackMovementSystem : public System {
public:
    void Update(Frame& f) override;
    /// Fast at first, then slower and slower. Without a force, the game's tuning has it.
    static void ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                               const FPVector3& startPosition);
    static void ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                               const FPVector3& startPosition, FP knockbackForce);
    /// Knocks the entity back at one speed.
    static void ApplyLinearKnockback(Frame& f, EntityRef entity, FP distance,
                                     const FPVector3& startPosition, FP duration);
    static void ResetKnockback(Frame& f, EntityRef entity);
};

/// Lets entities fall, and throws them up: they rise, may float for a while, and fall.
class GravityMovementSystem : public System,
                              public IOnComponentAdded<GravityMovementComponent>,
                              public IOnComponentAdded<MovementComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, GravityMovementComponent& gravity) override;
    void OnAdded(Frame& f, EntityRef entity, MovementComponent& movement) override;

    /// Answers how long the entity will be in the air, in seconds; 0 if nothing came of it.
    static FP ApplyKnockup(Frame& f, EntityRef entity, FP distance, FP riseGravityScale,
                           FP fallGravityScale, FP floatTime);
    static FP ApplyKnockup(Frame& f, EntityRef entity, FP distance, FP gravityScale, FP floatTime) {
        return ApplyKnockup(f, entity, distance, gravityScale, gravityScale, floatTime);
    }
    static void ResetKnockup(Frame& f, EntityRef entity);
};

/// Turns what the systems above asked for, or a teleport, into a wanted position. An entity that
/// was spawned in this tick stays where it is.
class MovementSystem : public System, public IOnComponentAdded<MovementComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, MovementComponent& movement) override;
};

/// Tells scripts how far the walls are.
class MovementVariablesSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
