#pragma once

#include "simulation/model/Records.h"

/// Components of scripts, their listeners and timelines.
namespace simulation {

/// A running script. On the script entity.
struct ScriptComponent {
    AssetRef<TrovGraph> Graph;
    QDictionaryPtr<uint32_t, EntityRef> StateEntities;
    QDictionaryPtr<uint32_t, EntityRef> NodeDataStore;
    QHashSetPtr<uint32_t> DisabledNodes;
    FIELDS(ScriptComponent, Graph, StateEntities, NodeDataStore, DisabledNodes)
};

/// A running node of a script. On the node's state entity.
struct NodeStateComponent {
    uint32_t NodeID{};
    QListPtr<EntityRef> ListenerParents;
    EntityRef ScriptEntity;
    EntityRef OwnerEntity;
    AssetRef<TrovGraph> Script;
    FIELDS(NodeStateComponent, NodeID, ListenerParents, ScriptEntity, OwnerEntity, Script)
};

/// The owner of an entity. The entity is destroyed when its owner no longer exists.
struct ChildComponent {
    EntityRef Owner;
    FIELDS(ChildComponent, Owner)
};

/// The scripts that start together with the entity.
struct StaticScriptsComponent {
    QBoolean DelayedInitialization;
    QListPtr<AssetRef<TrovGraph>> Scripts;
    FIELDS(StaticScriptsComponent, DelayedInitialization, Scripts)
};

/// Present until the next script update, which starts the static scripts.
struct StaticScriptsInitializationDelayedFlagComponent {
    FIELDS(StaticScriptsInitializationDelayedFlagComponent)
};

/// On a listener entity: the entry node that it belongs to.
struct EntryListenerComponent {
    EntityRef OwnerEntity;
    EntityRef ScriptEntity;
    AssetRef<TrovGraph> Graph;
    uint32_t NodeID{};
    FIELDS(EntryListenerComponent, OwnerEntity, ScriptEntity, Graph, NodeID)
};

/// Marks the listener of an on-start entry node.
struct OnStartEntryComponent {
    FIELDS(OnStartEntryComponent)
};

/// On a listener entity: the game message that its entry node waits for.
struct OnGameMessageEntryComponent {
    AssetRef<GameMessage> MessageType;
    EntityRef Scope;
    GetEntityOption ScopeSelectionOption{};
    EntityRef ScriptOwner;
    FIELDS(OnGameMessageEntryComponent, MessageType, Scope, ScopeSelectionOption, ScriptOwner)
};

/// Present if the node of the state entity is updated every tick.
struct StateNodeUpdateFlagComponent {
    FIELDS(StateNodeUpdateFlagComponent)
};

/// Present if the node of the state entity is updated every tick in the late update.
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

/// Destroys the entity when the time has run out.
struct UnspawnComponent {
    FP TimeToUnspawn;  // seconds
    FIELDS(UnspawnComponent, TimeToUnspawn)
};

/// Hides the entity's view.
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
