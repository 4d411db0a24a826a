#pragma once

#include <memory>

#include "simulation/scripts/runtime/ExecutionContext.h"
#include "simulation/scripts/runtime/NodePorts.h"

namespace simulation {

struct ListenerGenerationData;

/// One authored node of a graph, shared by all scripts that run the graph: it never changes, and
/// what a script remembers stands in the frame.
///
/// A node class has its settings and ports as fields, and lists them all:
///
///     class MinNode : public TrovValueNode_2Children {
///     public:
///         OBJECT_FIELDS(MinNode, TrovValueNode_2Children)
///         TrovVariable GetOutput(ExecutionContext& ctx) const override;
///     };
///
/// It joins the table in TrovNodeClasses.cpp.
class TrovNode {
public:
    virtual ~TrovNode() = default;
    virtual const base::TypeInfo& Class() const = 0;
    /// Null if there is no such class.
    static std::unique_ptr<TrovNode> Make(std::string_view className);

    uint32_t ID = 0;           // its place in the graph, from 1
    std::string ReadableName;  // by which content joins it
    InputValuePort EnableCondition;
    FIELDS(TrovNode, ReadableName, EnableCondition)

    /// When a script begins, whose entity is there.
    virtual void Initialize(ExecutionContext&) const {}
    /// Whether what entered by `port` ends when its starter does.
    virtual bool AcceptsShutdownSignal(const InputFlowPort&) const { return false; }
    virtual void ShutdownRecursive(ExecutionContext& ctx, StateShutdownReason reason) const;
    /// A value node that reads what may change registers listeners, so that state nodes learn of
    /// it.
    virtual void GenerateListeners(ExecutionContext&, const ListenerGenerationData&) const {}

    /// Ends what was started from the port.
    static void ShutdownOne(ExecutionContext& ctx, StateShutdownReason reason,
                            const SubgraphOutputFlowPort& port);
    /// Null if the node has no port of that type and name.
    template <class Port>
    const Port* FindPort(std::string_view name) const {
        const base::Field* field = base::FindField(Class(), name);
        return field && field->Type == base::TypeOf<Port>
                   ? static_cast<const Port*>(field->In(static_cast<const void*>(this)))
                   : nullptr;
    }
    void PostEvent(ExecutionContext& ctx, const char* name, const TrovVariable& data = {}) const;
    void PostFailure(ExecutionContext& ctx, const char* message) const;

    /// An entity that names this node to whoever will enter the script there. It belongs to
    /// `parent`.
    EntityRef CreateListener(ExecutionContext& ctx, EntityRef parent) const;
    /// Makes an existing entity such a one.
    void SetListener(ExecutionContext& ctx, EntityRef entity, EntityRef parent) const;

    // Filled in when the graph is loaded, by name.
    std::vector<const InputValuePort*> InputValuePorts;
    std::vector<const SubgraphOutputFlowPort*> SubgraphOutputs;
};

/// Does something at once, then goes on by `Out`.
class TrovActionNode : public TrovNode {
public:
    InputFlowPort In{Calls<&TrovActionNode::PreExecute>};
    SubgraphOutputFlowPort Out;
    FIELDS_DERIVED(TrovActionNode, TrovNode, In, Out)

    /// Fires `Out` itself.
    virtual void Execute(ExecutionContext& ctx) const = 0;
    bool AcceptsShutdownSignal(const InputFlowPort& port) const override { return &port == &In; }

private:
    void PreExecute(ExecutionContext& ctx) const;
};

/// Where a script is entered from outside.
class TrovEntryNode : public TrovNode {
public:
    InputFlowPort In{Calls<&TrovEntryNode::PreExecute>};
    OutputFlowPort Out;
    FIELDS_DERIVED(TrovEntryNode, TrovNode, In, Out)

    virtual void Execute(ExecutionContext& ctx) const = 0;

private:
    void PreExecute(ExecutionContext& ctx) const;
};

class TrovValueNode : public TrovNode {
public:
    OutputValuePort Output{Calls<&TrovValueNode::GetOutput>};
    FIELDS_DERIVED(TrovValueNode, TrovNode, Output)

    virtual TrovVariable GetOutput(ExecutionContext& ctx) const = 0;
};

class TrovValueNode_2Children : public TrovValueNode {
public:
    InputValuePort A, B;
    FIELDS_DERIVED(TrovValueNode_2Children, TrovValueNode, A, B)
};

class TrovValueNode_3Children : public TrovValueNode {
public:
    InputValuePort A, B, C;
    FIELDS_DERIVED(TrovValueNode_3Children, TrovValueNode, A, B, C)
};

}  // namespace simulation
