/*
 * Turns the life of a front end node into events for the client, and the client's reports into
 * flow through the graph. A state node is active as long as its state entity has the node's
 * component: `TryBegin` adds it and `Cleanup` removes it. The methods that take reports check this
 * first, because a report can arrive after the node has ended. The nodes themselves are never
 * changed; what varies is kept in the frame.
 */
#include "simulation/scripts/frontend/FrontEndNode.h"

#include "simulation/scripts/frontend/FrontEndEvents.h"

namespace simulation {

// A node of class `OnStartNode` with the ID 3 gives "OnStartNode 3", and a null reference gives an
// empty string.
std::string NodeRef::ToString() const {
    return Node ? std::string(Node->Class().Name) + " " + std::to_string(Node->ID) : "";
}

bool FrontEndStateNodeBase::IsActiveIn(const ExecutionContext& ctx) const {
    return IsActive(ctx.F, GetStateEntity(ctx));
}

bool FrontEndStateNodeBase::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    // Adds the component that makes the node count as active, before the client is told of it.
    OnTryBegin(ctx, stateEntity);
    // The client's commands identify the node only by its state entity.
    SetListener(ctx, stateEntity, ctx.ScriptEntity);
    auto* event = ctx.F.Event<EventFrontEndNodeBegin>();
    event->Node = {this};
    event->StateEntity = stateEntity;
    event->ScriptEntity = ctx.ScriptEntity;
    return true;
}

void FrontEndStateNodeBase::DoUpdate(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!IsActive(ctx.F, stateEntity)) return;
    OnHandleUpdate(ctx, stateEntity);
    auto* event = ctx.F.Event<EventFrontEndNodeUpdate>();
    event->Node = {this};
    event->StateEntity = stateEntity;
}

void FrontEndStateNodeBase::OnHandleAbort(ExecutionContext& ctx, EntityRef stateEntity) const {
    auto* event = ctx.F.Event<EventFrontEndNodeAbort>();
    event->Node = {this};
    event->StateEntity = stateEntity;
}

void FrontEndStateNodeBase::Cleanup(ExecutionContext& ctx, EntityRef stateEntity) const {
    auto* event = ctx.F.Event<EventFrontEndNodeCleanup>();
    event->Node = {this};
    event->StateEntity = stateEntity;
    // From here on `IsActive` is false, so late reports have no effect.
    RemoveState(ctx, stateEntity);
}

void FrontEndStateNodeBase::CommandOnEndPort(ExecutionContext& ctx) const {
    ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

void FrontEndStateNodeBase::EndWithOutcome(ExecutionContext& ctx, int32_t outcome) const {
    if (!IsActiveIn(ctx)) return;
    const OutputFlowPort& port = GetOutcomePort(outcome);
    // Ports are compared by address, since `GetOutcomePort` returns a reference to a member of
    // this node.
    if (&port != &OnEnd) ctx.Flow(port);  // `OnEnd` fires in any case
    ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

void FrontEndStateNodeBase::FlowOutcome(ExecutionContext& ctx, int32_t outcome) const {
    if (IsActiveIn(ctx)) ctx.Flow(GetOutcomePort(outcome));
}

void FrontEndStateNodeBase::BeginSubgraphDynamic(ExecutionContext& ctx) const {
    if (IsActiveIn(ctx)) ctx.Flow(Subgraph);
}

void FrontEndStateNodeBase::AbortSubgraphDynamic(ExecutionContext& ctx) const {
    // The qualified call bypasses overrides in the state node classes. It shuts down what the node
    // has started, while the node stays active and can begin its subgraph again.
    if (IsActiveIn(ctx)) TrovNode::ShutdownRecursive(ctx, StateShutdownReason::Aborted);
}

void FrontEndActionNode::Execute(ExecutionContext& ctx) const {
    auto* event = ctx.F.Event<EventFrontEndNodeExecute>();
    event->Node = {this};
    event->ScriptEntity = ctx.ScriptEntity;
    // Comes after the event, so this request precedes those of the nodes that follow.
    ctx.Flow(Out);
}

}  // namespace simulation
