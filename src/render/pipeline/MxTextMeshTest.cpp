/*
 * Tests the mesh of a text by its geometry: Covers looks for a triangle around a point, and the
 * test probes the stroke, the hole and the surroundings of an "O". It also checks line breaks, a
 * text without ink and that the mesh is reused.
 */
#include "render/pipeline/MxTextMesh.h"

#include <gtest/gtest.h>

namespace render {
namespace {

/// Returns whether a front face of the mesh covers the point.
bool Covers(const engine::Mesh& mesh, engine::Vector2 at) {
    for (size_t i = 0; i < mesh.Indices.size(); i += 3) {
        const auto isInside = [&](size_t from, size_t to) {
            const engine::Vector3 a = mesh.Positions[mesh.Indices[i + from]],
                                  b = mesh.Positions[mesh.Indices[i + to]];
            // The cross product is 0 on the edge itself, so points on the border count as covered.
            return (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x) <= 0;  // clockwise
        };
        if (isInside(0, 1) && isInside(1, 2) && isInside(2, 0)) return true;
    }
    return false;
}

TEST(MxTextMesh, MatchesTheShapeOfItsLetters) {
    MxTextMesh text("O");
    const engine::Mesh& round = text.GetMesh();
    const engine::Vector2 middle(round.Bounds.center);
    const float half = round.Bounds.extents.x;
    // Extents are half sizes, so the letter is about 0.72 of the font size high.
    EXPECT_NEAR(round.Bounds.extents.y, 0.36f, 0.05f);
    EXPECT_FALSE(Covers(round, middle));
    for (const float side : {-1.f, 1.f}) {
        EXPECT_TRUE(Covers(round, middle + engine::Vector2{side * half * 0.95f, 0}));
        EXPECT_FALSE(Covers(round, middle + engine::Vector2{side * half * 1.05f, 0}));
    }
    EXPECT_EQ(&text.GetMesh(), &round);
    MxTextMesh lines("O\nO");
    // A second line must add its distance to the height, far beyond the 0.36 of a single letter.
    EXPECT_GT(lines.GetMesh().Bounds.extents.y, 0.9f);
    EXPECT_TRUE(MxTextMesh(" ").GetMesh().Indices.empty());
}

}  // namespace
}  // namespace render
