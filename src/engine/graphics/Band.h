#pragma once

#include <algorithm>

#include "engine/graphics/Mesh.h"

namespace engine {

/// A point along a band.
struct BandPoint {
    Vector3 At;  ///< in world space
    float Half;  ///< half the band's width
    engine::Color Color;
};

/// Writes a band along `count` points, which `pointAt(i)` returns, into a mesh. From `vertex` and
/// `index` on, the mesh must have room for two vertices per point and six indices per segment.
template <class PointAt>
void WriteBand(Mesh& mesh, size_t vertex, size_t index, size_t count, const Matrix4x4& toNode,
               PointAt&& pointAt) {
    for (size_t i = 0; i < count; ++i) {
        const BandPoint point = pointAt(i);
        const Vector3 way = pointAt(std::min(i + 1, count - 1)).At - pointAt(i ? i - 1 : 0).At;
        const float along = static_cast<float>(i) / static_cast<float>(count - 1);
        for (const size_t side : {0, 1}) {
            const size_t at = vertex + i * 2 + side;
            mesh.Positions[at] = toNode.MultiplyPoint3x4(point.At);
            mesh.Normals[at] = toNode.MultiplyVector(way);
            mesh.Tangents[at] = {side ? point.Half : -point.Half, 0, 0, 0};
            mesh.Colors[at] = point.Color;
            mesh.Uv[at] = {along, static_cast<float>(side)};
        }
        if (!i) continue;
        const auto first = static_cast<std::uint32_t>(vertex + (i - 1) * 2);
        for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) {
            mesh.Indices[index++] = first + corner;
        }
    }
}

}  // namespace engine
