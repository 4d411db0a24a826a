#pragma once

#include <optional>

#include "simulation/core/System.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Corrects the positions that entities want to move to, then moves them there. Apart from the
/// floor, only the x axis matters: fighters stay between the walls, can't pass each other and stay
/// within a maximum distance, and projectiles of opposing teams stop each other. Team 1 stands to
/// the left of team 2.
class CollisionSystem : public System {
public:
    void Update(Frame& f) override;

    /// Returns the team's solid fighter that stands closest to the enemy.
    static EntityRef GetMainCollisionEntity(Frame& f, EntityRef team);
    struct LeashedEntities {
        EntityRef Anchor;
        EntityRef Leashed;  // kept near the enemy's anchor; may be null
    };
    static LeashedEntities GetLeashedEntities(Frame& f, EntityRef team);

    /// Moves two overlapping entities apart until their distance is `target`, or the distance that
    /// they had at the start of the tick if that was smaller. Entities that moved towards the other
    /// one are moved back in proportion.
    static void ResolveGap(FP& desiredPos0, FP& desiredPos1, FP startGap, FP delta0X, FP delta1X,
                           FP target);
    /// Limits the position to a distance between `buffer` and `buffer` + `maxDistance` from the
    /// point.
    static FPVector3 ClampToPoint(FPVector3 position, const FPVector3& point, FP buffer,
                                  FP maxDistance, bool preserveSide);
    /// Keeps the destination on the side of the point where `transform` is.
    static FPVector3 ClampMovementToPoint(const Frame& f, const ColliderComponent& collider,
                                          const Transform3D& transform, FPVector3 destination,
                                          const FPVector3& point, FP buffer, bool enableLeash);
    static FPVector3 ClampMovementToOpponent(const Frame& f, const ColliderComponent& collider,
                                             const Transform3D& transform,
                                             const FPVector3& destination,
                                             const ColliderComponent& otherCollider,
                                             const Transform3D& otherTransform,
                                             FP additionalDistance, bool enableLeash);

    struct SweptHit {
        FP CollisionTime;  // from 0 to 1 within the tick
        FPVector2 Normal;
    };
    /// Returns the collision of two boxes that move by `va` and `vb` in this tick, or nothing if
    /// they don't meet.
    static std::optional<SweptHit> TestSweptBox(const FPBounds2& a, FPVector2 va,
                                                const FPBounds2& b, FPVector2 vb);
};

/// Handles collisions with walls. Fighters never react to them: `ShouldWallReact` returns false.
class WallCollisionSystem : public System, public IOnWallCollision {
public:
    void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) override;
    static bool ShouldWallReact(Frame& f, EntityRef victim, FP xSpeed);
};

}  // namespace simulation
