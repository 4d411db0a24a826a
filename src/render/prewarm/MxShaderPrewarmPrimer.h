#pragma once

#include <string>

namespace engine {
class Node;
}

namespace render {

/// Makes particle systems and trails produce something to draw immediately.
namespace MxShaderPrewarmPrimer {
struct PrimeReport {
    int Systems = 0, TrailRenderers = 0;
    int Empty = 0;  ///< those that still show nothing
    int Particles = 0;
    double Milliseconds = 0;

    std::string ToString() const;
    /// Logs a warning if any of them is still empty. `step` names the step for the message.
    void ReportIfIncomplete(std::string_view step) const;
};

/// Primes everything active below the node.
PrimeReport Prime(engine::Node& root);
}  // namespace MxShaderPrewarmPrimer

}  // namespace render
