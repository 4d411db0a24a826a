#pragma once

#include <string>

#include "engine/core/Node.h"

namespace devtools {

/// A node that lies over all scenes and outlives them, with the document of that name in a panel of
/// the toolkit to itself; a higher order lies on top. It waits for its component to be activated.
engine::Node& MakeLayerNode(const std::string& document, float sortOrder);

/// The component, which finds the document when it is enabled.
template <class T>
T& CreateLayer(const std::string& document, float sortOrder) {
    engine::Node& node = MakeLayerNode(document, sortOrder);
    T& layer = node.AddComponent<T>();
    node.SetActive(true);
    return layer;
}

}  // namespace devtools
