#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace render {

namespace MxShaderPrewarmCensus {
/// Returns a table with a row for each material of each renderer below the nodes. It uses the same
/// terms in which the trace describes a miss. Empty if there are no renderers.
std::string Build(const std::vector<engine::Node*>& roots, std::string_view source);
}  // namespace MxShaderPrewarmCensus

}  // namespace render
