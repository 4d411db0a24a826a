#pragma once

#include <string>

#include "engine/core/World.h"

namespace engine {

/// A component of a new node, which outlives all scenes.
template <class T>
T& CreateKept(std::string name) {
    Node& node = Node::Create(std::move(name));
    World::Current().KeepAcrossLoads(node);
    return node.AddComponent<T>();
}

}  // namespace engine
