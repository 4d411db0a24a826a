/*
 * Checks which index ranges a mesh of four triangles is left with after a frame, in an application
 * without output. Drawn moves the camera, runs one frame and reads the {first, count} pair of each
 * submesh, so the tests cover planes, chunks and ranges together. They change the global rendering
 * config, which the fixture's destructor resets for the next test.
 */
#include "render/features/MxEnvIndexRangeTable.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "render/Renderer.h"

namespace render {
namespace {

using engine::Node;
using Ranges = std::vector<std::pair<std::uint32_t, std::uint32_t>>;

/// Four triangles, two meters apart along the x axis, and a camera that sees one meter to each
/// side.
struct MxEnvIndexRangeTableTest : testing::Test {
    MxEnvIndexRangeTableTest() {
        camera = Node::Create("camera").AddComponent<engine::Camera>();
        camera->SceneNode().SetPosition({0, 0, -5});
        camera->Orthographic = true;
        camera->OrthographicSize = 1;
        camera->AspectOverride = 1;
        for (std::uint32_t i = 0; i < 4; ++i) {
            const float x = static_cast<float>(i) * 2;
            // Triangle i reaches from 2i to 2i + 1 and so stays inside chunk i, which is why the
            // chunks' ranges in the entry below don't overlap.
            for (const float y : {0.f, 1.f, 0.5f}) mesh.Positions.push_back({x + y, y, 0});
            mesh.Indices.insert(mesh.Indices.end(), {i * 3, i * 3 + 1, i * 3 + 2});
        }
        mesh.Apply();
        Node& node = Node::Create("arena");
        auto& shown = node.AddComponent<engine::MeshRenderer>();
        shown.Mesh = mesh;
        shown.SharedMaterials = {look};
        table = node.AddComponent<MxEnvIndexRangeTable>();
        table->entries = {{.meshRenderer = shown,
                           .fullIndexCount = 12,
                           .yMax = 1,
                           .chunkWidth = 2,
                           .chunkCount = 4,
                           .rangeStart = {0, 3, 6, 9},
                           .rangeEnd = {3, 6, 9, 12}}};
    }
    ~MxEnvIndexRangeTableTest() override { MxRenderingConfig::Instance = {}; }

    Ranges Drawn(float cameraX) {
        camera->SceneNode().SetPosition({cameraX, 0, -5});
        application.Run(1);
        Ranges ranges;
        for (const auto& [first, count] : mesh.SubMeshes) ranges.push_back({first, count});
        return ranges;
    }

    // Declared first, so that it is built before `renderer`, which takes it, and outlives the
    // other members.
    engine::Application application{{.Output = engine::ApplicationSettings::Outputs::None}};
    Renderer renderer{application};
    engine::Shader shader{"Plain", "#pragma pass Plain LightMode=UniversalForward\n"};
    engine::Material look{shader}, left{shader};
    engine::Mesh mesh;
    engine::Ref<engine::Camera> camera;
    engine::Ref<MxEnvIndexRangeTable> table;
};

TEST_F(MxEnvIndexRangeTableTest, DrawsOnlyTheRangesInView) {
    // The view from 2.5 to 4.5 touches chunks 1 and 2, which hold indices 3 to 8.
    EXPECT_EQ(Drawn(3.5f), (Ranges{{3, 6}}));
    EXPECT_EQ(Drawn(7.5f), (Ranges{{9, 3}}));
    // The band ends at x = 8, so nothing is in view and the range is empty.
    EXPECT_EQ(Drawn(50), (Ranges{{0, 0}}));
    MxRenderingConfig::Instance.envIndexRange.mode = MxEnvIndexRangeMode::Off;
    EXPECT_EQ(Drawn(7.5f), (Ranges{{0, 12}}));
    MxRenderingConfig::Instance.envIndexRange = {.flags = MxEnvIndexRangeFlags::FreezeFrustum};
    // The first frame with the flag still takes the camera's planes; the next one keeps them
    // although the camera has moved.
    EXPECT_EQ(Drawn(0.5f), (Ranges{{0, 3}}));
    EXPECT_EQ(Drawn(7.5f), (Ranges{{0, 3}}));
    table->SetEnabled(false);
    EXPECT_EQ(Drawn(7.5f), (Ranges{{0, 12}}));
}

TEST_F(MxEnvIndexRangeTableTest, HiddenRangesCanBeDrawnWithADebugMaterial) {
    MxValkResources resources;
    resources.EnvIndexRangeComplementMaterial = left;
    renderer.Data().Resources = resources;
    MxRenderingConfig::Instance.envIndexRange.flags = MxEnvIndexRangeFlags::Complement;
    // The band's own range is followed by the hidden parts before and after it.
    EXPECT_EQ(Drawn(3.5f), (Ranges{{3, 6}, {0, 3}, {9, 3}}));
    const auto& shown = *table->entries[0].meshRenderer;
    EXPECT_EQ(shown.SharedMaterials[2], &left);
    MxRenderingConfig::Instance.envIndexRange = {};
    EXPECT_EQ(Drawn(3.5f), (Ranges{{3, 6}}));
    EXPECT_EQ(shown.SharedMaterials.size(), 1u);
}

TEST_F(MxEnvIndexRangeTableTest, MeshesWithMalformedRowsAreDrawnCompletely) {
    const std::function<void(MxEnvIndexRangeEntry&)> faults[] = {
        [](auto& row) {
            // The first and last values are within bounds here, so only the check of the order can
            // reject this row.
            row.rangeStart = {3, 0, 6, 9};
        },
        [](auto& row) { row.rangeEnd.back() = 15; },
        [](auto& row) { row.fullIndexCount = 15, row.rangeEnd.back() = 15; },  // out of range
        [](auto& row) { row.fullIndexStart = -3; },
        [](auto& row) { row.subMesh = 1; },
        [](auto& row) { row.chunkCount = 5; },
        [](auto& row) { row.chunkWidth = 0; },
        [](auto& row) { row.meshRenderer = nullptr; }};
    // Shows that each rejection below comes from its one fault.
    EXPECT_TRUE(MxEnvIndexRangeTable::IsWellFormed(table->entries[0]));
    for (const auto& spoil : faults) {
        MxEnvIndexRangeEntry row = table->entries[0];
        spoil(row);
        EXPECT_FALSE(MxEnvIndexRangeTable::IsWellFormed(row)) << &spoil - faults;
    }
    // With its only row rejected, the table leaves the mesh alone, though the camera is where the
    // intact row gives {9, 3}.
    table->entries[0].chunkCount = 5;
    EXPECT_EQ(Drawn(7.5f), (Ranges{{0, 12}}));
}

}  // namespace
}  // namespace render
