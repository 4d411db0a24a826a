#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/math/Math.h"

namespace fight {

/// A mesh that a sculptor is still modeling.
struct Draft {
    struct Corner {
        engine::Vector3 At, Normal;
        std::array<int, 4> Bones{};
        std::array<float, 4> Weights{};
        float Light = 1;
    };
    struct Triangle {
        std::array<std::uint32_t, 3> Corners;
        int Paint = 0;
    };
    std::vector<Corner> Corners;
    std::vector<Triangle> Triangles;

    /// Returns where to split the edge between two corners, 0 to 1, or no value to keep the edge.
    using Splitter = std::function<std::optional<float>(const Corner& a, const Corner& b,
                                                        std::uint32_t ia, std::uint32_t ib)>;
    /// Splits edges and the triangles on both sides of them, without creating gaps.
    void Split(const Splitter& splitter);
    /// Cuts the triangles along the border of a shape and paints those inside. `distance` is
    /// negative inside the shape.
    void Paint(const std::function<float(engine::Vector3)>& distance, int paint);
    /// Halves edges near the border of a shape until they follow it with the given tolerance.
    void Refine(const std::function<float(engine::Vector3)>& distance, float tolerance);
    /// Merges neighboring corners if this moves the surface by `tolerance` at most. Edges stay
    /// shorter than `longest`, and corners are merged only if the cosine between their normals is
    /// at least `alike`.
    void Simplify(float tolerance, float longest, float alike);
};

}  // namespace fight
