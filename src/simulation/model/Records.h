#pragma once

#include "simulation/core/Collections.h"
#include "simulation/model/FighterStateContext.h"
#include "simulation/model/FixedString.h"
#include "simulation/model/TrackedStats.h"

/// Small records that components contain.
namespace simulation {

/// An action, with the index of the attack in its chain or the slot of the special attack.
struct ActionSlot {
    ActionType Action{};
    int32_t AttackIndex{};
    FIELDS(ActionSlot, Action, AttackIndex)
    friend bool operator==(const ActionSlot&, const ActionSlot&) = default;
};

/// An animation clip that an entity is playing.
struct RuntimeAnimState {
    int32_t StartFrame{};
    QBoolean BypassRootMotionBlendOnEnter;
    QBoolean HoldEndFrame;
    QBoolean IsLooping;
    QBoolean SnapToFirstFrame;
    AssetRef<AnimSimData> Data;  // null if nothing is playing
    AssetRef<AnimString> Name;
    EntityRef ClipOwner;  // the entity whose animation set contains the clip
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

/// A timeline of effects that is running on its owner.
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

/// A modifier of the damage or healing that a fighter gives or receives.
struct CombatMod {
    CombatModType Type{};
    FP AdditiveScaleAmount;
    FP MultiplicativeScaleAmount;
    FP FlatBonusAmount;
    int32_t RemainingUses{};  // -1 for unlimited
    AssetRef<VariableDef> ContributionVar;
    AssetRef<simulation::TagFilter> TagFilter;
    FIELDS(CombatMod, Type, AdditiveScaleAmount, MultiplicativeScaleAmount, FlatBonusAmount,
           RemainingUses, ContributionVar, TagFilter)
};

/// The progress of a script's health change on one target.
struct ModifyHealthTimeData {
    int32_t TicksCompleted{};
    FP SyncedStartTime;
    FIELDS(ModifyHealthTimeData, TicksCompleted, SyncedStartTime)
};

/// What the computer opponent knows about a move.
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

/// Refers to a node of a graph.
struct NodeInGraphPointer {
    AssetRef<TrovGraph> Graph;
    uint32_t NodeID{};
    FIELDS(NodeInGraphPointer, Graph, NodeID)
    friend bool operator==(const NodeInGraphPointer&, const NodeInGraphPointer&) = default;
};

/// Identifies a listener by the upstream node that it was created for and, if it watches a
/// variable, by that variable.
struct StateNodeListenerKey {
    uint32_t NodeID{};
    AssetRef<VariableDef> Variable;
    FIELDS(StateNodeListenerKey, NodeID, Variable)
};

/// A listener created for an upstream node, and the entity that it watches.
struct StateNodeListenerEntry {
    EntityRef ListenerEntity;
    EntityRef Scope;
    FIELDS(StateNodeListenerEntry, ListenerEntity, Scope)
};

/// Selects the entities that a script acts on. The tags are arrays of tag references.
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
    QBoolean HasTags;  // true even if the list of tags is empty
    FIELDS(CombatLogData, KeyValuePairs, NumArgs, Tags, HasTags)
};

}  // namespace simulation
