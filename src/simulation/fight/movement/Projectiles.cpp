/*
 * Starts a projectile's timelines when it appears and turns the events that end its flight into an
 * UnspawnComponent. Hits and collisions with other projectiles request the removal directly, while
 * a wall collision only sets a flag that the cleanup system picks up. The lifetime system does the
 * same for projectiles that run out of frames.
 */
#include "simulation/fight/movement/Projectiles.h"

#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

using namespace TimelineEventConstants;

void Unspawn(Frame& f, EntityRef projectile, FP seconds = 2) {
    f.Set(projectile, UnspawnComponent{seconds});
}

void PlayOnce(Frame& f, EntityRef projectile, TimelineSystem::Name name,
              std::optional<FPVector2> position) {
    TimelineSystem::PlayTimelineOneShot(f, projectile, projectile, name, position,
                                        f.Context().OriginalDT);
}

void StopStartTimeline(Frame& f, ProjectileComponent& projectile) {
    f.Destroy(projectile.OnStartTimeline);
    // A piercing projectile can hit again, and must not refer to the destroyed timeline by then.
    projectile.OnStartTimeline = {};
}

}  // namespace

void ProjectileSystem::OnAdded(Frame& f, EntityRef entity, ProjectileComponent& projectile) {
    // Set before the timelines start, so that they can rely on it.
    Variables(f).SetVariable(f, entity, VariableConstants::CODE_Projectile_IsPiercing,
                             projectile.IsPiercing);
    projectile.OnStartTimeline = TimelineSystem::PlayTimeline(f, entity, entity, on_start);
    projectile.OnAliveTimeline = TimelineSystem::PlayTimeline(f, entity, entity, on_alive);
}

void ProjectileSystem::OnRemoved(Frame& f, EntityRef entity, IsActiveComponent&) {
    if (!f.Has<ProjectileComponent>(entity)) return;
    // Hits that are still pending when the projectile becomes inactive are discarded with it.
    for (auto [hitEntity, hit] : f.Filter<HitEvent>()) {
        if (hit.AttackSource == entity) f.Destroy(hitEntity);
    }
}

void ProjectileSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    const EntityRef entity = result.AttackSource;
    auto* projectile = f.TryGet<ProjectileComponent>(entity);
    if (!projectile || !result.Has(HitResultFlags::Hit)) return;
    const bool isBlocked = result.Has(HitResultFlags::Blocked);
    PlayOnce(f, entity, isBlocked ? on_block : on_impact, result.HitPosition);
    // Only a projectile that ends at the block is hidden; a piercing one flies on and has to stay
    // visible.
    if (isBlocked && !projectile->IsPiercing && !projectile->KeepVisibilityOnBlock) {
        f.Add<DisableViewFlagComponent>(entity);
    }
    StopStartTimeline(f, *projectile);
    if (projectile->IsPiercing) return;
    if (auto* transform = f.TryGet<Transform3D>(entity)) {
        // Puts the projectile at the point of the hit, so that it doesn't remain where its last
        // step took it.
        transform->Position = {result.HitPosition.X, result.HitPosition.Y, 0};
    }
    Unspawn(f, entity);
}

// Unlike a hit, this ends piercing projectiles too.
void ProjectileSystem::OnProjectileCollision(Frame& f, EntityRef entity) {
    auto* projectile = f.TryGet<ProjectileComponent>(entity);
    if (!projectile) return;
    PlayOnce(f, entity, on_impact, {});
    StopStartTimeline(f, *projectile);
    Unspawn(f, entity);
}

void ProjectileSystem::OnWallCollision(Frame& f, EntityRef victim, FP, WallSide) {
    if (auto* projectile = f.TryGet<ProjectileComponent>(victim)) {
        projectile->CollidedWithWall = true;
    }
}

void ProjectileSystem::OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from,
                                      const FPVector3&, bool) {
    if (auto* projectile = f.TryGet<ProjectileComponent>(entity)) {
        projectile->PreviousPosition = from;
    }
}

void ProjectileLifetimeSystem::Update(Frame& f, EntityRef entity, ProjectileComponent& projectile,
                                      IsActiveComponent&) {
    if (projectile.FramesRemaining <= 0) return;  // the lifetime is unlimited
    // Counts in scaled frames: at a modifier of 0.5, 10 frames last 20 ticks. Once the count is at
    // 0 or below, the check above returns early, so the removal is requested only once.
    projectile.FramesRemaining -= f.TimeModifier();
    if (projectile.FramesRemaining <= 0) Unspawn(f, entity);
}

void ProjectileWallCollisionCleanupSystem::Update(Frame& f, EntityRef entity,
                                                  ProjectileComponent& projectile,
                                                  IsActiveComponent&) {
    // Uses no delay, unlike the 2 seconds after a hit.
    if (projectile.CollidedWithWall) Unspawn(f, entity, 0);
}

}  // namespace simulation
