#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "fight/figures/Skeleton.h"

namespace fight {

/// The vertex and index lists of a figure's mesh. They can be filled on any thread.
///
/// Each part of the figure is a closed surface of its own, so that ink outlines run between the
/// parts. Triangles are cut along the borders of paint. The alpha of a vertex color is its gloss.
/// From 2 on, the color glows, and −1 marks the color named "skin". `Uv` has the amount of light
/// that reaches the vertex and the thickness of its ink outline.
struct Surface {
    std::vector<Vector3> Positions, Normals;
    std::vector<engine::Vector4> Tangents;
    std::vector<engine::Color> Colors;
    std::vector<engine::Vector2> Uv;
    std::vector<engine::Vector4> BoneWeights, BoneIndices;
    std::vector<std::uint32_t> Indices;
};

/// The layers in which a figure is drawn: a rough mesh for its shadow, its ink outline and its
/// painted body.
enum class FigureLayer { Shadow, Ink, Body };
inline constexpr size_t FigureLayers = 3;

/// Generates the surface of each layer from a figure's JSON description and the anatomy that all
/// figures share.
std::array<Surface, FigureLayers> Sculpt(const base::Json& figure, const base::Json& anatomy,
                                         const Skeleton& skeleton);

}  // namespace fight
