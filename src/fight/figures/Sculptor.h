#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "fight/figures/Skeleton.h"

namespace fight {

/// What becomes a figure's mesh: the same lists, which any thread may fill.
///
/// Each part of the figure is a closed surface of its own, so that ink lines run between parts.
/// Paint is cut into the triangles along its border. A corner's colour has gloss as its alpha, from
/// 2 on it glows, and -1 is skin, the colour of that name; uv is how much light reaches it and how
/// thick its ink line is.
struct Surface {
    std::vector<Vector3> Positions, Normals;
    std::vector<engine::Vector4> Tangents;
    std::vector<engine::Color> Colors;
    std::vector<engine::Vector2> Uv;
    std::vector<engine::Vector4> BoneWeights, BoneIndices;
    std::vector<std::uint32_t> Indices;
};

/// A figure is drawn in layers: a rough one for its shadow, its ink line, its painted body.
enum class FigureLayer { Shadow, Ink, Body };
inline constexpr size_t FigureLayers = 3;

/// Makes a figure's surfaces, one for each layer, out of its text and the anatomy that figures
/// share.
std::array<Surface, FigureLayers> Sculpt(const base::Json& figure, const base::Json& anatomy,
                                         const Skeleton& skeleton);

}  // namespace fight
