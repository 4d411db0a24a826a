#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

namespace simulation {

/// A node that is active for some time. It begins, may be updated in every tick, and ends, is
/// aborted or is destroyed with its script. Everything that was started through `Subgraph` ends
/// together with it. Its state is a component on a state entity, of which each script has its own.
/// New nodes derive from one of the templates below.
class TrovStateNode : public TrovNode {
public:
    InputFlowPort Begin{Calls<&TrovStateNode::BeginPort>};
    InputFlowPort Abort{Calls<&TrovStateNode::AbortPort>};
    OutputFlowPort OnBegin, OnEnd, OnAbort;
    SubgraphOutputFlowPort Subgraph;
    FIELDS_DERIVED(TrovStateNode, TrovNode, Begin, Abort, OnBegin, OnEnd, OnAbort, Subgraph)

    void Initialize(ExecutionContext& ctx) const override;
    bool AcceptsShutdownSignal(const InputFlowPort& port) const override { return &port == &Begin; }
    /// Ends everything that the node started, and then the node. Does nothing if it isn't active.
    void ShutdownRecursive(ExecutionContext& ctx, StateShutdownReason reason) const override;

    virtual bool DoesUpdate() const { return false; }
    virtual bool DoesLateUpdate() const { return false; }
    virtual void DoUpdate(ExecutionContext&, EntityRef) const {}
    virtual void DoLateUpdate(ExecutionContext&, EntityRef) const {}
    virtual bool IsActive(const Frame& f, EntityRef stateEntity) const = 0;

    /// Throws if the node is disabled.
    EntityRef GetStateEntity(const ExecutionContext& ctx) const;
    /// Called when a value that the node listens to may have changed. `id` is the index in
    /// `ListenedPorts`.
    void OnVariableChanged(ExecutionContext& ctx, int32_t id) const;

    std::vector<const InputValuePort*> ListenedPorts;  // filled in when the graph is loaded

protected:
    /// A node that does something right after it has begun overrides this, and calls the base
    /// first.
    virtual void BeginPort(ExecutionContext& ctx) const;
    /// Must add the state's component before anything else, because others may react to what the
    /// node does by ending it. Returns false if the node doesn't begin.
    virtual bool TryBegin(ExecutionContext&, EntityRef) const = 0;
    virtual bool AutoFlowSubgraphOnBegin() const { return true; }
    /// Called if `Begin` is entered while the node is already active.
    virtual void OnReEntry(ExecutionContext&, EntityRef) const {}
    virtual void OnHandleAbort(ExecutionContext&, EntityRef) const {}
    /// Must remove the state's component.
    virtual void Cleanup(ExecutionContext& ctx, EntityRef stateEntity) const = 0;
    /// For nodes that abort themselves.
    void HandleAbort(ExecutionContext& ctx, EntityRef stateEntity) const;

private:
    EntityRef TryGetStateEntity(const ExecutionContext& ctx) const;
    void AbortPort(ExecutionContext& ctx) const;
    void RegenerateListeners(ExecutionContext& ctx, EntityRef stateEntity, int32_t id) const;
};

/// `T` is the component that a state entity has while the node is active.
template <class T>
class TrovStateNodeTyped : public TrovStateNode {
public:
    bool IsActive(const Frame& f, EntityRef stateEntity) const override {
        return f.Has<T>(stateEntity);
    }

protected:
    virtual void HandleCleanup(ExecutionContext&, EntityRef, T&) const {}
    void Cleanup(ExecutionContext& ctx, EntityRef stateEntity) const final {
        if (T* state = ctx.F.TryGet<T>(stateEntity)) HandleCleanup(ctx, stateEntity, *state);
        ctx.F.Remove<T>(stateEntity);
    }
};

/// A state node that is updated in every tick while it is active.
template <class T>
class UpdatingStateNode : public TrovStateNodeTyped<T> {
public:
    bool DoesUpdate() const override { return true; }
    void DoUpdate(ExecutionContext& ctx, EntityRef stateEntity) const final {
        if (T* state = ctx.F.TryGet<T>(stateEntity)) HandleUpdate(ctx, stateEntity, *state);
    }

protected:
    virtual void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity, T& state) const = 0;
};

/// A state node that is updated in every tick, after the hits of the tick.
template <class T>
class LateUpdatingStateNode : public TrovStateNodeTyped<T> {
public:
    bool DoesLateUpdate() const override { return true; }
    void DoLateUpdate(ExecutionContext& ctx, EntityRef stateEntity) const final {
        if (T* state = ctx.F.TryGet<T>(stateEntity)) HandleLateUpdate(ctx, stateEntity, *state);
    }

protected:
    virtual void HandleLateUpdate(ExecutionContext& ctx, EntityRef stateEntity, T& state) const = 0;
};

}  // namespace simulation
