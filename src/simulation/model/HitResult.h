#pragma once

#include "simulation/model/AssetClasses.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// The bones that a synchronized reaction locks together.
struct SyncReactData {
    AnimBone AttackerBone{};
    AnimBone DefenderBone{};
    FIELDS(SyncReactData, AttackerBone, DefenderBone)
};

/// The tuning of one hit, copied from the attack's hit event.
struct HitData {
    FP HitStunTime;
    FP BlockStunTime;
    FP FreezeTime;
    FP Knockback;
    NullableFP KnockbackOnBlock;
    FP ExtraAirborneKnockback;
    FP Knockup;
    FP KnockupRiseGravityScale;
    FP KnockupFallGravityScale;
    FP KnockupFloatTime;
    FP ExtraAirborneKnockup;
    FP HeightOffset;
    FP Range;
    FP Damage;
    HitReactType ReactType{};
    AssetRef<AnimString> ReactAnimName;
    simulation::SyncReactData SyncReactData;
    TrovVariable DamageTags;  // an array of tags
    QBoolean Unblockable;
    QBoolean OverrideDamage;
    QBoolean IsLastHit;
    QBoolean IsFirstHit;
    QBoolean BypassRangeCheck;
    AssetRef<FPCurve> TimeModifierCurve;
    AssetRef<HitEventEffectData> OriginalStaticData;
    FIELDS(HitData, HitStunTime, BlockStunTime, FreezeTime, Knockback, KnockbackOnBlock,
           ExtraAirborneKnockback, Knockup, KnockupRiseGravityScale, KnockupFallGravityScale,
           KnockupFloatTime, ExtraAirborneKnockup, HeightOffset, Range, Damage, ReactType,
           ReactAnimName, SyncReactData, DamageTags, Unblockable, OverrideDamage, IsLastHit,
           IsFirstHit, BypassRangeCheck, TimeModifierCurve, OriginalStaticData)
};

constexpr HitResultFlags operator|(HitResultFlags a, HitResultFlags b) {
    return static_cast<HitResultFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr HitResultFlags operator&(HitResultFlags a, HitResultFlags b) {
    return static_cast<HitResultFlags>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}
constexpr HitResultFlags operator~(HitResultFlags a) {
    return static_cast<HitResultFlags>(~static_cast<int32_t>(a));
}
constexpr HitResultFlags& operator|=(HitResultFlags& a, HitResultFlags b) { return a = a | b; }
constexpr HitResultFlags& operator&=(HitResultFlags& a, HitResultFlags b) { return a = a & b; }

/// The result of one hit on one defender.
struct HitResult {
    int32_t FrameNumber{};
    EntityRef HitEntity;
    EntityRef Attacker;
    EntityRef AttackSource;
    EntityRef Defender;
    EntityRef AttackerTeam;
    EntityRef DefenderTeam;
    simulation::HitData HitData;
    FixedArray<AssetRef<Tag>, 8> DamageTags;
    int32_t DamageTagCount{};
    simulation::AttackType AttackType{};
    int32_t AttackIndex{};
    int32_t AttackStartFrame{};
    int32_t Priority{};
    FP Damage;
    HitResultFlags Flags{};
    FPVector2 HitPosition;
    uint32_t AbilityInstanceID{};
    FIELDS(HitResult, FrameNumber, HitEntity, Attacker, AttackSource, Defender, AttackerTeam,
           DefenderTeam, HitData, DamageTags, DamageTagCount, AttackType, AttackIndex,
           AttackStartFrame, Priority, Damage, Flags, HitPosition, AbilityInstanceID)

    /// Returns whether any of `flags` is set.
    bool Has(HitResultFlags flags) const { return (Flags & flags) != HitResultFlags::None; }
};

/// The stages of a damage calculation: the amount before all modifiers, the amount that is applied,
/// and the amount after the attacker's but before the defender's modifiers.
struct DamageBreakdown {
    FP Base;
    FP Final;
    FP PreMitigation;
    FIELDS(DamageBreakdown, Base, Final, PreMitigation)
};

}  // namespace simulation
