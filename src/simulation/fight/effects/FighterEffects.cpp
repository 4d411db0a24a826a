/*
 * Carries out effects that act on fighters: a slide, a change of state and the launch of a
 * projectile. The work happens in `OnAdd`, which then hands over to `EffectData::OnAdd`; only the
 * slide has something to undo in `OnRemove`. A projectile is built in two steps. The first `Spawn`
 * finds the prototype and has a `HitEventEffectData` create the hit entity, and the second one
 * builds the projectile around that hit, so it also works for callers that bring a prototype and a
 * hit of their own.
 */
#include "simulation/fight/effects/FighterEffects.h"

#include "base/Exception.h"
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// The distance takes a detour through the variable: it's stored as the base and read back, so that
// modifiers of `slide_distance` count. Passing `Distance` directly would bypass them.
void SlideEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    const EntityRef target = instance.Target;
    Variables(f).SetVariableBase(f, target, VariableConstants::slide_distance, Distance);
    SlideMovementSystem::ApplySlide(
        f, target, Duration, Variables(f).GetFloat(f, target, VariableConstants::slide_distance),
        ClosestDistanceToOpponent);
    EffectData::OnAdd(f, instance);
}

void SlideEffectData::OnRemove(Frame& f, EffectInstanceComponent& instance) const {
    SlideMovementSystem::ResetSlide(f, instance.Target);
}

// The condition is tested once, when the effect is added; later hits don't trigger it. A target
// without a `CombatComponent` is judged by a default `HitResult`.
void SwitchStateEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    const EntityRef target = instance.Target;
    const auto* combat = f.TryGet<CombatComponent>(target);
    const HitResult last = combat ? combat->LastHitResult : HitResult();
    // A hit can carry both `Hit` and `Blocked`. Such a hit meets neither `OnHit` nor `OnLaunched`,
    // even if `KnockedUp` is set too.
    const bool isCleanHit = last.Has(HitResultFlags::Hit) && !last.Has(HitResultFlags::Blocked);
    const bool applies =
        Condition == SwitchStateCondition::None ||
        (Condition == SwitchStateCondition::OnHit && isCleanHit) ||
        (Condition == SwitchStateCondition::OnMiss && last.Has(HitResultFlags::Missed)) ||
        (Condition == SwitchStateCondition::OnLaunched && isCleanHit &&
         last.Has(HitResultFlags::KnockedUp));
    if (applies && f.Has<FighterStateMachineComponent>(target)) {
        FightingUtils::SwitchState(f, target, State);
    }
    EffectData::OnAdd(f, instance);
}

// The projectile starts from the effect's source, not from its target.
void SpawnProjectileEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    Spawn(f, instance.Source, instance.AbilityInstanceID);
    EffectData::OnAdd(f, instance);
}

// Adds the bone's position in the owner's clip, at the frame given by the effect's `StartTime`, to
// `PositionOffset`. If the animation, the clip, the bone or its position is missing,
// `PositionOffset` is used alone. The result is relative to the owner's position, which the caller
// adds.
FPVector3 SpawnProjectileEffectData::GetOffset(const Frame& f, EntityRef owner) const {
    FPVector3 offset = PositionOffset;
    const auto* anim = f.TryGet<AnimComponent>(owner);
    const AnimSimData* clip = anim ? f.FindAsset(Anim::GetNextOrCurrentState(*anim).Data) : nullptr;
    const BoneAnimData* bone = clip ? clip->TryGetBoneAnimData(RelativeToBone) : nullptr;
    if (bone) {
        offset += clip->TryGetBonePosition(*bone, StartTime.ToInt()).value_or(FPVector3());
    }
    offset = f.Get<Transform3D>(owner).Rotation * offset;
    // This mirrors the offset after the rotation, so it flips the world's Z axis. For an unrotated
    // owner in team 2, (0, 1, 2) becomes (0, 1, -2).
    if (FightingUtils::GetTeamId(f, owner) == 2) offset.Z = -offset.Z;
    return offset;
}

EntityRef SpawnProjectileEffectData::Spawn(Frame& f, EntityRef owner,
                                           uint32_t abilityInstanceID) const {
    const EntityPrototype* prototype =
        PetOwnerInfo::FindPrototype(f, owner, ProjectileName, Projectile);
    // Returning before the hit is created leaves no stray hit entity behind. `HitData` is
    // therefore only required once there is a prototype.
    if (!prototype) return {};
    const HitEventEffectData* hitData = f.FindAsset(HitData);
    if (!hitData) throw base::InvalidOperationError("HitData == default");
    return Spawn(f, owner, *prototype, hitData->CreateHitData(f, owner), abilityInstanceID, true);
}

// `hitEntity` must already have a `HitEvent`, which is completed here in place.
EntityRef SpawnProjectileEffectData::Spawn(Frame& f, EntityRef owner,
                                           const EntityPrototype& prototype, EntityRef hitEntity,
                                           uint32_t abilityInstanceID, bool isAttack) const {
    constexpr FP kDefaultLifeTime = 10;

    const EntityRef entity = EntityUtils::Create(f, &prototype);
    f.Add<SpawnedFlagComponent>(entity);
    f.Set(entity, PetComponent{.Owner = owner});
    if (const auto* member = f.TryGet<TeamMember>(owner)) f.Set(entity, TeamMember(*member));
    const Transform3D from = f.Get<Transform3D>(owner);
    const FPVector3 position = from.Position + GetOffset(f, owner);
    // With the offset on the right, `RotationOffset` turns the projectile about the owner's own
    // axes.
    f.Set(entity, Transform3D{position, from.Rotation * FPQuaternion::Euler(RotationOffset)});

    // A lifetime of zero or less means the default. It's given in seconds but counted in frames:
    // at 60 updates per second, the default lasts 10 * 60 = 600 frames.
    const FP lifeTime = LifeTimeInSeconds > 0 ? LifeTimeInSeconds : kDefaultLifeTime;
    f.Set(entity, ProjectileComponent{.Entity = entity,
                                      .Owner = owner,
                                      .PreviousPosition = position,
                                      .FramesRemaining = lifeTime * f.UpdateRate(),
                                      .IsPiercing = Piercing,
                                      .KeepVisibilityOnBlock = KeepVisibilityOnBlock});
    f.Add<IsActiveComponent>(entity);
    f.Add<EffectComponent>(entity);

    // Replaces the owner that `CreateHitData` entered, so the hit now belongs to the projectile.
    f.Set(hitEntity, ChildComponent{.Owner = entity});
    auto& hit = f.Get<HitEvent>(hitEntity);
    hit.Attacker = owner;
    hit.AttackSource = entity;
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, owner);
    // An ID passed by the caller wins over that of the current attack. Without an attack, or if
    // `isAttack` is false, the hit keeps the attack fields that it came with.
    if (isAttack && attack) {
        if (!abilityInstanceID) abilityInstanceID = attack->InstanceID;
        hit.AttackType = attack->Type;
        hit.AttackIndex = attack->Index;
        hit.AttackStartFrame = attack->StartFrame;
        hit.AbilityInstanceID = abilityInstanceID;
        hit.HitData.IsFirstHit = FightingUtils::GetAndUpdateIsFirstHit(f, owner);
        f.Set(entity, AbilityEntityComponent{.AbilityInstanceID = abilityInstanceID,
                                             .AttackType = attack->Type,
                                             .AttackIndex = attack->Index,
                                             .AttackStartFrame = attack->StartFrame});
    }
    // The overrides are used up by this projectile: they change only this hit's data, and the
    // owner's next one doesn't get them.
    if (const auto* overrides = f.TryGet<OverrideHitPropertiesComponent>(owner)) {
        HitResolverSystem::OverrideHitData(hit.HitData, *overrides);
        f.Remove<OverrideHitPropertiesComponent>(owner);
    }

    // Special attacks ignore the configured `Priority` and get the highest one. This reads
    // `hit.AttackType`, so it has to come after the attack's data was filled in.
    constexpr int32_t kHighest = std::numeric_limits<int32_t>::max();
    f.Add<ColliderComponent>(entity).Priority =
        hit.AttackType == AttackType::Special ? kHighest : Priority;
    if (DisableEnvironmentCollision) {
        Variables(f).SetVariable(f, entity, VariableConstants::disable_env_collision, true);
    }
    // A projectile without speed gets no `KinematicComponent`.
    if (Speed != FPVector3()) f.Set(entity, KinematicComponent{.Speed = Speed});
    return entity;
}

}  // namespace simulation
