#pragma once

#include "simulation/core/Events.h"
#include "simulation/core/Types.h"

namespace simulation {

class TrovNode;

/// The node that an event refers to. The pointer stays valid because graphs outlive the events of a
/// simulation.
struct NodeRef {
    const TrovNode* Node = nullptr;

    const TrovNode& operator*() const { return *Node; }
    const TrovNode* operator->() const { return Node; }
    /// Returns the node's class and its number in the graph.
    std::string ToString() const;
};

}  // namespace simulation

template <>
struct base::TypeInfoOf<simulation::NodeRef> {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Text,
        .Size = sizeof(simulation::NodeRef),
        .GetText =
            [](const void* node) {
                return static_cast<const simulation::NodeRef*>(node)->ToString();
            },
        .SetText = [](void*, std::string_view) { return false; }};
};

/// The requests of the front end's script nodes to the client. The client shows a state node from
/// its `Begin` event to its `Cleanup` event.
namespace simulation {

struct EventFrontEndNodeBegin : EventBase {
    NodeRef Node;
    EntityRef StateEntity;
    EntityRef ScriptEntity;
    EVENT_FIELDS(EventFrontEndNodeBegin, EventBase, 5, false, Node, StateEntity, ScriptEntity)
};

struct EventFrontEndNodeAbort : EventBase {
    NodeRef Node;
    EntityRef StateEntity;
    EVENT_FIELDS(EventFrontEndNodeAbort, EventBase, 6, false, Node, StateEntity)
};

struct EventFrontEndNodeCleanup : EventBase {
    NodeRef Node;
    EntityRef StateEntity;
    EVENT_FIELDS(EventFrontEndNodeCleanup, EventBase, 7, false, Node, StateEntity)
};

struct EventFrontEndNodeExecute : EventBase {
    NodeRef Node;
    EntityRef ScriptEntity;
    EVENT_FIELDS(EventFrontEndNodeExecute, EventBase, 8, false, Node, ScriptEntity)
};

/// Raised in every tick in which the node is active.
struct EventFrontEndNodeUpdate : EventBase {
    NodeRef Node;
    EntityRef StateEntity;
    EVENT_FIELDS(EventFrontEndNodeUpdate, EventBase, 9, false, Node, StateEntity)
};

}  // namespace simulation
