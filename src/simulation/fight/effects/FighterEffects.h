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

/// Switches the target's state if the target's last hit meets the condition.
class SwitchStateEffectData : public EffectData {
public:
    FightingEntityState State{};
    SwitchStateCondition Condition{};
    OBJECT_FIELDS(SwitchStateEffectData, EffectData, State, Condition)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
};

/// Fires a projectile that carries its own hit.
class SpawnProjectileEffectData : public EffectData {
public:
    AssetRef<EntityPrototype> Projectile;
    /// If set, the fighter's own projectile of this name is used instead of `Projectile`.
    AssetRef<PetName> ProjectileName;
    AssetRef<HitEventEffectData> HitData;
    std::string RelativeToBone;
    FPVector3 PositionOffset;
    FPVector3 RotationOffset;
    FPVector3 Speed;
    int32_t Priority = 0;  // when two projectiles meet, the one with the lower priority ends
    bool Piercing = false;
    bool DisableEnvironmentCollision = false;
    FP LifeTimeInSeconds;
    bool KeepVisibilityOnBlock = false;
    OBJECT_FIELDS(SpawnProjectileEffectData, EffectData, Projectile, ProjectileName, HitData,
                  RelativeToBone, PositionOffset, RotationOffset, Speed, Priority, Piercing,
                  DisableEnvironmentCollision, LifeTimeInSeconds, KeepVisibilityOnBlock)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    /// Returns the projectile, or null if there is no prototype. If `abilityInstanceID` is 0, the
    /// projectile belongs to the owner's current attack.
    EntityRef Spawn(Frame& f, EntityRef owner, uint32_t abilityInstanceID) const;
    /// Spawns a projectile that carries the `HitEvent` of `hitEntity`. It only belongs to the
    /// owner's current attack if `isAttack` is true.
    EntityRef Spawn(Frame& f, EntityRef owner, const EntityPrototype& prototype,
                    EntityRef hitEntity, uint32_t abilityInstanceID, bool isAttack) const;

private:
    FPVector3 GetOffset(const Frame& f, EntityRef owner) const;
};

}  // namespace simulation
