#pragma once

#include <memory>

#include "simulation/scripts/runtime/ExecutionContext.h"
#include "simulation/scripts/runtime/NodePorts.h"

namespace simulation {

struct ListenerGenerationData;

/// An authored node of a graph. All scripts that run the graph share it, so it never changes; the
/// state of a script is stored in the frame.
///
/// A node class declares its settings and ports as fields, and lists all of them:
///
///     class MinNode : public TrovValueNode_2Children {
///     public:
///         OBJECT_FIELDS(MinNode, TrovValueNode_2Children)
///         TrovVariable GetOutput(ExecutionContext& ctx) const override;
///     };
///
/// It must be added to the table in TrovNodeClasses.cpp.
class TrovNode {
public:
    virtual ~TrovNode() = default;
    virtual const base::TypeInfo& Class() const = 0;
    /// Returns null if there is no such class.
    static std::unique_ptr<TrovNode> Make(std::string_view className);

    uint32_t ID = 0;           // its number in the graph, starting at 1
    std::string ReadableName;  // the name by which content connects it
    InputValuePort EnableCondition;
    FIELDS(TrovNode, ReadableName, EnableCondition)

    /// Called when a script is created. Its entity already exists.
    virtual void Initialize(ExecutionContext&) const {}
    /// Returns whether a flow that entered through `port` ends together with the node that started
    /// it.
    virtual bool AcceptsShutdownSignal(const InputFlowPort&) const { return false; }
    virtual void ShutdownRecursive(ExecutionContext& ctx, StateShutdownReason reason) const;
    /// A value node that reads something that can change overrides this to register listeners, so
    /// that state nodes are notified of changes.
    virtual void GenerateListeners(ExecutionContext&, const ListenerGenerationData&) const {}

    /// Ends everything that was started through the port.
    static void ShutdownOne(ExecutionContext& ctx, StateShutdownReason reason,
                            const SubgraphOutputFlowPort& port);
    /// Returns null if the node has no port of that type and name.
    template <class Port>
    const Port* FindPort(std::string_view name) const {
        const base::Field* field = base::FindField(Class(), name);
        return field && field->Type == base::TypeOf<Port>
                   ? static_cast<const Port*>(field->In(static_cast<const void*>(this)))
                   : nullptr;
    }
    void PostEvent(ExecutionContext& ctx, const char* name, const TrovVariable& data = {}) const;
    void PostFailure(ExecutionContext& ctx, const char* message) const;

    /// Creates an entity that refers to this node, so that the script can be entered here later. It
    /// belongs to `parent`.
    EntityRef CreateListener(ExecutionContext& ctx, EntityRef parent) const;
    /// Turns an existing entity into a listener for this node.
    void SetListener(ExecutionContext& ctx, EntityRef entity, EntityRef parent) const;

    // Filled when the graph is loaded, sorted by name.
    std::vector<const InputValuePort*> InputValuePorts;
    std::vector<const SubgraphOutputFlowPort*> SubgraphOutputs;
};

/// A node that does something immediately and then continues with `Out`.
class TrovActionNode : public TrovNode {
public:
    InputFlowPort In{Calls<&TrovActionNode::PreExecute>};
    SubgraphOutputFlowPort Out;
    FIELDS_DERIVED(TrovActionNode, TrovNode, In, Out)

    /// Must fire `Out` itself.
    virtual void Execute(ExecutionContext& ctx) const = 0;
    bool AcceptsShutdownSignal(const InputFlowPort& port) const override { return &port == &In; }

private:
    void PreExecute(ExecutionContext& ctx) const;
};

/// A node where a script is entered from outside.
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
