/*
 * Implements the life cycle of state nodes. A node counts as active while its state entity has the
 * state's component, which TryBegin adds and Cleanup removes. BeginPort registers listeners and
 * update flags in between and then starts the connected nodes; every ending goes through
 * ShutdownRecursive, which undoes this from the outermost started nodes inward.
 */
#include "simulation/scripts/runtime/TrovStateNode.h"

#include <algorithm>

#include "base/ScopeGuard.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

void TrovStateNode::Initialize(ExecutionContext& ctx) const {
    if (ListenedPorts.empty()) return;
    auto& state = ctx.F.Get<NodeStateComponent>(GetStateEntity(ctx));
    const auto parents = ctx.F.Allocate(state.ListenerParents);
    // One empty slot per listened port, so that the index of a port is also the index of its
    // listener parent.
    for (size_t i = 0; i < ListenedPorts.size(); ++i) parents.Add({});
}

EntityRef TrovStateNode::TryGetStateEntity(const ExecutionContext& ctx) const {
    const auto& script = ctx.F.Get<ScriptComponent>(ctx.ScriptEntity);
    const EntityRef* entity = ctx.F.Resolve(script.StateEntities).TryGet(ID);
    return entity ? *entity : EntityRef();
}

EntityRef TrovStateNode::GetStateEntity(const ExecutionContext& ctx) const {
    const EntityRef entity = TryGetStateEntity(ctx);
    if (!entity) throw base::InvalidOperationError("The node is disabled");
    return entity;
}

void TrovStateNode::BeginPort(ExecutionContext& ctx) const {
    const EntityRef stateEntity = GetStateEntity(ctx);
    if (IsActive(ctx.F, stateEntity)) return OnReEntry(ctx, stateEntity);
    // Something that reacts to the node's actions may already have ended it.
    if (!TryBegin(ctx, stateEntity) || !IsActive(ctx.F, stateEntity)) return;
    // Listeners are registered before the flows below, so changes caused by the nodes that these
    // start are noticed too.
    for (size_t id = 0; id < ListenedPorts.size(); ++id) {
        RegenerateListeners(ctx, stateEntity, static_cast<int32_t>(id));
    }
    if (DoesUpdate()) ctx.F.Add<StateNodeUpdateFlagComponent>(stateEntity);
    if (DoesLateUpdate()) ctx.F.Add<StateNodeLateUpdateFlagComponent>(stateEntity);
    ctx.Flow(OnBegin);
    if (AutoFlowSubgraphOnBegin()) ctx.Flow(Subgraph);
}

void TrovStateNode::AbortPort(ExecutionContext& ctx) const {
    const EntityRef stateEntity = GetStateEntity(ctx);
    if (IsActive(ctx.F, stateEntity)) HandleAbort(ctx, stateEntity);
}

void TrovStateNode::HandleAbort(ExecutionContext& ctx, EntityRef stateEntity) const {
    // Runs while the state's component and everything the node started still exist.
    OnHandleAbort(ctx, stateEntity);
    ShutdownRecursive(ctx, StateShutdownReason::Aborted);
}

void TrovStateNode::ShutdownRecursive(ExecutionContext& ctx, StateShutdownReason reason) const {
    // A shutdown can also reach a disabled node, for which GetStateEntity would throw.
    const EntityRef stateEntity = TryGetStateEntity(ctx);
    // The nodes that this one started may lead back to it.
    auto& shuttingDown = ctx._execution.ShuttingDown;
    // The node stays active until Cleanup, so IsActive alone wouldn't stop a cycle. If A starts B
    // and B leads back to A's Begin, the shutdown goes from A to B to A, finds A in the list and
    // returns.
    if (!IsActive(ctx.F, stateEntity) ||
        std::ranges::find(shuttingDown, stateEntity) != shuttingDown.end()) {
        return;
    }
    shuttingDown.push_back(stateEntity);
    const base::ScopeGuard guard([&] { shuttingDown.pop_back(); });

    TrovNode::ShutdownRecursive(ctx, reason);
    // Other reasons than these two end the node without firing either port.
    if (reason == StateShutdownReason::Ended) ctx.Flow(OnEnd);
    if (reason == StateShutdownReason::Aborted) ctx.Flow(OnAbort);
    for (EntityRef& parent :
         ctx.F.Resolve(ctx.F.Get<NodeStateComponent>(stateEntity).ListenerParents)) {
        ctx.F.Destroy(parent);
        // The slot is cleared but kept, since the list is only filled in Initialize and the node
        // may begin again.
        parent = {};
    }
    // This comes last, so if OnEnd or OnAbort leads back to Begin, the node is still active and
    // OnReEntry is called instead of a new start.
    Cleanup(ctx, stateEntity);
}

}  // namespace simulation
