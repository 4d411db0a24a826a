#pragma once

#include <string>

#include "engine/core/Node.h"

namespace devtools {

/// Creates a node that persists across scene changes and shows the named document in a toolkit
/// panel of its own. Panels with a higher `sortOrder` lie on top. The node is inactive until its
/// component has been added.
engine::Node& MakeLayerNode(const std::string& document, float sortOrder);

/// Creates such a node with a component of type `T`, which finds the document when it is enabled.
template <class T>
T& CreateLayer(const std::string& document, float sortOrder) {
    engine::Node& node = MakeLayerNode(document, sortOrder);
    T& layer = node.AddComponent<T>();
    node.SetActive(true);
    return layer;
}

}  // namespace devtools
