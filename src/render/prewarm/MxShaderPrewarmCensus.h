#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace render {

namespace MxShaderPrewarmCensus {
/// A table with a row for each material of each renderer below the nodes, in the words in which the
/// trace tells of a miss. Empty without any renderer.
std::string Build(const std::vector<engine::Node*>& roots, std::string_view source);
}  // namespace MxShaderPrewarmCensus

}  // namespace render
