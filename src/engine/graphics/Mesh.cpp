/*
 * Validates and completes mesh data after its lists were changed, and builds the basic shapes. The
 * shapes are made of grids that AddGrid appends to a mesh, with a callback that bends each grid
 * into place; Apply then derives the submesh and the bounds.
 */
#include "engine/graphics/Mesh.h"

#include "base/Exception.h"

namespace engine {
namespace {

// Adds a grid of vertices, whose positions and normals `point(uv)` returns.
template <class Point>
void AddGrid(Mesh& mesh, int columns, int rows, Point&& point) {
    // Indices are offset by the vertices already present, so that several grids can share a mesh,
    // as the cube's six faces do.
    const auto first = static_cast<std::uint32_t>(mesh.Positions.size());
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            const Vector2 uv{static_cast<float>(column) / static_cast<float>(columns),
                             static_cast<float>(row) / static_cast<float>(rows)};
            const auto [position, normal] = point(uv);
            mesh.Positions.push_back(position);
            mesh.Normals.push_back(normal);
            mesh.Uv.push_back(uv);
        }
    }
    const auto stride = static_cast<std::uint32_t>(columns + 1);
    for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(rows); ++row) {
        for (std::uint32_t column = 0; column + 1 < stride; ++column) {
            // The cell's lower left vertex; a + stride is the one above it. A grid of one cell has
            // the stride 2 and gets the indices 0, 2, 1 and 1, 2, 3.
            const std::uint32_t a = first + row * stride + column;
            for (const std::uint32_t index :
                 {a, a + stride, a + 1, a + 1, a + stride, a + stride + 1}) {
                mesh.Indices.push_back(index);
            }
        }
    }
}

using Corner = std::pair<Vector3, Vector3>;

std::unique_ptr<Mesh> Named(const char* name) {
    auto mesh = std::make_unique<Mesh>();
    mesh->SetName(name);
    return mesh;
}

}  // namespace

void Mesh::Apply() {
    // Optional lists may be empty, but otherwise need one entry per position.
    for (const size_t count : {Normals.size(), Tangents.size(), Colors.size(), Uv.size(),
                               Uv2.size(), BoneWeights.size(), BoneIndices.size()}) {
        if (count != 0 && count != Positions.size()) {
            throw base::FormatError("Mesh " + Name() + " has vertex lists of different lengths");
        }
    }
    _changed = true;
    // Recognizes the submesh that an earlier call generated, so that it follows the index list:
    // after growing from 6 to 12 indices, {0, 6} becomes {0, 12}. Other submeshes set by the
    // caller are kept.
    const bool isWhole =
        SubMeshes.size() == 1 && SubMeshes[0].First == 0 && SubMeshes[0].Count == _wholeLength;
    if (SubMeshes.empty() || isWhole) {
        _wholeLength = static_cast<std::uint32_t>(Indices.size());
        SubMeshes = {{0, _wholeLength}};
    }
    // Without positions there is no first point to start the minimum and maximum from.
    if (Positions.empty()) {
        Bounds = {};
        return;
    }
    Vector3 min = Positions[0], max = min;
    for (const Vector3 p : Positions) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
    Bounds = engine::Bounds::FromMinMax(min, max);
}

std::unique_ptr<Mesh> Mesh::Quad() {
    auto mesh = Named("Quad");
    AddGrid(*mesh, 1, 1, [](Vector2 uv) {
        return Corner{{uv.x - 0.5f, uv.y - 0.5f, 0}, {0, 0, -1}};
    });
    mesh->Apply();
    return mesh;
}

std::unique_ptr<Mesh> Mesh::Plane() {
    auto mesh = Named("Plane");
    // Ten by ten cells of size 1, from -5 to 5 on both axes, which makes 121 vertices.
    AddGrid(*mesh, 10, 10, [](Vector2 uv) {
        return Corner{{uv.x * 10 - 5, 0, uv.y * 10 - 5}, Vector3::Up};
    });
    mesh->Apply();
    return mesh;
}

std::unique_ptr<Mesh> Mesh::Sphere(int segments) {
    auto mesh = Named("Sphere");
    // Twice as many columns as rows, because the columns span a full turn and the rows half a turn
    // from pole to pole. The first and last columns coincide in space but have the texture
    // coordinates 0 and 1, so the texture closes without a smeared strip.
    AddGrid(*mesh, segments * 2, segments, [](Vector2 uv) {
        const float around = uv.x * 2 * Pi, up = (uv.y - 0.5f) * Pi;
        const Vector3 normal{std::cos(up) * std::cos(around), std::sin(up),
                             std::cos(up) * std::sin(around)};
        return Corner{normal * 0.5f, normal};
    });
    mesh->Apply();
    return mesh;
}

std::unique_ptr<Mesh> Mesh::Cube() {
    auto mesh = Named("Cube");
    for (const Vector3 normal :
         {Vector3{0, 0, -1}, {0, 0, 1}, {1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}}) {
        // Turns the front face to each side. The faces share no vertices, 24 in all, so each
        // corner keeps the flat normal of its face.
        const Quaternion turn = Quaternion::FromToRotation({0, 0, -1}, normal);
        AddGrid(*mesh, 1, 1, [&](Vector2 uv) {
            return Corner{turn * Vector3{uv.x - 0.5f, uv.y - 0.5f, -0.5f}, normal};
        });
    }
    mesh->Apply();
    return mesh;
}

}  // namespace engine
