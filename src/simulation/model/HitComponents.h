/*
 * Holds the data of hits, reactions and projectiles as plain fields, without logic. A HitEvent
 * describes an attack's pending hit, and a HitResult, of which CombatComponent keeps the last,
 * describes its outcome for one defender. Reactions are entities of their own, linked into a chain
 * that starts at ReactionsOwnerComponent. Each struct lists its fields again in FIELDS, so a new
 * field has to be entered in both places.
 */
#pragma once

#include "simulation/model/Records.h"

/// Components of hits, reactions and projectiles.
namespace simulation {

struct CombatComponent {
    AssetRef<CombatInfo> Info;
    // A full copy rather than a reference to the hit, so it can be read without looking up the
    // hit's entity.
    HitResult LastHitResult;
    FIELDS(CombatComponent, Info, LastHitResult)
};

/// A pending hit, on its own entity.
struct HitEvent {
    // The hit names no defender; that appears only in HitResult, next to copies of the attack
    // fields below.
    EntityRef HitEntity;
    EntityRef Attacker;
    EntityRef AttackSource;
    // The member has the same name as its type, so the type is qualified to keep its meaning
    // unambiguous within the struct.
    simulation::AttackType AttackType{};
    int32_t AttackIndex{};
    int32_t AttackStartFrame{};
    simulation::HitData HitData;
    FPBounds2 HitBox;
    uint32_t AbilityInstanceID{};
    FIELDS(HitEvent, HitEntity, Attacker, AttackSource, AttackType, AttackIndex, AttackStartFrame,
           HitData, HitBox, AbilityInstanceID)
};

struct HitEffectReferenceComponent {
    EntityRef HitEntity;
    FIELDS(HitEffectReferenceComponent, HitEntity)
};

/// Values that replace those of the attack's hit data.
struct OverrideHitPropertiesComponent {
    // A nullable value can tell "no override" from an override of zero, which must stay distinct
    // here.
    NullableFP HitStunTime;
    NullableFP BlockStunTime;
    NullableFP FreezeTime;
    NullableFP Knockback;
    NullableFP KnockbackOnBlock;
    NullableFP ExtraAirborneKnockback;
    NullableFP Knockup;
    NullableFP KnockupRiseGravityScale;
    NullableFP KnockupFallGravityScale;
    NullableFP KnockupFloatTime;
    NullableFP ExtraAirborneKnockup;
    NullableFP HeightOffset;
    AssetRef<AnimString> ReactionAnimName;
    AssetRef<FPCurve> TimeModifierCurve;
    FIELDS(OverrideHitPropertiesComponent, HitStunTime, BlockStunTime, FreezeTime, Knockback,
           KnockbackOnBlock, ExtraAirborneKnockback, Knockup, KnockupRiseGravityScale,
           KnockupFallGravityScale, KnockupFloatTime, ExtraAirborneKnockup, HeightOffset,
           ReactionAnimName, TimeModifierCurve)
};

struct ThrowEscapeTempComponent {
    EntityRef Attacker;
    FIELDS(ThrowEscapeTempComponent, Attacker)
};

/// A reaction, on its own entity.
struct ReactionComponent {
    AssetRef<Reaction> Reaction;
    FP Priority;
    // Unlinking a reaction means updating both neighbours, and the owner's NextReaction too if it
    // was the first.
    EntityRef NextReaction;
    EntityRef PrevReaction;  // these two link the owner's chain of reactions
    FP TimeAlive;
    FP MaxDuration;
    FP Delay;
    FIELDS(ReactionComponent, Reaction, Priority, NextReaction, PrevReaction, TimeAlive,
           MaxDuration, Delay)
};

struct ReactionsOwnerComponent {
    EntityRef NextReaction;  // the first reaction of the chain
    FIELDS(ReactionsOwnerComponent, NextReaction)
};

struct ProjectileComponent {
    EntityRef Entity;
    EntityRef Owner;
    EntityRef OnStartTimeline;
    EntityRef OnAliveTimeline;  // these two are timeline entities
    FPVector3 PreviousPosition;
    FP FramesRemaining;
    QBoolean IsPiercing;
    QBoolean CollidedWithWall;
    QBoolean KeepVisibilityOnBlock;
    FIELDS(ProjectileComponent, Entity, Owner, OnStartTimeline, OnAliveTimeline, PreviousPosition,
           FramesRemaining, IsPiercing, CollidedWithWall, KeepVisibilityOnBlock)
};

}  // namespace simulation
