#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

namespace simulation {

/// Connects and numbers the nodes of a graph that was just read. If the graph is invalid, throws a
/// `FormatError` that names the node.
void LinkNodes(std::vector<std::unique_ptr<TrovNode>>& nodes);

}  // namespace simulation
