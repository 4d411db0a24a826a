#pragma once

#include "simulation/model/Records.h"

/// Components of scripts, their listeners and timelines.
namespace simulation {

/// On a script entity.
struct ScriptComponent {
    AssetRef<TrovGraph> Graph;
    QDictionaryPtr<uint32_t, EntityRef> StateEntities;
    QDictionaryPtr<uint32_t, EntityRef> NodeDataStore;
    QHashSetPtr<uint32_t> DisabledNodes;
    FIELDS(ScriptComponent, Graph, StateEntities, NodeDataStore, DisabledNodes)
};

/// On each state entity.
struct NodeStateComponent {
    uint32_t NodeID{};
    QListPtr<EntityRef> ListenerParents;
    EntityRef ScriptEntity;
    EntityRef OwnerEntity;
    AssetRef<TrovGraph> Script;
    FIELDS(NodeStateComponent, NodeID, ListenerParents, ScriptEntity, OwnerEntity, Script)
};

/// Parent link of every entity a script creates.
struct ChildComponent {
    EntityRef Owner;
    FIELDS(ChildComponent, Owner)
};

/// Scripts an entity comes with.
struct StaticScriptsComponent {
    QBoolean DelayedInitialization;
    QListPtr<AssetRef<TrovGraph>> Scripts;
    FIELDS(StaticScriptsComponent, DelayedInitialization, Scripts)
};

/// Static scripts start at the next script update.
struct StaticScriptsInitializationDelayedFlagComponent {
    FIELDS(StaticScriptsInitializationDelayedFlagComponent)
};

/// A listener entity of an entry node.
struct EntryListenerComponent {
    EntityRef OwnerEntity;
    EntityRef ScriptEntity;
    AssetRef<TrovGraph> Graph;
    uint32_t NodeID{};
    FIELDS(EntryListenerComponent, OwnerEntity, ScriptEntity, Graph, NodeID)
};

/// Marks an on-start entry listener.
struct OnStartEntryComponent {
    FIELDS(OnStartEntryComponent)
};

/// An entry listener waiting for a game message.
struct OnGameMessageEntryComponent {
    AssetRef<GameMessage> MessageType;
    EntityRef Scope;
    GetEntityOption ScopeSelectionOption{};
    EntityRef ScriptOwner;
    FIELDS(OnGameMessageEntryComponent, MessageType, Scope, ScopeSelectionOption, ScriptOwner)
};

/// The state entity's node updates every tick.
struct StateNodeUpdateFlagComponent {
    FIELDS(StateNodeUpdateFlagComponent)
};

/// The state entity's node late-updates every tick.
struct StateNodeLateUpdateFlagComponent {
    FIELDS(StateNodeLateUpdateFlagComponent)
};

struct StateNodeListenerParentComponent {
    QDictionaryPtr<StateNodeListenerKey, StateNodeListenerEntry> Listeners;
    static constexpr bool kAllocates = true;
    FIELDS(StateNodeListenerParentComponent, Listeners)
};

struct DataFlowsComponent {
    QDictionaryPtr<AssetRef<DataFlow>, FP> DataFlows;
    static constexpr bool kAllocates = true;
    FIELDS(DataFlowsComponent, DataFlows)
};

struct EntityFilterComponent {
    EntityFilter Filter;
    FIELDS(EntityFilterComponent, Filter)
};

/// The entity is removed when it runs out.
struct UnspawnComponent {
    FP TimeToUnspawn;  // seconds
    FIELDS(UnspawnComponent, TimeToUnspawn)
};

/// The entity's view is hidden.
struct DisableViewFlagComponent {
    FIELDS(DisableViewFlagComponent)
};

/// A running timeline.
struct ActiveTimelineComponent {
    FP TimeElapsed;
    FP Duration;
    EntityRef Source;
    EntityRef Target;
    AssetRef<SimString> TimelineName;
    QBoolean IgnoreTimeModifier;
    ActiveTimelineRemoveAction RemoveAction{};
    QBoolean ManualUpdateMode;
    FIELDS(ActiveTimelineComponent, TimeElapsed, Duration, Source, Target, TimelineName,
           IgnoreTimeModifier, RemoveAction, ManualUpdateMode)
};

}  // namespace simulation
