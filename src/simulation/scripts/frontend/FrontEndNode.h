#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

namespace simulation {

/// A state node that is carried out by the client. It asks the client to show something or to wait
/// for something, and stays active until the client reports an outcome with a
/// `CommandFrontEndStateNodeFlow`. New nodes derive from `FrontEndStateNode`.
class FrontEndStateNodeBase : public TrovStateNode {
public:
    InputFlowPort CommandOnEnd{Calls<&FrontEndStateNodeBase::CommandOnEndPort>};
    FIELDS_DERIVED(FrontEndStateNodeBase, TrovStateNode, CommandOnEnd)

    /// Ends the node without an outcome.
    void CommandOnEndPort(ExecutionContext& ctx) const;

    // These do nothing unless the node is active.
    void EndWithOutcome(ExecutionContext& ctx, int32_t outcome) const;
    /// Fires the port of the outcome, but the node stays active and may have further outcomes.
    void FlowOutcome(ExecutionContext& ctx, int32_t outcome) const;
    void BeginSubgraphDynamic(ExecutionContext& ctx) const;
    void AbortSubgraphDynamic(ExecutionContext& ctx) const;

    bool DoesUpdate() const override { return true; }
    void DoUpdate(ExecutionContext& ctx, EntityRef stateEntity) const final;

protected:
    virtual const OutputFlowPort& GetOutcomePort(int32_t /*outcome*/) const { return OnEnd; }
    /// Must add the state's component.
    virtual void OnTryBegin(ExecutionContext& ctx, EntityRef stateEntity) const = 0;
    virtual void OnHandleUpdate(ExecutionContext&, EntityRef) const {}
    virtual void RemoveState(ExecutionContext& ctx, EntityRef stateEntity) const = 0;

    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const final;
    void OnHandleAbort(ExecutionContext& ctx, EntityRef stateEntity) const final;
    void Cleanup(ExecutionContext& ctx, EntityRef stateEntity) const final;

private:
    bool IsActiveIn(const ExecutionContext& ctx) const;
};

/// `T` is the component that a state entity has while the node is active.
template <class T>
class FrontEndStateNodeOf : public FrontEndStateNodeBase {
public:
    bool IsActive(const Frame& f, EntityRef stateEntity) const final {
        return f.Has<T>(stateEntity);
    }

protected:
    void RemoveState(ExecutionContext& ctx, EntityRef stateEntity) const final {
        ctx.F.Remove<T>(stateEntity);
    }
};

class FrontEndStateNode : public FrontEndStateNodeOf<ActiveFrontEndStateNode> {
protected:
    void OnTryBegin(ExecutionContext& ctx, EntityRef stateEntity) const final {
        ctx.F.Add<ActiveFrontEndStateNode>(stateEntity);
    }
};

/// Asks the client to do something once, and continues immediately.
class FrontEndActionNode : public TrovActionNode {
public:
    void Execute(ExecutionContext& ctx) const final;
};

}  // namespace simulation
