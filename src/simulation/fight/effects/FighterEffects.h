#pragma once

#include "simulation/fight/effects/HitEventEffectData.h"

namespace simulation {

/// Slides the target forward as long as the effect lasts.
class SlideEffectData : public EffectData {
public:
    FP Distance;
    FP ClosestDistanceToOpponent;
    OBJECT_FIELDS(SlideEffectData, EffectData, Distance, ClosestDistanceToOpponent)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
};

/// Switches the target's state, if its last hit went as the condition says.
class SwitchStateEffectData : public EffectData {
public:
    FightingEntityState State{};
    SwitchStateCondition Condition{};
    OBJECT_FIELDS(SwitchStateEffectData, EffectData, State, Condition)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
};

/// Fires a projectile, which carries its own hit.
class SpawnProjectileEffectData : public EffectData {
public:
    AssetRef<EntityPrototype> Projectile;
    AssetRef<PetName> ProjectileName;  // goes first: the fighter's own projectile of that name
    AssetRef<HitEventEffectData> HitData;
    std::string RelativeToBone;
    FPVector3 PositionOffset;
    FPVector3 RotationOffset;
    FPVector3 Speed;
    int32_t Priority = 0;  // of two projectiles that meet, the lower one yields
    bool Piercing = false;
    bool DisableEnvironmentCollision = false;
    FP LifeTimeInSeconds;
    bool KeepVisibilityOnBlock = false;
    OBJECT_FIELDS(SpawnProjectileEffectData, EffectData, Projectile, ProjectileName, HitData,
                  RelativeToBone, PositionOffset, RotationOffset, Speed, Priority, Piercing,
                  DisableEnvironmentCollision, LifeTimeInSeconds, KeepVisibilityOnBlock)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    /// None without a prototype. Without an ability, the projectile belongs to the owner's present
    /// attack.
    EntityRef Spawn(Frame& f, EntityRef owner, uint32_t abilityInstanceID) const;
    /// One that carries the given `HitEvent`. It belongs to no attack unless `isAttack`.
    EntityRef Spawn(Frame& f, EntityRef owner, const EntityPrototype& prototype,
                    EntityRef hitEntity, uint32_t abilityInstanceID, bool isAttack) const;

private:
    FPVector3 GetOffset(const Frame& f, EntityRef owner) const;
};

}  // namespace simulation
