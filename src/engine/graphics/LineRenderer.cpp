/*
 * Rebuilds a band mesh from the points, with two vertices for each point and two triangles for
 * each segment, so 3 points give 6 vertices and 12 indices.
 */
#include "engine/graphics/LineRenderer.h"

#include "engine/core/Node.h"
#include "engine/graphics/Band.h"

namespace engine {

void LineRenderer::Apply() {
    const size_t count = Points.size();
    if (count < 2) return;
    _mesh.Positions.resize(count * 2);
    _mesh.Normals.resize(count * 2);
    _mesh.Tangents.resize(count * 2);
    _mesh.Colors.resize(count * 2);
    _mesh.Uv.resize(count * 2);
    _mesh.Indices.resize((count - 1) * 6);
    // With an empty list, Mesh::Apply creates one submesh over all indices.
    _mesh.SubMeshes.clear();
    float widest = 0;
    WriteBand(_mesh, 0, 0, count, SceneNode().WorldToLocal(), [&](size_t i) {
        const float along = static_cast<float>(i) / static_cast<float>(count - 1);
        const float half =
            Width / 2 * (WidthOverLength.Keys.empty() ? 1 : WidthOverLength.Evaluate(along));
        widest = std::max(widest, half);
        return BandPoint{Points[i], half, Colors.Evaluate(along)};
    });
    _mesh.Apply();
    // The positions lie on the line itself and the shader widens it towards any side, so the
    // bounds grow by the largest half width. This must follow Apply, which recomputes them.
    _mesh.Bounds.extents = _mesh.Bounds.extents + Vector3::One * widest;
}

}  // namespace engine
