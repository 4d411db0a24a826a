/*
 * Holds the per-frame state of abilities, status effects and combat modifiers as plain data.
 * Running effects live on entities of their own, and EffectComponent lists those entities.
 * Components with a list, dictionary or set pointer also set kAllocates, and FIELDS names every
 * member, so a new member has to be added there as well.
 */
#pragma once

#include "simulation/model/Records.h"

/// Components of abilities, effects and combat modifiers.
namespace simulation {

/// Singleton that numbers abilities and effects. All zero in a new frame.
struct AbilitiesManager {
    uint32_t PreviousAbilityID{};
    // CopyTo takes an ID of 0 from ApplyEffect to mean that no effect was applied, so 0 must not
    // be used for a real one.
    uint32_t PreviousEffectID{};
    FIELDS(AbilitiesManager, PreviousAbilityID, PreviousEffectID)
};

struct AbilityComponent {
    QListPtr<Ability> ActiveAbilities;
    static constexpr bool kAllocates = true;
    FIELDS(AbilityComponent, ActiveAbilities)
};

struct AbilityEntityComponent {
    uint32_t AbilityInstanceID{};
    // Qualified because the member has the same name as its type.
    simulation::AttackType AttackType{};
    int32_t AttackIndex{};
    int32_t AttackStartFrame{};
    QBoolean FirstHitFinished;
    FIELDS(AbilityEntityComponent, AbilityInstanceID, AttackType, AttackIndex, AttackStartFrame,
           FirstHitFinished)
};

struct EffectComponent {
    QListPtr<EntityRef> Effects;  // effect instance entities
    static constexpr bool kAllocates = true;
    FIELDS(EffectComponent, Effects)
};

// One running effect. The remaining time is not stored but computed as Duration - TimeElapsed, so
// 300 and 120 mean 180 left.
struct EffectInstanceComponent {
    EntityRef EffectInstanceEntity;
    AssetRef<AbilityData> AbilityData;
    AssetRef<EffectData> EffectData;
    EntityRef Source;
    EntityRef Target;
    EntityRef ScriptEntity;
    uint32_t ID{};
    uint32_t AbilityInstanceID{};
    // Decides the newest and oldest order when effects are manipulated; equal ticks fall back to
    // the entity index.
    int32_t StartWorldTick{};
    uint32_t GroupingID{};
    int32_t StartTick{};
    FP TickInterval;
    FP TimeElapsed;
    // Counted on the same clock as TimeElapsed, so both must be shifted together when that clock
    // is reset. It can be negative after a refresh.
    FP LastTickTime;
    FP Duration;
    // Extending or shortening leaves this value alone, so changes based on a share of the original
    // duration do not compound.
    FP OriginalDuration;
    FP WithModifier;
    QBoolean IsPaused;
    QBoolean IsStopped;
    // Each instance needs its own set. CopyTo frees and rebuilds it for a copy instead of sharing
    // the pointer.
    QHashSetPtr<AssetRef<Tag>> Tags;
    EffectRemoveReason RemoveReason{};
    AssetGuid StackingKey;
    static constexpr bool kAllocates = true;
    FIELDS(EffectInstanceComponent, EffectInstanceEntity, AbilityData, EffectData, Source, Target,
           ScriptEntity, ID, AbilityInstanceID, StartWorldTick, GroupingID, StartTick, TickInterval,
           TimeElapsed, LastTickTime, Duration, OriginalDuration, WithModifier, IsPaused, IsStopped,
           Tags, RemoveReason, StackingKey)
};

struct EffectRemovedListenerComponent {
    uint32_t ID{};
    AssetRef<EffectRemovedListener> CallbackID;
    FIELDS(EffectRemovedListenerComponent, ID, CallbackID)
};

struct StatusEffectImmunitiesComponent {
    QDictionaryPtr<EntityRef, NodeInGraphPointer> Immunities;
    static constexpr bool kAllocates = true;
    FIELDS(StatusEffectImmunitiesComponent, Immunities)
};

struct StatusEffectListenerComponent {
    EntityRef Entity;
    FIELDS(StatusEffectListenerComponent, Entity)
};

struct StatusEffectScriptsComponent {
    // As a dictionary, it holds at most one script entity for each definition.
    QDictionaryPtr<AssetRef<StatusEffectDef>, EntityRef> NonStackingScripts;
    static constexpr bool kAllocates = true;
    FIELDS(StatusEffectScriptsComponent, NonStackingScripts)
};

/// A damage or healing modifier, on its own entity.
struct CombatModComponent {
    CombatMod Mod;
    FIELDS(CombatModComponent, Mod)
};

struct CombatModOwnerComponent {
    QListPtr<EntityRef> OutgoingDamageMods;
    QListPtr<EntityRef> IncomingDamageMods;
    QListPtr<EntityRef> OutgoingHealMods;
    QListPtr<EntityRef> IncomingHealMods;
    static constexpr bool kAllocates = true;
    FIELDS(CombatModOwnerComponent, OutgoingDamageMods, IncomingDamageMods, OutgoingHealMods,
           IncomingHealMods)
};

/// The script node that created a modifier.
struct CombatModNodeSourceComponent {
    AssetRef<TrovGraph> Graph;
    uint32_t NodeID{};
    EntityRef ScriptOwner;
    EntityRef ScriptEntity;
    FIELDS(CombatModNodeSourceComponent, Graph, NodeID, ScriptOwner, ScriptEntity)
};

struct ModifyHealthSyncedTimerComponent {
    FP TimeElapsed;
    QBoolean DoDelete;
    FIELDS(ModifyHealthSyncedTimerComponent, TimeElapsed, DoDelete)
};

}  // namespace simulation
