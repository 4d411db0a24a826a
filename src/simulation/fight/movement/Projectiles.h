#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// What content says of a projectile: the scripts that run on it.
class Projectile : public AssetObject {
public:
    std::vector<AssetRef<TrovGraph>> Graphs;
    OBJECT_FIELDS(Projectile, AssetObject, Graphs)
};

/// What happens to projectiles on their way. One that is over stays for a while, inactive, so that
/// its impact can be seen.
class ProjectileSystem : public System,
                         public IOnComponentAdded<ProjectileComponent>,
                         public IOnComponentRemoved<IsActiveComponent>,
                         public IOnHitResult,
                         public IOnProjectileCollision,
                         public IOnWallCollision,
                         public IOnMoveComplete {
public:
    void OnAdded(Frame& f, EntityRef entity, ProjectileComponent& projectile) override;
    /// What is over hits nobody any more.
    void OnRemoved(Frame& f, EntityRef entity, IsActiveComponent& active) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnProjectileCollision(Frame& f, EntityRef entity) override;
    void OnWallCollision(Frame& f, EntityRef victim, FP xSpeed, WallSide side) override;
    void OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from, const FPVector3& to,
                        bool isTeleport) override;
};

/// Ends projectiles whose time is up.
class ProjectileLifetimeSystem : public FilterSystem<ProjectileComponent, IsActiveComponent> {
public:
    void Update(Frame& f, EntityRef entity, ProjectileComponent& projectile,
                IsActiveComponent& active) override;
};

/// Removes projectiles that reached a wall. It runs after the hits, so that one that reaches its
/// victim in the same tick still hits.
class ProjectileWallCollisionCleanupSystem
    : public FilterSystem<ProjectileComponent, IsActiveComponent> {
public:
    void Update(Frame& f, EntityRef entity, ProjectileComponent& projectile,
                IsActiveComponent& active) override;
};

}  // namespace simulation
