#include "fight/effects/Pen.h"

#include <algorithm>
#include <cmath>

namespace fight {
namespace {

constexpr float Shrinks[] = {1, 0.68f, 0.36f};

Vector2 Normal(Vector2 along) {
    const float length = std::sqrt(along.x * along.x + along.y * along.y);
    return length > 1e-6f ? Vector2{-along.y / length, along.x / length} : Vector2{};
}

// Moves the corners outward so that each edge lies `by` further out. Sharp corners get long tips.
std::vector<Vector2> Grow(Vector2 middle, const std::vector<Vector2>& corners, float by) {
    std::vector<Vector2> grown;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i) {
        const Vector2 at = corners[i];
        Vector2 a = Normal(at - corners[(i + count - 1) % count]);
        Vector2 b = Normal(corners[(i + 1) % count] - at);
        if (Dot(a, at - middle) < 0) a = -a;
        if (Dot(b, corners[(i + 1) % count] - middle) < 0) b = -b;
        const Vector2 sum = a + b;
        const float share = std::max(Dot(sum, sum), 0.12f);
        grown.push_back(at + sum * (2 * by / share));
    }
    return grown;
}

}  // namespace

void Pen::Blob(Vector2 middle, const std::vector<Vector2>& corners) {
    const auto fan = [&](size_t layer, Vector2 center, const std::vector<Vector2>& edge) {
        for (size_t i = 0; i < edge.size(); ++i) {
            _layers[layer].push_back({center, edge[i], edge[(i + 1) % edge.size()]});
        }
    };
    float size = 0;
    for (const Vector2 corner : corners)
        size = std::max(size, Dot(corner - middle, corner - middle));
    size = std::sqrt(size);
    if (Ink > 0) fan(0, middle, Grow(middle, corners, std::min(Ink, size * 0.16f)));
    for (size_t i = 0; i < Colors.size(); ++i) {
        const Vector2 center = middle + Light * (size * (1 - Shrinks[i]));
        std::vector<Vector2> edge;
        for (const Vector2 corner : corners)
            edge.push_back(center + (corner - middle) * Shrinks[i]);
        fan(i + 1, center, edge);
    }
}

void Pen::Ribbon(const std::vector<Vector2>& points, const std::vector<float>& widths) {
    if (points.size() < 2) return;
    if (Ink > 0) {
        // Extend the outline slightly beyond both ends.
        std::vector<Vector2> line = points;
        std::vector<float> wide = widths;
        const float ink = std::min(Ink, *std::max_element(widths.begin(), widths.end()) * 0.3f);
        for (float& width : wide) width += 2 * ink;
        const auto beyond = [&](Vector2 end, Vector2 before) {
            const Vector2 n = Normal(end - before);
            return end + Vector2{n.y, -n.x} * (2.5f * ink);
        };
        line.insert(line.begin(), beyond(points[0], points[1]));
        line.push_back(beyond(points.back(), points[points.size() - 2]));
        wide.insert(wide.begin(), 0);
        wide.push_back(0);
        Band(0, line, wide);
    }
    for (size_t i = 0; i < Colors.size(); ++i) {
        std::vector<float> wide = widths;
        for (float& width : wide) width *= Shrinks[i];
        Band(i + 1, points, wide);
    }
}

void Pen::Band(size_t layer, const std::vector<Vector2>& points, const std::vector<float>& widths) {
    Vector2 left, right;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector2 along = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
        const Vector2 side = Normal(along) * (widths[i] / 2);
        const Vector2 a = points[i] + side, b = points[i] - side;
        if (i) {
            _layers[layer].push_back({left, right, a});
            _layers[layer].push_back({right, b, a});
        }
        left = a;
        right = b;
    }
}

void Pen::Lift() {
    std::vector<std::uint32_t>& corners = _mesh->Indices;
    for (size_t layer = 0; layer < std::size(_layers); ++layer) {
        // Most triangles share two corners with the previous one, whose vertices are reused.
        auto before = static_cast<std::ptrdiff_t>(corners.size());
        for (const Triangle& triangle : _layers[layer]) {
            const auto begin = static_cast<std::ptrdiff_t>(corners.size());
            for (const Vector2 at : {triangle.A, triangle.B, triangle.C}) {
                const auto end = corners.begin() + begin;
                const auto shared =
                    std::find_if(corners.begin() + before, end, [&](std::uint32_t corner) {
                        const engine::Vector3 there = _mesh->Positions[corner];
                        return there.x == at.x && there.y == at.y;
                    });
                if (shared != end) {
                    corners.push_back(*shared);
                    continue;
                }
                corners.push_back(static_cast<std::uint32_t>(_mesh->Positions.size()));
                _mesh->Positions.push_back({at.x, at.y, Depth});
                _mesh->Colors.push_back(layer ? Colors[layer - 1] : Line);
            }
            before = begin;
        }
        _layers[layer].clear();
    }
}

std::unique_ptr<engine::Mesh> Pen::Finish() {
    Lift();
    _mesh->Apply();
    return std::move(_mesh);
}

}  // namespace fight
