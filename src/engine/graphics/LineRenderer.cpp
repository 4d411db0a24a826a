#include "engine/graphics/LineRenderer.h"

#include "engine/core/Node.h"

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
    _mesh.SubMeshes.clear();
    const Matrix4x4 toNode = SceneNode().WorldToLocal();
    float widest = 0;
    for (size_t i = 0; i < count; ++i) {
        const float along = static_cast<float>(i) / static_cast<float>(count - 1);
        const float half =
            Width / 2 * (WidthOverLength.Keys.empty() ? 1 : WidthOverLength.Evaluate(along));
        widest = std::max(widest, half);
        const Vector3 way = Points[std::min(i + 1, count - 1)] - Points[i ? i - 1 : 0];
        for (const size_t side : {0, 1}) {
            const size_t at = i * 2 + side;
            _mesh.Positions[at] = toNode.MultiplyPoint3x4(Points[i]);
            _mesh.Normals[at] = toNode.MultiplyVector(way);
            _mesh.Tangents[at] = {side ? half : -half, 0, 0, 0};
            _mesh.Colors[at] = Colors.Evaluate(along);
            _mesh.Uv[at] = {along, static_cast<float>(side)};
        }
        if (!i) continue;
        const auto first = static_cast<std::uint32_t>((i - 1) * 2);
        const std::uint32_t corners[] = {first,     first + 1, first + 2,
                                         first + 2, first + 1, first + 3};
        std::copy(std::begin(corners), std::end(corners),
                  _mesh.Indices.begin() + static_cast<std::ptrdiff_t>((i - 1) * 6));
    }
    _mesh.Apply();
    _mesh.Bounds.extents = _mesh.Bounds.extents + Vector3::One * widest;
}

}  // namespace engine
