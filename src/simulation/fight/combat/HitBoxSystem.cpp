/*
 * Works out the area that a pending hit covers in the current tick and tests such an area against
 * a defender's body. `Update` writes the box into the `HitEvent`, and the resolver later passes it
 * to `HitBoxTest`, so this system has to run before the hits are resolved.
 */
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"

namespace simulation {

namespace {

constexpr FP kHalfFighterHeight = FightingConstants::HackFighterHeight * 0.5_fp;

FP RadiusOf(const Frame& f, EntityRef entity) {
    const auto* collider = f.TryGet<ColliderComponent>(entity);
    return collider ? collider->Radius : FP();
}

}  // namespace

void HitBoxSystem::Update(Frame& f) {
    for (auto [entity, hit] : f.Filter<HitEvent>()) {
        const auto box = HitBoxOf(f, hit.AttackSource, hit.AttackType, hit.HitData);
        // Without a box the event keeps the one it had before.
        if (box) hit.HitBox = *box;
    }
}

std::optional<FPBounds2> HitBoxSystem::HitBoxOf(const Frame& f, EntityRef source, AttackType type,
                                                const HitData& hit) {
    const auto* transform = f.TryGet<Transform3D>(source);
    if (!transform) return std::nullopt;
    const FPVector3 position = transform->Position;
    const bool isTall = type == AttackType::Special || type == AttackType::TagIn;
    if (const auto* projectile = f.TryGet<ProjectileComponent>(source)) {
        // Cover the whole distance that the projectile moved in this tick.
        const FPVector3 previous = projectile->PreviousPosition;
        // For a tall attack, a projectile that moves from Y 1 to Y 2 covers Y -1.5 to 4.5.
        const FP margin = isTall ? SpecialsHitBoxHalfHeight : FP();
        return FPBounds2::FromMinMax(
            {Min(previous.X, position.X), Min(previous.Y, position.Y) - margin},
            {Max(previous.X, position.X), Max(previous.Y, position.Y) + margin});
    }
    if (!f.Has<FighterComponent>(source)) return std::nullopt;
    // The box extends from the fighter's back to the range of the hit.
    const FP radius = RadiusOf(f, source);
    const FP side = transform->Forward().X > 0 ? 1 : -1;
    // Extents are half sizes. With a range of 3 and a radius of 0.5, the half width is 1.625, so
    // the box runs from 0.5 behind the fighter's position to 2.75 in front of it.
    const FPVector2 extents{(hit.Range + radius * 0.5_fp) * 0.5_fp,
                            isTall ? SpecialsHitBoxHeight : FP()};
    return FPBounds2{{position.X - radius * side + extents.X * side,
                      position.Y + kHalfFighterHeight + hit.HeightOffset},
                     extents};
}

std::optional<FPVector2> HitBoxSystem::HitBoxTest(const Frame& f, EntityRef defender,
                                                  const FPBounds2& hitBox) {
    const auto& transform = f.Get<Transform3D>(defender);
    const FP radius = RadiusOf(f, defender);
    const FPVector2 center{transform.Position.X, transform.Position.Y + kHalfFighterHeight};
    const FPBounds2 body{center, {radius, kHalfFighterHeight}};
    if (!body.Intersects(hitBox)) return std::nullopt;
    // The point lies on the side that the defender faces. Its height is that of the hit, limited
    // to the body, so a box centered above the head yields the top of the body.
    return FPVector2{center.X + transform.Forward().X * radius,
                     Clamp(hitBox.Center.Y, body.Min().Y, body.Max().Y)};
}

}  // namespace simulation
