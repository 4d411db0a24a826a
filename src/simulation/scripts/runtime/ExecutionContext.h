#pragma once

#include <functional>

#include "base/Exception.h"
#include "simulation/core/Frame.h"
#include "simulation/scripts/runtime/NodePorts.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

class ExecutionContext;
class TrovGraph;

/// A script couldn't go on. The message names the graph and the node.
class ScriptError : public base::InvalidOperationError {
public:
    using Base = InvalidOperationError;
    using InvalidOperationError::InvalidOperationError;
};

/// What a node tells tools and tests: "ExecuteEvent" when it runs, "FailureEvent" when it can't.
struct NodeEvent {
    const char* EventName;
    const TrovVariable& Data;
    const Frame& F;
    const TrovNode& Node;
    const char* Message = "";  // of a failure
};

/// What all running scripts of one simulation share.
struct ScriptExecution {
    /// One that is queued.
    struct Item {
        const TrovNode* Node;
        const InputFlowPort* ToExecute;
        const OutputFlowPort* From = nullptr;
    };

    std::function<void(const NodeEvent&)> Listener;

    ExecutionContext* Innermost = nullptr;
    int Depth = 0;                               // of contexts inside one another
    int Steps = 0;                               // since the outermost one began
    std::vector<std::vector<Item>> SpareQueues;  // empty
    std::vector<EntityRef> ShuttingDown;         // state entities whose nodes are ending
    std::vector<EntityRef> Writing;  // and those that write a variable that they listen to
};

/// One run of a script: whose it is, and the flow that is still to come, which is dropped when the
/// script is destroyed. All nodes get it; nobody keeps it.
///
///     ExecutionContext::Use(f, owner, scriptEntity, graph,
///                           [&](ExecutionContext& ctx) { ctx.Flow(node.OnFinished); });
class ExecutionContext {
public:
    /// Calls `body`, then runs all flow that it fired, and what that fires. Throws `ScriptError`.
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
    const EntityRef ArgsEntity;  // with the arguments of the game message that started this run
    const TrovGraph& Graph;

    /// Queues what is connected: it runs after all that is queued already.
    void Flow(const OutputFlowPort& port);
    /// What was fired there and hasn't run yet won't run.
    void TakeBack(const OutputFlowPort& port);
    /// Enters a node now. Only outside of a run.
    void Run(const TrovNode& node, const InputFlowPort& port);

    // Values. An unconnected port is an error, or none for those that try.
    TrovVariable GetValue(const InputValuePort& port) {
        if (!port) ThrowNotConnected();
        return port.Output->Get(*port.Node, *this);
    }
    FP GetFP(const InputValuePort& port) { return GetValue(port).GetFP(); }
    /// Whether the value counts as true.
    bool GetBool(const InputValuePort& port) { return GetTruthyness(F, GetValue(port)); }
    EntityRef GetEntity(const InputValuePort& port) { return GetValue(port).GetEntity(); }
    VariableArrayPtr GetArray(const InputValuePort& port) { return GetValue(port).GetPointer(); }
    FPVector3 GetVector(const InputValuePort& port) { return GetValue(port).GetVector(); }
    /// The number without its fraction.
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
    /// Null also if the asset isn't there or is of another class.
    template <class T>
    AssetRef<T> TryGetAssetRef(const InputValuePort& port) {
        return port ? AssetRef<T>(F.FindAsset(AssetRef<T>(GetValue(port).GetAsset())))
                    : AssetRef<T>();
    }

    /// Relative to this script.
    EntityRef GetEntity(GetEntityOption option) const;

    /// An entity where a node that has no state entity keeps what it needs, made when it is first
    /// asked for. It goes with the script.
    EntityRef GetDataStoreEntity(const TrovNode& node);
    /// An error if the node has one.
    void SetDataStoreEntity(const TrovNode& node, EntityRef entity);

    /// An error of `call` becomes a `ScriptError` that names the graph and the node.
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
    [[noreturn]] static void ThrowNotConnected();
    [[noreturn]] void ThrowFrom(const TrovNode& node, const char* error) const;

    ScriptExecution& _execution;
    ExecutionContext* const _outer;
    std::vector<ScriptExecution::Item> _queue;
    size_t _next = 0;
    bool _isRunning = false;
    bool _hasDisabledNodes = false;
    bool _isBeingDestroyed = false;  // from the beginning: its nodes end in this run
};

/// The entity that a script means by `option`. An error where the owner can't have one.
EntityRef GetEntity(const Frame& f, EntityRef owner, GetEntityOption option, EntityRef scriptEntity,
                    EntityRef argsEntity);

}  // namespace simulation
