/*
 * Keeps listeners on everything that an input of a state node depends on, and leads their
 * notifications back into the script. `RegenerateListeners` walks upstream from the input, and the
 * nodes on the way call the `Generate...` functions, which store each listener under a parent
 * entity for that input. A notification goes through `NotifyStateNode` and `UseListeningNode` to
 * `TrovStateNode::OnVariableChanged`, which runs the port's callback and then generates the
 * listeners again, because the change may have led the input to other entities.
 */
#include "simulation/scripts/runtime/Listeners.h"

#include "simulation/model/FighterComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

namespace {

/// Visits every node upstream of the input, once for each path that leads to it.
void WalkInputs(ExecutionContext& ctx, const InputValuePort& input,
                const ListenerGenerationData& data) {
    // An input without a node ends the recursion. It has no other stop, so it relies on graphs
    // with circular value connections being rejected before they run.
    if (!input) return;
    // A node that is reached by two paths gets here twice. The second call finds the entry of the
    // first under the same key and keeps it if the scope is the same.
    input.Node->GenerateListeners(ctx, data);
    for (const InputValuePort* port : input.Node->InputValuePorts) {
        WalkInputs(ctx, *port, data);
    }
}

}  // namespace

void TrovStateNode::RegenerateListeners(ExecutionContext& ctx, EntityRef stateEntity,
                                        int32_t id) const {
    WalkInputs(ctx, *ListenedPorts[id],
               {.SourceNode = *this, .InputId = id, .StateEntity = stateEntity});
}

void TrovStateNode::OnVariableChanged(ExecutionContext& ctx, int32_t id) const {
    const EntityRef stateEntity = GetStateEntity(ctx);
    // A listener can still report a change after its node has ended.
    if (!IsActive(ctx.F, stateEntity)) return;
    ListenedPorts.at(id)->OnChange(*this, ctx, stateEntity);
    // The callback may have ended the node, and then its input needs no new listeners.
    if (IsActive(ctx.F, stateEntity)) RegenerateListeners(ctx, stateEntity, id);
}

EntityRef ListenerGenerationData::GetParent(Frame& f) const {
    // Looks up the slot anew at each use, so that no reference into the frame is held while an
    // entity is created and gets its component.
    const auto parent = [&]() -> EntityRef& {
        return f.Resolve(f.Get<NodeStateComponent>(StateEntity).ListenerParents)[InputId];
    };
    // Covers both the first use of this input and a parent that has been destroyed since.
    if (!f.Exists(parent())) {
        const EntityRef entity = EntityUtils::Create(f);
        f.Add<StateNodeListenerParentComponent>(entity);
        parent() = entity;
    }
    return parent();
}

template <class MakeListener>
void ListenerGenerationData::Generate(ExecutionContext& ctx, StateNodeListenerKey key,
                                      EntityRef scope, const MakeListener& make) const {
    Frame& f = ctx.F;
    const EntityRef parent = GetParent(f);
    const auto listeners = [&] {
        return f.Resolve(f.Get<StateNodeListenerParentComponent>(parent).Listeners);
    };
    // The scope isn't part of the key, so a moved dependency shows up here. If a node read `hp` of
    // entity A and now reads it of B, the key is the same but the scope differs: the listener on A
    // is destroyed, and the entry is overwritten below. If the scope is still A, the existing
    // listener stays.
    if (const StateNodeListenerEntry* entry = listeners().TryGet(key)) {
        if (entry->Scope == scope) return;
        f.Destroy(entry->ListenerEntity);
    }
    const EntityRef listener = make();
    SourceNode.SetListener(ctx, listener, parent);
    // `NotifyStateNode` reads this id to tell the node which of its inputs to evaluate.
    f.Set(listener, StateNodeVariableListenerComponent{.Id = InputId});
    listeners().Set(key, {.ListenerEntity = listener, .Scope = scope});
}

void ListenerGenerationData::GenerateListener(ExecutionContext& ctx, const TrovNode& forNode,
                                              EntityRef scope,
                                              AssetRef<VariableDef> variable) const {
    Generate(ctx, {.NodeID = forNode.ID, .Variable = variable}, scope, [&] {
        return Variables(ctx.F).AddListener(ctx.F, scope, variable,
                                            &DynamicListener<StateNodeVariableListener>(ctx.F));
    });
}

void ListenerGenerationData::GenerateStatusEffectListener(ExecutionContext& ctx,
                                                          const TrovNode& forNode,
                                                          EntityRef scope) const {
    // The key has no variable, as for the tag-out and tutorial listeners. A node can therefore
    // hold only one listener of these three kinds for each input, since a second one would find or
    // replace the first.
    Generate(ctx, {.NodeID = forNode.ID}, scope, [&] {
        return ctx.F.Service<ListenersService<StatusEffectListenerComponent>>().AddListener(
            ctx.F, {.Entity = scope});
    });
}

void ListenerGenerationData::GenerateTagOutListener(ExecutionContext& ctx, const TrovNode& forNode,
                                                    EntityRef team) const {
    Generate(ctx, {.NodeID = forNode.ID}, team, [&] {
        return ctx.F.Service<ListenersService<TagOutListenerComponent>>().AddListener(
            ctx.F, {.Entity = team});
    });
}

void ListenerGenerationData::GenerateTutorialListener(ExecutionContext& ctx,
                                                      const TrovNode& forNode,
                                                      TutorialMessageType messageType) const {
    // The empty scope is equal on every later call, so the first listener stays, even if
    // `messageType` were different by then.
    Generate(ctx, {.NodeID = forNode.ID}, {}, [&] {
        return ctx.F.Service<TutorialService>().AddListener(ctx.F, {.MessageType = messageType});
    });
}

void UseListeningNode(Frame& f, EntityRef listenerEntity,
                      const std::function<void(ExecutionContext& ctx, const TrovNode& node)>& enter,
                      EntityRef argsEntity) {
    const auto* found = f.TryGet<EntryListenerComponent>(listenerEntity);
    if (!found) return;
    // Copied because the script that runs below may change or destroy the listener.
    const EntryListenerComponent entry = *found;
    const auto* child = f.TryGet<ChildComponent>(listenerEntity);
    const auto isGone = [&f](EntityRef entity) {
        return !f.Exists(entity) || f.IsDestroyPending(entity);
    };
    // A destroyed entity can still exist for a while, so pending destruction counts as gone too.
    // Otherwise, a listener that was just replaced could still enter the script.
    if (isGone(listenerEntity) || isGone(entry.ScriptEntity) || (child && isGone(child->Owner))) {
        return;
    }
    const TrovGraph& graph = TrovGraph::Get(f, entry.Graph);
    const TrovNode& node = graph.GetNode(entry.NodeID);
    ExecutionContext::Use(
        f, entry.OwnerEntity, entry.ScriptEntity, graph,
        [&](ExecutionContext& ctx) { ctx.InNode(node, [&] { enter(ctx, node); }); }, argsEntity);
}

void NotifyStateNode(Frame& f, EntityRef listenerEntity) {
    const auto* listener = f.TryGet<StateNodeVariableListenerComponent>(listenerEntity);
    if (!listener) return;
    const int32_t id = listener->Id;
    UseListeningNode(f, listenerEntity, [&](ExecutionContext& ctx, const TrovNode& node) {
        // The cast needs a listener that was made for a state node. `RegenerateListeners` ensures
        // this by passing the state node itself as `SourceNode`.
        static_cast<const TrovStateNode&>(node).OnVariableChanged(ctx, id);
    });
}

void EnterNode(Frame& f, EntityRef listenerEntity, const char* port) {
    UseListeningNode(f, listenerEntity, [&](ExecutionContext& ctx, const TrovNode& node) {
        const auto* entrance = node.FindPort<InputFlowPort>(port);
        if (!entrance)
            throw base::InvalidOperationError("The node has no input " + std::string(port));
        entrance->Run(node, ctx);
    });
}

// The values aren't needed, because the node evaluates its whole input again, and this variable
// may be only one part of it.
void StateNodeVariableListener::OnVariableChanged(Frame& f, EntityRef, EntityRef listenerEntity,
                                                  AssetRef<VariableDef>, const TrovVariable&,
                                                  const TrovVariable&) const {
    NotifyStateNode(f, listenerEntity);
}

}  // namespace simulation
