/*
 * Behavior that node classes share: passing on a shutdown, reporting events, and creating the
 * entities through which a script is entered later. A shutdown alternates between
 * ShutdownRecursive, which goes through a node's subgraph outputs, and ShutdownOne, which follows
 * the connections of one port to the next nodes.
 */
#include "simulation/scripts/runtime/TrovNode.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

void TrovNode::ShutdownRecursive(ExecutionContext& ctx, StateShutdownReason reason) const {
    // Plain output ports aren't followed, so what a state node started through OnBegin outlives
    // it, unlike what it started through Subgraph.
    for (const SubgraphOutputFlowPort* port : SubgraphOutputs) ShutdownOne(ctx, reason, *port);
}

void TrovNode::ShutdownOne(ExecutionContext& ctx, StateShutdownReason reason,
                           const SubgraphOutputFlowPort& port) {
    if (port.Owner) ctx.TakeBack(port);
    for (const OutputFlow& connection : port.Connections) {
        // The answer depends on the port. A connection to a state node's Begin passes the shutdown
        // on, one to its Abort doesn't.
        if (connection.Node->AcceptsShutdownSignal(*connection.Input)) {
            connection.Node->ShutdownRecursive(ctx, reason);
        }
    }
}

void TrovNode::PostEvent(ExecutionContext& ctx, const char* name, const TrovVariable& data) const {
    const auto& listener = ctx._execution.Listener;
    if (listener) listener({name, data, ctx.F, *this});
}

void TrovNode::PostFailure(ExecutionContext& ctx, const char* message) const {
    const auto& listener = ctx._execution.Listener;
    if (listener) listener({"FailureEvent", {}, ctx.F, *this, message});
}

void TrovActionNode::PreExecute(ExecutionContext& ctx) const {
    // Posted before Execute, because Execute fires `Out` itself: a listener hears of this node
    // before those that follow it.
    PostEvent(ctx, "ExecuteEvent");
    Execute(ctx);
}

void TrovEntryNode::PreExecute(ExecutionContext& ctx) const {
    PostEvent(ctx, "ExecuteEvent");
    Execute(ctx);
}

EntityRef TrovNode::CreateListener(ExecutionContext& ctx, EntityRef parent) const {
    const EntityRef entity = EntityUtils::Create(ctx.F);
    SetListener(ctx, entity, parent);
    return entity;
}

void TrovNode::SetListener(ExecutionContext& ctx, EntityRef entity, EntityRef parent) const {
    ctx.F.Set(entity, EntryListenerComponent{.OwnerEntity = ctx.ScriptOwner,
                                             .ScriptEntity = ctx.ScriptEntity,
                                             .Graph = &ctx.Graph,
                                             .NodeID = ID});
    // The parent may differ from the script's owner, so a listener can belong to a shorter-lived
    // entity.
    ctx.F.Set(entity, ChildComponent{.Owner = parent});
}

}  // namespace simulation
