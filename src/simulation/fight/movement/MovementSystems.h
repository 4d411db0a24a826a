#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"

/// The systems that move entities, in the order in which they run. Each of them adds to the
/// entity's `MoveDeltaTempComponent`. `MovementSystem` turns the sum into the position that the
/// entity wants, and `CollisionSystem` then corrects it. Fighters move along the x axis; y points
/// up, and the floor is at 0.
namespace simulation {

/// Attaches one of an entity's bones to a bone of another entity, as throws need it.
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

/// Moves entities at a constant speed for a limited time.
class SlideMovementSystem : public System {
public:
    void Update(Frame& f) override;
    /// Slides the entity forward, but no closer to the opponent than `closestDistanceToOpponent`.
    static void ApplySlide(Frame& f, EntityRef entity, FP durationInFrames, FP distance,
                           FP closestDistanceToOpponent);
    /// Slides until `ResetSlide` is called. `direction` is in the entity's local space.
    static void ApplySlide(Frame& f, EntityRef entity, const FPVector3& direction, FP speed);
    static void ApplySlide(Frame& f, EntityRef entity, FP speed) {
        ApplySlide(f, entity, {0, 0, 1}, speed);
    }
    static void ResetSlide(Frame& f, EntityRef entity);
};

/// Moves entities by their speed and acceleration.
class KinematicMovementSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Pushes entities back. A negative distance pushes them forward.
class KnockbackMovementSystem : public System {
public:
    void Update(Frame& f) override;
    /// Starts a push that slows down over the distance. Without `knockbackForce`, the value from
    /// the gameplay tuning is used.
    static void ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                               const FPVector3& startPosition);
    static void ApplyKnockback(Frame& f, EntityRef entity, FP distance,
                               const FPVector3& startPosition, FP knockbackForce);
    /// Pushes the entity back at a constant speed.
    static void ApplyLinearKnockback(Frame& f, EntityRef entity, FP distance,
                                     const FPVector3& startPosition, FP duration);
    static void ResetKnockback(Frame& f, EntityRef entity);
};

/// Applies gravity and knockups: the entity rises, may float for a while, and falls.
class GravityMovementSystem : public System,
                              public IOnComponentAdded<GravityMovementComponent>,
                              public IOnComponentAdded<MovementComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, GravityMovementComponent& gravity) override;
    void OnAdded(Frame& f, EntityRef entity, MovementComponent& movement) override;

    /// Returns how long the entity will be in the air, in seconds, or 0 if the knockup wasn't
    /// applied.
    static FP ApplyKnockup(Frame& f, EntityRef entity, FP distance, FP riseGravityScale,
                           FP fallGravityScale, FP floatTime);
    static FP ApplyKnockup(Frame& f, EntityRef entity, FP distance, FP gravityScale, FP floatTime) {
        return ApplyKnockup(f, entity, distance, gravityScale, gravityScale, floatTime);
    }
    static void ResetKnockup(Frame& f, EntityRef entity);
};

/// Turns the movement requested by the systems above, or a teleport, into the entity's wanted
/// position. Entities that were spawned in this tick don't move yet.
class MovementSystem : public System, public IOnComponentAdded<MovementComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, MovementComponent& movement) override;
};

/// Provides scripts with each entity's distance to the walls.
class MovementVariablesSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
