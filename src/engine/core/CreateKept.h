#pragma once

#include <string>

#include "engine/core/World.h"

namespace engine {

/// Creates a node that outlives all scenes, and returns its new component.
template <class T>
T& CreateKept(std::string name) {
    Node& node = Node::Create(std::move(name));
    World::Current().KeepAcrossLoads(node);
    return node.AddComponent<T>();
}

}  // namespace engine
