#pragma once

#include "simulation/core/Types.h"
#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that hit without an attack, or change how the next hit goes.
namespace simulation {

struct HitData;

/// The tuning that all of them share.
class HitPropertiesNode : public TrovActionNode {
public:
    InputValuePort HitStunTime, BlockStunTime, FreezeTime, Knockback, KnockbackOnBlock,
        ExtraAirborneKnockback, Knockup, KnockupGravityScale, KnockupFallGravityScale,
        KnockupFloatTime, ExtraAirborneKnockup, Instigator;
    AssetRef<HitEventEffectData> StaticData;
    FIELDS_DERIVED(HitPropertiesNode, TrovActionNode, HitStunTime, BlockStunTime, FreezeTime,
                   Knockback, KnockbackOnBlock, ExtraAirborneKnockback, Knockup,
                   KnockupGravityScale, KnockupFallGravityScale, KnockupFloatTime,
                   ExtraAirborneKnockup, Instigator, StaticData)
};

/// One that makes a hit of its own.
class HitEventNode : public HitPropertiesNode {
public:
    InputValuePort Damage, Unblockable, Range, HeightOffset, HitTags;
    bool IsAttack = false;  // it counts as the instigator's present attack
    FIELDS_DERIVED(HitEventNode, HitPropertiesNode, Damage, Unblockable, Range, HeightOffset,
                   HitTags, IsAttack)

protected:
    /// A new entity with a `HitEvent` that has nothing but its data. It goes at the end of the tick
    /// unless somebody takes it over.
    EntityRef CreateHit(ExecutionContext& ctx) const;
};

class SpawnProjectileNode : public HitEventNode {
public:
    InputValuePort PositionOffset, RotationOffset, Speed, Priority, Piercing,
        DisableEnvironmentCollision, KeepVisibilityOnBlock, Lifetime;
    AssetRef<EntityPrototype> Projectile;
    AssetRef<PetName> ProjectileName;  // goes first: the instigator's own one of that name
    AssetRef<VariableDef> OutEntity;
    OBJECT_FIELDS(SpawnProjectileNode, HitEventNode, PositionOffset, RotationOffset, Speed,
                  Priority, Piercing, DisableEnvironmentCollision, KeepVisibilityOnBlock, Lifetime,
                  Projectile, ProjectileName, OutEntity)
    void Execute(ExecutionContext& ctx) const override;
};

/// Hits the opponent in this tick, wherever it is unless a range is given.
class TriggerHitEffectNode : public HitEventNode {
public:
    InputValuePort Target;  // never read: a hit finds its defender by itself
    AssetRef<FPCurve> TimeModifierCurve;
    OBJECT_FIELDS(TriggerHitEffectNode, HitEventNode, Target, TimeModifierCurve)
    void Execute(ExecutionContext& ctx) const override;
};

/// The instigator's next hit takes what is connected here. The flow ends here.
class OverrideNextHitPropertiesNode : public HitPropertiesNode {
public:
    AssetRef<FPCurve> TimeModifierCurve;
    AssetRef<AnimString> ReactionAnimName;
    OBJECT_FIELDS(OverrideNextHitPropertiesNode, HitPropertiesNode, TimeModifierCurve,
                  ReactionAnimName)
    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
