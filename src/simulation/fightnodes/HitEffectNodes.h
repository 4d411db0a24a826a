#pragma once

#include "simulation/core/Types.h"
#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that cause hits without an attack, or modify the next hit.
namespace simulation {

struct HitData;

/// The properties that all of these nodes share.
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

/// Base class of the nodes that create a hit.
class HitEventNode : public HitPropertiesNode {
public:
    InputValuePort Damage, Unblockable, Range, HeightOffset, HitTags;
    bool IsAttack = false;  // counts as part of the instigator's current attack
    FIELDS_DERIVED(HitEventNode, HitPropertiesNode, Damage, Unblockable, Range, HeightOffset,
                   HitTags, IsAttack)

protected:
    /// Creates an entity with a `HitEvent` that only has its `HitData` set. The entity is destroyed
    /// at the end of the tick unless it gets an owner.
    EntityRef CreateHit(ExecutionContext& ctx) const;
};

class SpawnProjectileNode : public HitEventNode {
public:
    InputValuePort PositionOffset, RotationOffset, Speed, Priority, Piercing,
        DisableEnvironmentCollision, KeepVisibilityOnBlock, Lifetime;
    AssetRef<EntityPrototype> Projectile;
    // If set, the instigator's own projectile of this name is used instead.
    AssetRef<PetName> ProjectileName;
    AssetRef<VariableDef> OutEntity;
    OBJECT_FIELDS(SpawnProjectileNode, HitEventNode, PositionOffset, RotationOffset, Speed,
                  Priority, Piercing, DisableEnvironmentCollision, KeepVisibilityOnBlock, Lifetime,
                  Projectile, ProjectileName, OutEntity)
    void Execute(ExecutionContext& ctx) const override;
};

/// Hits the opponent in this tick. Without a range, the opponent is hit regardless of its position.
class TriggerHitEffectNode : public HitEventNode {
public:
    InputValuePort Target;  // unused: a hit finds its defender itself
    AssetRef<FPCurve> TimeModifierCurve;
    OBJECT_FIELDS(TriggerHitEffectNode, HitEventNode, Target, TimeModifierCurve)
    void Execute(ExecutionContext& ctx) const override;
};

/// Overrides properties of the instigator's next hit with the values of the connected inputs.
/// Doesn't continue the flow.
class OverrideNextHitPropertiesNode : public HitPropertiesNode {
public:
    AssetRef<FPCurve> TimeModifierCurve;
    AssetRef<AnimString> ReactionAnimName;
    OBJECT_FIELDS(OverrideNextHitPropertiesNode, HitPropertiesNode, TimeModifierCurve,
                  ReactionAnimName)
    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
