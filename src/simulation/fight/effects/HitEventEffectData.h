#pragma once

#include "simulation/fight/effects/EffectData.h"

namespace simulation {

/// A hit that stays pending until it connects or the effect ends.
class HitEventEffectData : public EffectData {
public:
    FP HitStunTime;
    FP BlockStunTime;
    FP FreezeTime;
    FP Knockback;
    NullableFP KnockbackOnBlock;
    FP ExtraAirborneKnockback;
    FP Knockup;
    FP KnockupGravityScale;
    FP KnockupFallGravityScale;
    FP KnockupFloatTime;
    FP ExtraAirborneKnockup;
    FP Range;
    FP HeightOffset;
    FP DamagePercent;  // a factor, where 1 is 100 %
    bool Unblockable = false;
    bool IsLastHit = false;  // whether this is the last hit of its attack
    HitReactType ReactType{};
    std::string ReactionAnimName;
    std::string AbilityName;
    std::string HitMarkerID;
    SyncReactData SyncData;
    AssetRef<FPCurve> TimeModifierCurve;
    OBJECT_FIELDS(HitEventEffectData, EffectData, HitStunTime, BlockStunTime, FreezeTime, Knockback,
                  KnockbackOnBlock, ExtraAirborneKnockback, Knockup, KnockupGravityScale,
                  KnockupFallGravityScale, KnockupFloatTime, ExtraAirborneKnockup, Range,
                  HeightOffset, DamagePercent, Unblockable, IsLastHit, ReactType, ReactionAnimName,
                  AbilityName, HitMarkerID, SyncData, TimeModifierCurve)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;

    /// Creates an entity with a `HitEvent`, owned by `owner`. The caller must set the attacker and
    /// the attack.
    EntityRef CreateHitData(Frame& f, EntityRef owner) const;
};

}  // namespace simulation
