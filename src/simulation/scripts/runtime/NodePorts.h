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
/// Turns a member function of a node class into a callback for a port:
///
///     InputFlowPort Stop{Calls<&WaitNode::StopPort>};
template <auto Method>
inline constexpr auto Calls = &NodeCall<Method>::Of;

/// An input where the flow enters a node.
struct InputFlowPort {
    void (*Run)(const TrovNode& node, ExecutionContext& ctx) = nullptr;
};

/// An output where other nodes read a value. The value is calculated again for each reader.
struct OutputValuePort {
    TrovVariable (*Get)(const TrovNode& node, ExecutionContext& ctx) = nullptr;
};

/// An input that reads a value from another node. In content, it is set to the name of an output,
/// such as "Distance.Output", or to a literal: a number such as "2.5", "true" or "false". A state
/// node that needs to know about changes provides a callback:
///
///     InputValuePort Condition{.OnChange = Calls<&WaitNode::OnConditionChanged>};
struct InputValuePort {
    std::string Wire;
    void (*OnChange)(const TrovNode& node, ExecutionContext& ctx, EntityRef stateEntity) = nullptr;
    const TrovNode* Node = nullptr;  // null if not connected
    const OutputValuePort* Output = nullptr;

    explicit operator bool() const { return Node != nullptr; }
};

/// A connection from an output to an input of another node, such as "Strike.In".
struct OutputFlow {
    std::string Wire;
    const TrovNode* Node = nullptr;
    const InputFlowPort* Input = nullptr;
};

/// An output where the flow leaves a node. It continues to all connected nodes, in order.
struct OutputFlowPort {
    std::vector<OutputFlow> Connections;
};

/// An output whose flow ends together with the node that started it.
struct SubgraphOutputFlowPort : OutputFlowPort {
    const TrovStateNode* Owner = nullptr;  // null for an action, which is over immediately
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

/// Other nodes connect to this port, so content can't set it.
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
