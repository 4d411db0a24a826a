#pragma once

#include <string>
#include <vector>

#include "base/Fields.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

class ExecutionContext;
class TrovNode;
class TrovStateNode;

template <auto Method>
struct NodeCall;
template <class Node, class Result, class... Arguments, Result (Node::*Method)(Arguments...) const>
struct NodeCall<Method> {
    static Result Of(const TrovNode& node, Arguments... arguments) {
        return (static_cast<const Node&>(node).*Method)(arguments...);
    }
};
/// An operation of a node class, for a port: `InputFlowPort Stop{Calls<&WaitNode::StopPort>};`
template <auto Method>
inline constexpr auto Calls = &NodeCall<Method>::Of;

/// Where flow enters a node.
struct InputFlowPort {
    void (*Run)(const TrovNode& node, ExecutionContext& ctx) = nullptr;
};

/// Where others get a value from a node. It is worked out anew for each who asks.
struct OutputValuePort {
    TrovVariable (*Get)(const TrovNode& node, ExecutionContext& ctx) = nullptr;
};

/// Where a node asks for a value. In content it is joined by names, "Distance.Output", or is given
/// as a number, "2.5", or as "true" or "false". A state node that wants to know of changes names an
/// operation: `InputValuePort Condition{.OnChange = Calls<&WaitNode::OnConditionChanged>};`
struct InputValuePort {
    std::string Wire;
    void (*OnChange)(const TrovNode& node, ExecutionContext& ctx, EntityRef stateEntity) = nullptr;
    const TrovNode* Node = nullptr;  // none: not connected
    const OutputValuePort* Output = nullptr;

    explicit operator bool() const { return Node != nullptr; }
};

/// One way from an output to another node: "Strike.In".
struct OutputFlow {
    std::string Wire;
    const TrovNode* Node = nullptr;
    const InputFlowPort* Input = nullptr;
};

/// Where flow leaves a node, to all that are connected, in order.
struct OutputFlowPort {
    std::vector<OutputFlow> Connections;
};

/// What is started here ends with the node that started it.
struct SubgraphOutputFlowPort : OutputFlowPort {
    const TrovStateNode* Owner = nullptr;  // none: an action, which is over at once
};

}  // namespace simulation

template <class Port>
struct NodeWireInfo {
    static constexpr base::TypeInfo Value{
        .Kind = base::TypeInfo::Kinds::Text,
        .Size = sizeof(Port),
        .GetText = [](const void* port) { return static_cast<const Port*>(port)->Wire; },
        .SetText =
            [](void* port, std::string_view text) {
                static_cast<Port*>(port)->Wire = text;
                return true;
            }};
};
template <>
struct base::TypeInfoOf<simulation::InputValuePort> : NodeWireInfo<simulation::InputValuePort> {};
template <>
struct base::TypeInfoOf<simulation::OutputFlow> : NodeWireInfo<simulation::OutputFlow> {};

/// Others join to it; content can't set it.
template <class Port>
struct NodeEntranceInfo {
    static constexpr base::TypeInfo Value{.Kind = base::TypeInfo::Kinds::Text,
                                          .Size = sizeof(Port),
                                          .GetText = [](const void*) { return std::string(); },
                                          .SetText = [](void*, std::string_view) { return false; }};
};
template <>
struct base::TypeInfoOf<simulation::InputFlowPort> : NodeEntranceInfo<simulation::InputFlowPort> {};
template <>
struct base::TypeInfoOf<simulation::OutputValuePort>
    : NodeEntranceInfo<simulation::OutputValuePort> {};

template <class Port>
struct NodeExitInfo {
    static constexpr base::TypeInfo Value{
        .Kind = base::TypeInfo::Kinds::List,
        .Size = sizeof(Port),
        .Element = base::TypeOf<simulation::OutputFlow>,
        .Count =
            [](const void* port) { return static_cast<const Port*>(port)->Connections.size(); },
        .At = [](void* port, size_t index) -> void* {
            return &static_cast<Port*>(port)->Connections[index];
        },
        .Resize = [](void* port,
                     size_t count) { static_cast<Port*>(port)->Connections.resize(count); }};
};
template <>
struct base::TypeInfoOf<simulation::OutputFlowPort> : NodeExitInfo<simulation::OutputFlowPort> {};
template <>
struct base::TypeInfoOf<simulation::SubgraphOutputFlowPort>
    : NodeExitInfo<simulation::SubgraphOutputFlowPort> {};
