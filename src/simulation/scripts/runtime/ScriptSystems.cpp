/*
 * Takes scripts from creation to removal. An update first creates the delayed static scripts, then
 * runs the start nodes that are due, and finally updates the active state nodes, so a delayed
 * script can start in the same update that creates it. Deaths and the end of the game only mark
 * scripts with an `UnspawnComponent`. When a `ScriptComponent` is removed for whatever reason,
 * `OnRemoved` shuts down the script's nodes and destroys the entities that were stored for them.
 */
#include "simulation/scripts/runtime/ScriptSystems.h"

#include "base/CompositeFormat.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

namespace {

/// Calls `call`, and adds to its errors what was being done with the script.
template <class Call>
void While(const char* doing, const TrovGraph& graph, Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        // The new text has the form "Error while running script Test. ...", and the original
        // exception is kept with it.
        throw ScriptError(base::CompositeFormat("Error while {0} script {1}. {2}", doing,
                                                graph.Path, error.what()),
                          std::current_exception());
    }
}

void InitStaticScripts(Frame& f, EntityRef entity) {
    for (const AssetRef<TrovGraph> graph :
         f.Resolve(f.Get<StaticScriptsComponent>(entity).Scripts)) {
        if (graph) TrovScriptSystem::InitScript(f, entity, graph);
    }
}

void RunStartEntries(Frame& f) {
    if (!f.Count<OnStartEntryComponent>()) return;
    const bool isFightStarted = f.Count<FightStartedFlagComponent>() > 0;
    // Collected first and run after the loop, because a starting script can create or destroy
    // entities. Start entries that are added meanwhile wait for the next update.
    std::vector<EntryListenerComponent> entries;
    for (auto [entity, entry, start] : f.Filter<EntryListenerComponent, OnStartEntryComponent>()) {
        // The entry stays in place and is checked again in every update until the fight has
        // started.
        if (!isFightStarted && !TrovGraph::Get(f, entry.Graph).LifetimeSettings.RunDuringIntro) {
            continue;
        }
        entries.push_back(entry);
        // Without its entity, the entry can't be found again, so each start node runs only once.
        f.Destroy(entity);
    }
    for (const EntryListenerComponent& entry : entries) {
        // The script may have been destroyed before, or by another script in this loop.
        if (!f.Exists(entry.ScriptEntity) || f.IsDestroyPending(entry.ScriptEntity)) continue;
        While("initializing", TrovGraph::Get(f, entry.Graph),
              [&] { OnStartNode::Start(f, entry); });
    }
}

template <class Flag>
void UpdateNodes(Frame& f,
                 void (TrovStateNode::*update)(ExecutionContext&, EntityRef stateEntity) const) {
    // `Flag` selects the nodes that want this kind of update, so the two update systems share this
    // loop.
    for (auto [entity, state, flag] : f.Filter<NodeStateComponent, Flag>()) {
        const TrovGraph& graph = TrovGraph::Get(f, state.Script);
        const auto& node = static_cast<const TrovStateNode&>(graph.GetNode(state.NodeID));
        // A node that was updated earlier in this loop may have ended this one or destroyed its
        // script.
        if (!node.IsActive(f, entity) || f.IsDestroyPending(state.ScriptEntity)) continue;
        While("running", graph, [&] {
            ExecutionContext::Use(f, state.OwnerEntity, state.ScriptEntity, graph,
                                  [&](ExecutionContext& ctx) {
                                      ctx.InNode(node, [&] { (node.*update)(ctx, entity); });
                                  });
        });
    }
}

// Marks the scripts whose `setting` equals `value`. An empty `owner` stands for the scripts of all
// owners: `OnDeath` passes the victim, while `OnGameEnd` leaves it out.
void Unspawn(Frame& f, bool ScriptLifetimeSettings::*setting, bool value, EntityRef owner = {}) {
    for (auto [entity, script, child] : f.Filter<ScriptComponent, ChildComponent>()) {
        if (owner && child.Owner != owner) continue;
        if (TrovGraph::Get(f, script.Graph).LifetimeSettings.*setting == value) {
            f.Add<UnspawnComponent>(entity);
        }
    }
}

template <class K>
void DestroyAll(Frame& f, QDictionaryPtr<K, EntityRef> entities) {
    for (const auto& entry : f.Resolve(entities)) f.Destroy(entry.Value);
}

}  // namespace

EntityRef TrovScriptSystem::InitScript(Frame& f, EntityRef owner, AssetRef<TrovGraph> reference) {
    const TrovGraph& graph = TrovGraph::Get(f, reference);
    const EntityRef scriptEntity = EntityUtils::Create(f);
    InitScript(f, owner, scriptEntity, graph);
    return scriptEntity;
}

void TrovScriptSystem::InitScript(Frame& f, EntityRef owner, EntityRef scriptEntity,
                                  const TrovGraph& graph) {
    ExecutionContext::Use(f, owner, scriptEntity, graph,
                          [&](ExecutionContext& ctx) { graph.Instantiate(ctx, false); });
}

void TrovScriptSystem::Update(Frame& f) {
    for (auto [entity, scripts, flag] :
         f.Filter<StaticScriptsComponent, StaticScriptsInitializationDelayedFlagComponent>()) {
        // Must come before `RunStartEntries`, or these scripts would start one update later.
        // Removing the flag afterwards keeps them from being created again.
        InitStaticScripts(f, entity);
        f.Remove<StaticScriptsInitializationDelayedFlagComponent>(entity);
    }
    RunStartEntries(f);
    UpdateNodes<StateNodeUpdateFlagComponent>(f, &TrovStateNode::DoUpdate);
}

void TrovScriptSystem::OnAdded(Frame& f, EntityRef entity, StaticScriptsComponent& scripts) {
    // Fighters are always delayed until the next update. For other entities, the scripts are
    // created while the component is being added, so whatever these need at creation must already
    // be there.
    if (scripts.DelayedInitialization || f.Has<FighterComponent>(entity)) {
        f.Add<StaticScriptsInitializationDelayedFlagComponent>(entity);
    } else {
        InitStaticScripts(f, entity);
    }
}

void TrovScriptSystem::OnRemoved(Frame& f, EntityRef entity, ScriptComponent& script) {
    const TrovGraph& graph = TrovGraph::Get(f, script.Graph);
    const auto shutDown = [&](ExecutionContext& ctx) {
        // Goes through all state nodes of the graph, not just the active ones, and enters each one
        // in the script's own context.
        for (const TrovStateNode* node : graph.StateNodes()) {
            ctx.InNode(*node,
                       [&] { node->ShutdownRecursive(ctx, StateShutdownReason::ScriptDestroyed); });
        }
    };
    // Without state entities, no node has a state to shut down.
    if (script.StateEntities) {
        While("destroying", graph, [&] {
            // Relies on the script still having its `ChildComponent` while its `ScriptComponent`
            // is being removed.
            const EntityRef owner = f.Get<ChildComponent>(entity).Owner;
            ExecutionContext::Use(f, owner, entity, graph, shutDown);
        });
    }
    // Has to follow the shutdown, during which the nodes still work with their state entities and
    // stored data.
    DestroyAll(f, script.StateEntities);
    DestroyAll(f, script.NodeDataStore);
}

void TrovScriptSystem::OnDeath(Frame& f, EntityRef, EntityRef victim) {
    Unspawn(f, &ScriptLifetimeSettings::ShutdownOnOwnerKO, true, victim);
}

void TrovScriptSystem::OnGameEnd(Frame& f) {
    // Selects the scripts that have the setting turned off, so a script has to ask for it to
    // outlast the fight.
    Unspawn(f, &ScriptLifetimeSettings::RunAfterFightEnd, false);
}

void TrovScriptLateUpdateSystem::Update(Frame& f) {
    UpdateNodes<StateNodeLateUpdateFlagComponent>(f, &TrovStateNode::DoLateUpdate);
}

}  // namespace simulation
