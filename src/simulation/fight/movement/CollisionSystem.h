#pragma once

#include <optional>

#include "simulation/core/System.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Corrects the positions that entities want, then moves them there. Only x counts, and the floor:
/// fighters stay between the walls, in front of each other and within reach of each other, and
/// projectiles of two teams stop one another. Team 1 stands left of team 2.
class CollisionSystem : public System {
public:
    void Update(Frame& f) override;

    /// The team's fighter that stands nearest to the enemy and can't be passed.
    static EntityRef GetMainCollisionEntity(Frame& f, EntityRef team);
    struct LeashedEntities {
        EntityRef Anchor;
        EntityRef Leashed;  // kept near the enemy's anchor; null if nobody is
    };
    static LeashedEntities GetLeashedEntities(Frame& f, EntityRef team);

    /// Pushes two entities apart until `target` lies between them, or the gap that they began the
    /// tick with if that was smaller. Who moved towards the other gives way.
    static void ResolveGap(FP& desiredPos0, FP& desiredPos1, FP startGap, FP delta0X, FP delta1X,
                           FP target);
    /// Between `buffer` and `buffer` + `maxDistance` away from the point.
    static FPVector3 ClampToPoint(FPVector3 position, const FPVector3& point, FP buffer,
                                  FP maxDistance, bool preserveSide);
    /// Stays on the side of the point where `transform` is.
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
    /// The collision of two boxes that move by `va` and `vb`.
    static std::optional<SweptHit> TestSweptBox(const FPBounds2& a, FPVector2 va,
                                                const FPBounds2& b, FPVector2 vb);
};

/// Nobody reacts to walls from here; hits do that.
class WallCollisionSystem : public System, public IOnWallCollision {
public:
    void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) override;
    static bool ShouldWallReact(Frame& f, EntityRef victim, FP xSpeed);
};

}  // namespace simulation
