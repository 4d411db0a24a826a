#pragma once

#include <functional>

#include "base/Exception.h"
#include "simulation/core/Frame.h"
#include "simulation/scripts/runtime/NodePorts.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

class ExecutionContext;
class TrovGraph;

/// Thrown if a script can't continue. The message names the graph and the node.
class ScriptError : public base::InvalidOperationError {
public:
    using Base = InvalidOperationError;
    using InvalidOperationError::InvalidOperationError;
};

/// Informs tools and tests about a node: "ExecuteEvent" when it runs, "FailureEvent" when it can't.
struct NodeEvent {
    const char* EventName;
    const TrovVariable& Data;
    const Frame& F;
    const TrovNode& Node;
    const char* Message = "";  // only set for a failure
};

/// The state that all running scripts of a simulation share.
struct ScriptExecution {
    /// A node that is queued to run.
    struct Item {
        const TrovNode* Node;
        const InputFlowPort* ToExecute;
        const OutputFlowPort* From = nullptr;
    };

    std::function<void(const NodeEvent&)> Listener;

    ExecutionContext* Innermost = nullptr;
    int Depth = 0;  // the number of nested contexts
    int Steps = 0;  // the number of steps since the outermost context began
    std::vector<std::vector<Item>> SpareQueues;  // empty queues whose memory is reused
    std::vector<EntityRef> ShuttingDown;         // state entities whose nodes are ending
    std::vector<EntityRef> Writing;  // state entities that write a variable they listen to
};

/// A single run of a script: the entities it belongs to, and the queue of nodes that still have to
/// run. The queue is dropped if the script is destroyed. Every node function receives the context,
/// but must not keep it.
///
///     ExecutionContext::Use(f, owner, scriptEntity, graph,
///                           [&](ExecutionContext& ctx) { ctx.Flow(node.OnFinished); });
class ExecutionContext {
public:
    /// Calls `body`, then runs all nodes that it has queued, and those that they queue in turn.
    /// Throws `ScriptError`.
    template <class Body>
    static void Use(Frame& f, EntityRef owner, EntityRef scriptEntity, const TrovGraph& graph,
                    Body&& body, EntityRef argsEntity = {}) {
        ExecutionContext ctx(f, owner, scriptEntity, graph, argsEntity);
        body(ctx);
        ctx.Run();
    }
    ExecutionContext(const ExecutionContext&) = delete;

    Frame& F;
    const EntityRef ScriptOwner;
    const EntityRef ScriptEntity;
    const EntityRef ArgsEntity;  // contains the arguments of the game message that started this run
    const TrovGraph& Graph;

    /// Queues the nodes that are connected to the port. They run after everything that is already
    /// queued.
    void Flow(const OutputFlowPort& port);
    /// Removes the nodes that were queued through the port and haven't run yet.
    void TakeBack(const OutputFlowPort& port);
    /// Enters a node immediately. Must not be called while the queue is running.
    void Run(const TrovNode& node, const InputFlowPort& port);

    // Values. If the port isn't connected, these functions throw, and those that begin with `Try`
    // return nothing.
    TrovVariable GetValue(const InputValuePort& port) {
        if (!port) ThrowNotConnected(port);
        return port.Output->Get(*port.Node, *this);
    }
    FP GetFP(const InputValuePort& port) { return GetValue(port).GetFP(); }
    /// Returns whether the value counts as true.
    bool GetBool(const InputValuePort& port) { return GetTruthyness(F, GetValue(port)); }
    EntityRef GetEntity(const InputValuePort& port) { return GetValue(port).GetEntity(); }
    VariableArrayPtr GetArray(const InputValuePort& port) { return GetValue(port).GetPointer(); }
    FPVector3 GetVector(const InputValuePort& port) { return GetValue(port).GetVector(); }
    /// Returns the number without its fractional part.
    template <class E = int32_t>
    E GetEnum32(const InputValuePort& port) {
        return static_cast<E>(GetFP(port).ToInt());
    }

    std::optional<TrovVariable> TryGetValue(const InputValuePort& port) {
        return port ? std::optional(GetValue(port)) : std::nullopt;
    }
    std::optional<FP> TryGetFP(const InputValuePort& port) {
        return port ? std::optional(GetFP(port)) : std::nullopt;
    }
    std::optional<bool> TryGetBool(const InputValuePort& port) {
        return port ? std::optional(GetBool(port)) : std::nullopt;
    }
    std::optional<EntityRef> TryGetEntity(const InputValuePort& port) {
        return port ? std::optional(GetEntity(port)) : std::nullopt;
    }
    std::optional<VariableArrayPtr> TryGetArray(const InputValuePort& port) {
        return port ? std::optional(GetArray(port)) : std::nullopt;
    }
    std::optional<FPVector3> TryGetVector(const InputValuePort& port) {
        return port ? std::optional(GetVector(port)) : std::nullopt;
    }
    template <class E = int32_t>
    std::optional<E> TryGetEnum32(const InputValuePort& port) {
        return port ? std::optional(GetEnum32<E>(port)) : std::nullopt;
    }
    /// Also returns null if the asset doesn't exist or is of another class.
    template <class T>
    AssetRef<T> TryGetAssetRef(const InputValuePort& port) {
        return port ? AssetRef<T>(F.FindAsset(AssetRef<T>(GetValue(port).GetAsset())))
                    : AssetRef<T>();
    }

    /// Returns the entity that `option` selects relative to this script.
    EntityRef GetEntity(GetEntityOption option) const;

    /// Returns the entity in which a node without a state entity can store data. It is created on
    /// first use and destroyed with the script.
    EntityRef GetDataStoreEntity(const TrovNode& node);
    /// Throws if the node already has a data store.
    void SetDataStoreEntity(const TrovNode& node, EntityRef entity);

    /// Calls `call`, and converts its exceptions to a `ScriptError` that names the graph and the
    /// node.
    template <class Call>
    void InNode(const TrovNode& node, Call&& call) {
        try {
            call();
        } catch (const ScriptError&) {
            throw;
        } catch (const std::exception& error) {
            ThrowFrom(node, error.what());
        }
    }

private:
    friend class TrovNode;
    friend class TrovStateNode;

    ExecutionContext(Frame& f, EntityRef owner, EntityRef scriptEntity, const TrovGraph& graph,
                     EntityRef argsEntity);
    ~ExecutionContext();
    void Run();
    void CountStep();
    [[noreturn]] void ThrowNotConnected(const InputValuePort& port) const;
    [[noreturn]] void ThrowFrom(const TrovNode& node, const char* error) const;

    ScriptExecution& _execution;
    ExecutionContext* const _outer;
    std::vector<ScriptExecution::Item> _queue;
    size_t _next = 0;
    bool _isRunning = false;
    bool _hasDisabledNodes = false;
    bool _isBeingDestroyed = false;  // the script was being destroyed before this run began
};

/// Returns the entity that `option` selects relative to a script. Throws if the owner can't have
/// such an entity.
EntityRef GetEntity(const Frame& f, EntityRef owner, GetEntityOption option, EntityRef scriptEntity,
                    EntityRef argsEntity);

}  // namespace simulation
