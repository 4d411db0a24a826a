/*
 * Reorders a mesh's indices so that what a camera sees at some x lies in one contiguous range per
 * depth band. Cut reads the triangles with padded boxes, distributes them over bands and writes
 * the bands back one after another, each as a submesh. Band 0 holds the triangles that are always
 * drawn; each other band that has triangles is sorted by left end and gets a table entry from
 * Describe.
 */
#include "fight/arenas/Slices.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "render/features/MxEnvIndexRangeTable.h"

namespace fight {
namespace {

using engine::Vector3;

constexpr float ChunkWidth = 2;
constexpr float Longest = 3 * ChunkWidth;  // longer triangles are always drawn
constexpr float Sway = 0.3f;               // how far cloth and ropes move beyond their mesh
// The limits of the depth bands. In distant bands, a camera sees a wider range of x.
constexpr float Depths[] = {7, 20};

struct Triangle {
    std::array<std::uint32_t, 3> Corners;
    engine::Bounds Box;
};

Triangle Read(const engine::Mesh& mesh, size_t first) {
    // The box starts as a point at the first corner, since a default box could wrongly include the
    // origin.
    Triangle triangle{{}, {mesh.Positions[mesh.Indices[first]], {}}};
    for (size_t i = 0; i < 3; ++i) {
        triangle.Corners[i] = mesh.Indices[first + i];
        triangle.Box.Encapsulate({mesh.Positions[triangle.Corners[i]], {}});
    }
    triangle.Box.extents += Vector3::One * Sway;
    return triangle;
}

// Uses the padded box: a triangle 5.5 wide counts as 6.1 and goes to band 0. Otherwise the nearest
// z decides: 3 gives band 1, 7 gives band 2 and 25 gives band 3.
size_t BandOf(const Triangle& triangle) {
    if (triangle.Box.Size().x > Longest) return 0;
    const auto deeper = std::ranges::upper_bound(Depths, triangle.Box.Min().z);
    return 1 + static_cast<size_t>(deeper - std::begin(Depths));
}

/// Describes the index ranges of a depth band whose triangles are sorted by their left end.
render::MxEnvIndexRangeEntry Describe(const std::vector<Triangle>& band, int start) {
    render::MxEnvIndexRangeEntry entry;
    // The band must not be empty.
    engine::Bounds all = band.front().Box;
    for (const Triangle& triangle : band) all.Encapsulate(triangle.Box);
    const Vector3 low = all.Min(), high = all.Max();
    entry.fullIndexStart = start;
    entry.fullIndexCount = static_cast<int>(band.size()) * 3;
    entry.yMin = low.y;
    entry.yMax = high.y;
    entry.zMin = low.z;
    entry.zMax = high.z;
    entry.xMin = low.x;
    entry.chunkWidth = ChunkWidth;
    entry.chunkCount = std::max(static_cast<int>(std::ceil((high.x - low.x) / ChunkWidth)), 1);
    // Both positions only move forward, which works because the triangles are sorted by left end
    // and the chunks go from left to right. Take start 30 and boxes spanning 0 to 1, 1 to 3 and
    // 3.5 to 5: the chunk from 2 to 4 skips one triangle and ends after the third, so its range is
    // 33 to 39, end excluded. Ranges of neighbouring chunks may overlap.
    size_t first = 0, end = 0;
    for (int chunk = 0; chunk < entry.chunkCount; ++chunk) {
        const float begins = low.x + ChunkWidth * static_cast<float>(chunk);
        while (first < band.size() && band[first].Box.Max().x < begins) ++first;
        while (end < band.size() && band[end].Box.Min().x <= begins + ChunkWidth) ++end;
        entry.rangeStart.push_back(start + static_cast<int>(first) * 3);
        entry.rangeEnd.push_back(start + static_cast<int>(end) * 3);
    }
    return entry;
}

}  // namespace

void Slices::Cut(engine::MeshRenderer& renderer) {
    engine::Mesh& mesh = *renderer.Mesh;
    std::array<std::vector<Triangle>, std::size(Depths) + 2> bands;
    // Adding 2 to i avoids the unsigned underflow that subtracting from a small size would cause,
    // and skips an incomplete last triangle.
    for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3) {
        const Triangle triangle = Read(mesh, i);
        bands[BandOf(triangle)].push_back(triangle);
    }
    auto& table = renderer.SceneNode().AddComponent<render::MxEnvIndexRangeTable>();
    table.alwaysIndexCount = static_cast<int>(bands[0].size()) * 3;
    mesh.Indices.clear();
    mesh.SubMeshes.clear();
    for (std::vector<Triangle>& band : bands) {
        if (band.empty()) continue;
        const auto start = static_cast<int>(mesh.Indices.size());
        if (&band != &bands.front()) {
            std::ranges::stable_sort(band, {},
                                     [](const Triangle& each) { return each.Box.Min().x; });
            auto& entry = table.entries.emplace_back(Describe(band, start));
            entry.meshRenderer = renderer;
            // Taken before the submesh is added below, so it is this band's own index even if
            // earlier bands were empty and skipped.
            entry.subMesh = static_cast<int>(mesh.SubMeshes.size());
        }
        for (const Triangle& triangle : band) {
            mesh.Indices.insert(mesh.Indices.end(), triangle.Corners.begin(),
                                triangle.Corners.end());
        }
        mesh.SubMeshes.push_back(
            {static_cast<std::uint32_t>(start), static_cast<std::uint32_t>(band.size()) * 3});
    }
    mesh.Apply();
    // Each submesh needs a material, so the first one is repeated; the renderer must have at least
    // one.
    renderer.SharedMaterials.resize(mesh.SubMeshes.size(), renderer.SharedMaterials.front());
}

}  // namespace fight
