#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/math/Math.h"

namespace fight {

/// Triangles on which a sculptor still works.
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

    /// Where to split the edge between two corners, 0 to 1; none leaves it whole.
    using Splitter = std::function<std::optional<float>(const Corner& a, const Corner& b,
                                                        std::uint32_t ia, std::uint32_t ib)>;
    /// Splits edges and so the triangles beside them; no gaps arise.
    void Split(const Splitter& splitter);
    /// Gives the inside of a shape, whose distances are negative there, a paint of its own.
    void Paint(const std::function<float(engine::Vector3)>& distance, int paint);
    /// Halves edges near the border of a shape until they follow it as closely as that.
    void Refine(const std::function<float(engine::Vector3)>& distance, float tolerance);
    /// Merges corners where the surface hardly moves by it, `tolerance` at most, as long as edges
    /// stay below `longest` and the normals of both are alike (1: the same).
    void Simplify(float tolerance, float longest, float alike);
};

}  // namespace fight
