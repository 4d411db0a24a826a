#pragma once

#include "simulation/core/Collections.h"
#include "simulation/model/FighterStateContext.h"
#include "simulation/model/FixedString.h"
#include "simulation/model/TrackedStats.h"

/// The smaller records that components hold.
namespace simulation {

/// An action, with the attack's place in its string or the special's slot.
struct ActionSlot {
    ActionType Action{};
    int32_t AttackIndex{};
    FIELDS(ActionSlot, Action, AttackIndex)
    friend bool operator==(const ActionSlot&, const ActionSlot&) = default;
};

/// A clip that an entity plays.
struct RuntimeAnimState {
    int32_t StartFrame{};
    QBoolean BypassRootMotionBlendOnEnter;
    QBoolean HoldEndFrame;
    QBoolean IsLooping;
    QBoolean SnapToFirstFrame;
    AssetRef<AnimSimData> Data;  // none: nothing plays
    AssetRef<AnimString> Name;
    EntityRef ClipOwner;  // whose animation set the clip is from
    FP ElapsedFrames;
    FP NormalizedTime;
    FP RootMotionScalar;
    FP Weight;
    FIELDS(RuntimeAnimState, StartFrame, BypassRootMotionBlendOnEnter, HoldEndFrame, IsLooping,
           SnapToFirstFrame, Data, Name, ClipOwner, ElapsedFrames, NormalizedTime, RootMotionScalar,
           Weight)
};

/// An effect that an ability will apply.
struct QueuedEffect {
    uint32_t GroupingID{};
    EffectStatus Status{};
    AssetRef<simulation::EffectData> EffectData;
    FIELDS(QueuedEffect, GroupingID, Status, EffectData)
};

/// A timeline of effects that its owner runs.
struct Ability {
    AssetRef<simulation::AbilityData> AbilityData;
    uint32_t InstanceID{};  // unique within the match
    FP Time;                // in frames
    AbilityStatus Status{};
    QBoolean IsLooping;
    QListPtr<QueuedEffect> QueuedEffects;
    EntityRef Owner;
    FIELDS(Ability, AbilityData, InstanceID, Time, Status, IsLooping, QueuedEffects, Owner)
};

/// A change to the damage or healing that a fighter gives or takes.
struct CombatMod {
    CombatModType Type{};
    FP AdditiveScaleAmount;
    FP MultiplicativeScaleAmount;
    FP FlatBonusAmount;
    int32_t RemainingUses{};  // -1: unlimited
    AssetRef<VariableDef> ContributionVar;
    AssetRef<simulation::TagFilter> TagFilter;
    FIELDS(CombatMod, Type, AdditiveScaleAmount, MultiplicativeScaleAmount, FlatBonusAmount,
           RemainingUses, ContributionVar, TagFilter)
};

/// How far one target is with a script's health change.
struct ModifyHealthTimeData {
    int32_t TicksCompleted{};
    FP SyncedStartTime;
    FIELDS(ModifyHealthTimeData, TicksCompleted, SyncedStartTime)
};

/// What the computer opponent knows of a move.
struct AIMoveData {
    FP SlideUntilFirstHit;
    FP FirstHitRange;
    FP Startup;
    FP LastHitTime;
    FP RecoveryAfterLastHit;
    FP LastHitBlockStun;
    FIELDS(AIMoveData, SlideUntilFirstHit, FirstHitRange, Startup, LastHitTime,
           RecoveryAfterLastHit, LastHitBlockStun)
};

/// One node of one graph.
struct NodeInGraphPointer {
    AssetRef<TrovGraph> Graph;
    uint32_t NodeID{};
    FIELDS(NodeInGraphPointer, Graph, NodeID)
    friend bool operator==(const NodeInGraphPointer&, const NodeInGraphPointer&) = default;
};

/// For which upstream node a listener was made, and for which variable if it watches one.
struct StateNodeListenerKey {
    uint32_t NodeID{};
    AssetRef<VariableDef> Variable;
    FIELDS(StateNodeListenerKey, NodeID, Variable)
};

/// The listener made for an upstream node, and the entity that it watches.
struct StateNodeListenerEntry {
    EntityRef ListenerEntity;
    EntityRef Scope;
    FIELDS(StateNodeListenerEntry, ListenerEntity, Scope)
};

/// Which entities a script means. The tags are arrays of tag references.
struct EntityFilter {
    simulation::TeamFilter TeamFilter{};
    VariableArrayPtr AcceptTags;
    VariableArrayPtr RejectTags;
    VariableArrayPtr RequireTags;
    FIELDS(EntityFilter, TeamFilter, AcceptTags, RejectTags, RequireTags)
};

struct CombatLogKVP {
    CombatLogDataKey Key{};
    TrovVariable Value;
    FIELDS(CombatLogKVP, Key, Value)
};

/// One record of the combat log.
struct CombatLogData {
    FixedArray<CombatLogKVP, 10> KeyValuePairs;
    int32_t NumArgs{};
    FixedArray<AssetRef<Tag>, 8> Tags;
    QBoolean HasTags;  // also with an empty list
    FIELDS(CombatLogData, KeyValuePairs, NumArgs, Tags, HasTags)
};

}  // namespace simulation
