#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// The content's definition of a projectile: the scripts that run on it.
class Projectile : public AssetObject {
public:
    std::vector<AssetRef<TrovGraph>> Graphs;
    OBJECT_FIELDS(Projectile, AssetObject, Graphs)
};

/// Handles the events of a projectile's flight. A projectile that has ended stays as an inactive
/// entity for a while, so that its impact can be shown.
class ProjectileSystem : public System,
                         public IOnComponentAdded<ProjectileComponent>,
                         public IOnComponentRemoved<IsActiveComponent>,
                         public IOnHitResult,
                         public IOnProjectileCollision,
                         public IOnWallCollision,
                         public IOnMoveComplete {
public:
    void OnAdded(Frame& f, EntityRef entity, ProjectileComponent& projectile) override;
    /// Destroys the pending hits of a projectile that has ended.
    void OnRemoved(Frame& f, EntityRef entity, IsActiveComponent& active) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnProjectileCollision(Frame& f, EntityRef entity) override;
    void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) override;
    void OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from, const FPVector3& to,
                        bool isTeleport) override;
};

/// Ends projectiles whose lifetime is over.
class ProjectileLifetimeSystem : public FilterSystem<ProjectileComponent, IsActiveComponent> {
public:
    void Update(Frame& f, EntityRef entity, ProjectileComponent& projectile,
                IsActiveComponent& active) override;
};

/// Removes projectiles that have reached a wall. Runs after hit resolution, so that a projectile
/// that reaches both its target and a wall in the same tick still hits.
class ProjectileWallCollisionCleanupSystem
    : public FilterSystem<ProjectileComponent, IsActiveComponent> {
public:
    void Update(Frame& f, EntityRef entity, ProjectileComponent& projectile,
                IsActiveComponent& active) override;
};

}  // namespace simulation
