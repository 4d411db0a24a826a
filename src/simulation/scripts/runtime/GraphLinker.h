#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

namespace simulation {

/// Joins the nodes of a graph that was just read, and numbers them. Throws `FormatError`, which
/// names the node, for a graph that can't work.
void LinkNodes(std::vector<std::unique_ptr<TrovNode>>& nodes);

}  // namespace simulation
