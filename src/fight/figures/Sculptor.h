#pragma once

#include <cstdint>
#include <vector>

#include "fight/figures/Skeleton.h"

namespace fight {

/// What becomes a figure's mesh: the same lists, which any thread may fill.
///
/// Each part of the figure is a closed surface of its own, so that ink lines run between parts.
/// Paint is cut into the triangles along its border. A corner's colour has gloss as its alpha, from
/// 2 on it glows; uv is how much light reaches it and how thick its ink line is. There are three
/// layers of triangles: a rough one for the shadow, the ink line, the painted body.
struct Surface {
    std::vector<Vector3> Positions, Normals;
    std::vector<engine::Vector4> Tangents;
    std::vector<engine::Color> Colors;
    std::vector<engine::Vector2> Uv;
    std::vector<engine::Vector4> BoneWeights, BoneIndices;
    std::vector<std::uint32_t> Indices;
    std::vector<std::uint32_t> LayerSizes;  ///< how many of the indices each layer has, in order
};

/// Makes a figure's surface out of its text and the anatomy that figures share.
Surface Sculpt(const base::Json& figure, const base::Json& anatomy, const Skeleton& skeleton);

}  // namespace fight
