#pragma once

#include <string>

namespace engine {
class Node;
}

namespace render {

/// Gives particle systems and lines something to show at once.
namespace MxShaderPrewarmPrimer {
struct PrimeReport {
    int Systems = 0, TrailRenderers = 0;
    int Empty = 0;  ///< still show nothing
    int Particles = 0;
    double Milliseconds = 0;

    std::string ToString() const;
    /// Warns where something is left; `step` says when.
    void ReportIfIncomplete(std::string_view step) const;
};

/// All that is active below the node.
PrimeReport Prime(engine::Node& root);
}  // namespace MxShaderPrewarmPrimer

}  // namespace render
