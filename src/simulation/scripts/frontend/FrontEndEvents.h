#pragma once

#include "simulation/core/Events.h"
#include "simulation/core/Types.h"

namespace simulation {

class TrovNode;

/// A node that an event is about. Graphs outlive the events of a simulation.
struct NodeRef {
    const TrovNode* Node = nullptr;

    const TrovNode& operator*() const { return *Node; }
    const TrovNode* operator->() const { return Node; }
    /// Its class and its place in the graph.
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

/// What the front end's script nodes ask of the client. A state node is the client's to show from
/// its begin to its cleanup.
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

/// In every tick of an active node.
struct EventFrontEndNodeUpdate : EventBase {
    NodeRef Node;
    EntityRef StateEntity;
    EVENT_FIELDS(EventFrontEndNodeUpdate, EventBase, 9, false, Node, StateEntity)
};

}  // namespace simulation
