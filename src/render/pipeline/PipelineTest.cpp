/*
 * Checks the render pipeline's helpers and components by their numeric results: layer masks,
 * quality and frame rate, copied transforms, shadow cascades, batched meshes, material settings
 * and encodings. Tests with nodes create an engine::World and a scene first, and those that depend
 * on a frame's work call world.Step() or the manager's Update() before they look at the outcome.
 * Some inputs live in statics such as MxRenderingConfig::Instance and outlive a test; the
 * WorldManagerTest fixture resets the ones it uses in its destructor.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxCamera.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRendererWorldManager.h"
#include "render/pipeline/MxRenderingLayerMask.h"
#include "render/pipeline/MxSceneBuildConfig.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/pipeline/MxShadowController.h"
#include "render/pipeline/MxTransformRequester.h"
#include "render/pipeline/MxValkFormat.h"
#include "render/pipeline/MxValkMaterials.h"
#include "render/pipeline/MxValkMesh.h"

namespace render {
namespace {

using engine::Node;
using Index = MxRenderingLayerIndex;
using Mask = MxRenderingLayerMask;

// 0b1011 has bits 0, 1 and 3 set, so the highest id is 3, which is LeftPrimary, and enumeration
// yields the ids in ascending order. An empty mask has no highest bit, which is reported by
// returning false.
TEST(MxBits, ConvertBetweenMasksAndIds) {
    Index id;
    EXPECT_TRUE(Mask::TryGetHighestBitId(static_cast<MxRenderingLayerType>(0b1011), id));
    EXPECT_EQ(id, Index::LeftPrimary);
    EXPECT_FALSE(Mask::TryGetHighestBitId(MxRenderingLayerType::None, id));
    std::vector<int> ids;
    for (const Index i : Mask::Enumerate(static_cast<MxRenderingLayerType>(0b1011))) {
        ids.push_back(static_cast<int>(i));
    }
    EXPECT_EQ(ids, (std::vector{0, 1, 3}));
}

TEST(MxRenderingLayerMask, ResolvesPrioritiesAndRelativeLayers) {
    // The second and fourth arguments become the active fighters, as the checks of
    // ActiveFighterLeft and ActiveFighterRight show. The later checks build on the static state
    // set here.
    Mask::SetPrioritizedFighterLayers(Index::LeftPrimary, Index::LeftSecondary,
                                      Index::RightSecondary, Index::RightPrimary);
    std::vector<std::uint32_t> masks;
    // An entry of Prioritized can hold more than one layer: 36 is 32 + 4, so two layers share that
    // place in the order.
    for (const auto type : Mask::Prioritized) masks.push_back(Bits(type));
    EXPECT_EQ(masks, (std::vector<std::uint32_t>{256, 8, 16, 64, 36, 128}));
    EXPECT_EQ(Mask::ActiveFighterLeft, Index::LeftSecondary);
    EXPECT_EQ(Mask::ActiveFighterRight, Index::RightPrimary);
    // The opponents of LeftSecondary are the fighters on the right. RightPrimary was made the
    // active one above, which leaves RightSecondary.
    EXPECT_EQ(Mask::GetRelative(Index::LeftSecondary, MxRenderingLayerRelative::InactiveOpponent),
              Index::RightSecondary);
    EXPECT_THROW(Mask::GetTeammate(Index::DefaultFighter), base::ArgumentError);

    using Fighter = MxFighterRenderingLayerIndex;
    // Without any authored bits the result is DefaultFighter. 128 + 8 also contains LeftPrimary's
    // bit 3, yet Contact wins. An authored 8 names the same fighter as ByDefault and is replaced
    // by Own, whereas an authored 1 yields ByDefault even though Own is set.
    const struct {
        int Authored;
        Fighter ByDefault, Own;
        Index Expected;
    } cases[] = {{0, Fighter(), Fighter(), Index::DefaultFighter},
                 {128 + 8, Fighter(), Fighter(), Index::Contact},
                 {8, Fighter::LeftPrimary, Fighter::RightSecondary, Index::RightSecondary},
                 {1, Fighter::LeftPrimary, Fighter::RightSecondary, Index::LeftPrimary}};
    for (const auto& [authored, byDefault, own, expected] : cases) {
        EXPECT_EQ(Mask::ResolveLayer(static_cast<MxRenderingLayerType>(authored), byDefault, own),
                  expected);
    }
}

TEST(MxMath, ClampsValuesToHalfFloats) {
    // Starts out empty, which differs from false, so the first Change reports a change and stores
    // the value. The second finds false already there.
    std::optional<bool> value;
    EXPECT_TRUE(MxMath::Change(value, false));
    EXPECT_FALSE(MxMath::Change(value, false));
    // NaN can't be clamped by comparisons alone, as they are all false for it, so it needs a
    // result of its own: 0. Infinity becomes 65504, the largest finite half.
    EXPECT_EQ(MxMath::ClampToHalf(NAN), 0);
    EXPECT_EQ(MxMath::ClampToHalf(INFINITY), 65504);
    // Alpha is limited to 65504 like a plain number, but the color channels have a lower limit: a
    // red of 1000 comes out as 154.
    EXPECT_EQ(MxMath::ClampToHalfLinear(Color{1000, 0, 0, 100000}), (Color{154, 0, 0, 65504}));
}

struct WorldManagerTest : testing::Test {
    // Runs after each test, while the manager and the world still exist, since members are
    // destroyed after the destructor's body. Without these resets the static settings of one test
    // would leak into the next.
    ~WorldManagerTest() override {
        MxRenderingConfig::Instance = {};
        MxRendererWorldContext::SubStateId = MxRendererWorldSubStateId::Fight;
        engine::QualitySettings::Current() = {};
        // The frame rate test switches the platform to 11.
        engine::Device::Current().Platform = 13;
    }
    engine::World world;
    // Declared after the world, so it is constructed when the world already exists and destroyed
    // before it.
    MxRendererWorldManager manager;
};

TEST_F(WorldManagerTest, TheScreensWorkloadDeterminesTheQuality) {
    auto& config = MxRenderingConfig::Instance;
    // Requested samples are rounded down to a power of two between 1 and 8: 6 gives 4, 0 gives 1
    // and 16 gives 8. The shader LOD is a fraction of 1000, so 0.25 becomes 250. That lowest
    // fraction also turns the main shadows off.
    const struct {
        int Msaa;
        float Lod;
        int Samples, MaximumLod;
        bool HasShadows;
    } cases[] = {{6, 0.25f, 4, 250, false}, {0, 0.6f, 1, 600, true}, {16, 1, 8, 1000, true}};
    for (const auto& [msaa, lod, samples, maximum, hasShadows] : cases) {
        config.desiredScreenWorkload = {true, msaa, lod, 0.5f};
        manager.Update();
        EXPECT_EQ(engine::QualitySettings::Current().Samples, samples);
        EXPECT_EQ(engine::QualitySettings::Current().MaximumShaderLod, maximum);
        EXPECT_EQ(manager.Has(MxPipelineFlags::ShadowMain), hasShadows);
    }
    // The cases above place the switch for shadows somewhere above 0.25 and no higher than 0.6. At
    // 0.5, the override has to leave the flag set.
    config.desiredScreenWorkload.shaderLod = 0.5f;
    config.pipelineFlagOverrides = {MxPipelineFlags::ShadowMain, MxPipelineFlags::ShadowMain};
    manager.Update();
    EXPECT_TRUE(manager.Has(MxPipelineFlags::ShadowMain));
}

TEST_F(WorldManagerTest, MenusAndSlowFightsGetFewerFrames) {
    auto& config = MxRenderingConfig::Instance;
    MxRendererWorldContext::SubStateId = MxRendererWorldSubStateId::FightResultsScreen;
    manager.Update();
    EXPECT_EQ(world.TargetFrameRate, 30);
    // The results screen lowers the frame rate and also turns the cameras off.
    EXPECT_FALSE(manager.camerasEnabled);
    config.targetFrameRate = MxPlayerConnectionFps::Fps60;
    manager.Update();
    EXPECT_EQ(world.TargetFrameRate, 60);
    // targetFrameRate still asks for 60 here, so this shows that the override takes precedence
    // over it.
    config.targetFrameRateOverride = 45;
    manager.Update();
    EXPECT_EQ(world.TargetFrameRate, 45);

    // Drops the frame rates set above. The override of 45 would otherwise hide what the cap does.
    config = {};
    config.fightFramerateCap.enabledPlatforms = MxPlatformFlags::Android;
    // The cap is enabled for Android alone, so the device has to report a matching platform.
    engine::Device::Current().Platform = 11;
    world.Clock.realtime = 1;
    // Simulates a steady frame rate by moving the clock by hand: play(3, 50) makes 150 updates
    // that are 0.02 s apart.
    const auto play = [&](int seconds, int frames) {
        for (int i = 0; i < seconds * frames; ++i) {
            world.Clock.realtime += 1.0 / frames;
            manager.Update();
        }
    };
    MxRendererWorldContext::SubStateId = MxRendererWorldSubStateId::Fight;
    // Six slow seconds with a fast one between them leave the target at 60. Two more make five
    // slow seconds in a row, and the target drops to 30. What counts is thus not the total of slow
    // time, but how long it lasts without a break.
    play(3, 50);
    play(1, 60);
    play(3, 50);
    EXPECT_EQ(world.TargetFrameRate, 60);
    play(2, 50);
    EXPECT_EQ(world.TargetFrameRate, 30);
    // The cap belongs to the fight itself. Its outro gets the full rate again with the next
    // update, although no fast frames were played.
    MxRendererWorldContext::SubStateId = MxRendererWorldSubStateId::FightOutroLeft;
    manager.Update();
    EXPECT_EQ(world.TargetFrameRate, 60);
}

TEST(MxTransformRequester, CopiesTransformsInItsStepOfTheFrame) {
    engine::World world;
    world.CreateScene("scene");
    MxPlayerLoopHooks::EnsureInstalled(world.Loop);
    // Installing is repeated on purpose: a loop that already has the hooks must still work.
    MxPlayerLoopHooks::EnsureInstalled(world.Loop);
    Node& camera = Node::Create("camera");
    camera.AddComponent<engine::Camera>();
    camera.AddComponent<MxCamera>();
    camera.SetPosition({1, 2, 3});
    Node& hips = Node::Create("hips");
    hips.SetPosition({5, 0, 0});
    auto& character = Node::Create("character").AddComponent<MxCharacterPlaces>();
    character.transforms.Hips = hips;
    using Bits = MxTransformRequester::PropertyBits;
    // The config is assigned after the component was added, so a requester has to read it during
    // the frame and not when it is created.
    const auto add = [](MxTransformRequester::Config config) -> MxTransformRequester& {
        auto& requester = Node::Create("follows").AddComponent<MxTransformRequester>();
        requester.config = config;
        return requester;
    };
    // This layer has no teammate.
    add({.source = MxTransformRequester::Source::Character,
         .requestedProperties = Bits::Position,
         .characterTarget = MxRenderingLayerRelative::Teammate})
        .RenderingLayerIndex = Index::DefaultFighter;
    auto& byCharacter = add({.source = MxTransformRequester::Source::Character,
                             .requestedProperties = Bits::Position,
                             .localPosition = {0, 1, 0}});
    // No source is given, so this covers the default, which follows the camera.
    auto& byCamera = add({.requestedProperties = Bits::Position, .localPosition = {0, 0, 2}});
    // One step has to suffice for both copies. It must also get past the requester without a
    // teammate, although Mask::GetTeammate throws for that layer.
    world.Step();
    // Hips at (5, 0, 0) plus the offset (0, 1, 0). For the camera it is (1, 2, 3) plus (0, 0, 2).
    // Nothing is rotated, so local offsets equal offsets in the world.
    EXPECT_EQ(byCharacter.SceneNode().Position(), Vector3(5, 1, 0));
    EXPECT_EQ(byCamera.SceneNode().Position(), Vector3(1, 2, 5));
}

TEST(MxShadowController, CoversTheAreaInFrontOfTheCamera) {
    engine::World world;
    world.CreateScene("scene");
    Node& node = Node::Create("camera");
    node.SetPosition({0, 1, -10});
    const auto& camera = node.AddComponent<engine::Camera>();
    engine::ShadowSlice slice;
    // The volume is 10 wide, so with 100 texels each covers 0.1, the tolerance used below. The
    // middle of its depth range from 1 to 21 is 11.
    slice.Projection = Matrix4x4::Ortho(-5, 5, -5, 5, 1, 21);
    slice.Resolution = 100;
    slice.SplitData.Sphere = {0, 0, 0, 10};
    slice.SplitData.PlaneCount = 5;
    MxShadowControllerImpl controller;
    const MxMainLight light{.eulerAngles = {90, 0}};
    // ApplyCascade gets just an index and a slice. The camera, the light and the culling override
    // come from the preceding BeginCamera.
    controller.BeginCamera(camera, light, std::nullopt);
    const engine::ShadowSlice own = slice;
    // Without an override, cascade 2 keeps the view it came with, whereas cascade 0 is moved to
    // the area in front of the camera.
    controller.ApplyCascade(2, slice);
    EXPECT_EQ(slice.View, own.View);
    controller.ApplyCascade(0, slice);
    // The camera at z = -10 looks along +z, so this point is 7 in front of it.
    const Vector3 focus{0, 1, -3};
    const Vector3 seen = slice.View.MultiplyPoint3x4(focus);
    // A view looks along its negative z axis. The focus lies in the middle of the depth range,
    // hence -11.
    EXPECT_NEAR(seen.z, -11, 0.01f);
    EXPECT_LT(std::hypot(seen.x, seen.y), 0.1f);  // at most a texel off the center
    EXPECT_EQ(slice.SplitData.PlaneCount, 0);
    // The sphere moves to the focus but keeps its radius of 10.
    EXPECT_EQ(slice.SplitData.Sphere, Vector4(0, 1, -3, 10));

    // The counter is static and may have been raised before, so only its increase is compared.
    const int applied = MxRendererWorldContext::ShadowCullingOverrideAppliedCount;
    controller.BeginCamera(camera, light, MxShadowCullingOverride{{7, 0, 0}, 3});
    controller.ApplyCascade(3, slice);
    EXPECT_EQ(slice.SplitData.Sphere, Vector4(7, 0, 0, 3));
    EXPECT_EQ(MxRendererWorldContext::ShadowCullingOverrideAppliedCount, applied + 1);

    // Halves are rounded to even.
    for (const auto& [origin, expected] : {std::pair{2.5f, 2.f}, {3.5f, 4.f}}) {
        // Clip space is 2 wide, so one of 100 texels covers 0.02 of it, and with this scale one
        // unit is exactly one texel. The translations are therefore texel counts: 2.5 goes to 2
        // and 3.5 to 4. Always rounding halves up would give 3 for the first.
        Matrix4x4 view = Matrix4x4::Translate({origin, 0, 0});
        MxValkMatrix::SnapViewToTexel(view, Matrix4x4::Scale({0.02f, 0.02f, 1}), 100, 100);
        EXPECT_NEAR(view(0, 3), expected, 1e-4f);
    }
    MxRenderingConfig::Instance = {};
}

TEST(MxMainLight, MatchesTheScenesDirectionalLight) {
    engine::World world;
    world.CreateScene("scene");
    auto& sun = Node::Create("sun").AddComponent<engine::Light>();
    // Covers a light that points down, one that points up and one that points straight down, where
    // yaw no longer affects the direction.
    for (const Vector3 angles : {Vector3{40, 35, 0}, {-20, 200, 0}, {90, 0, 0}}) {
        sun.SceneNode().SetRotation(engine::Quaternion::Euler(angles.x, angles.y, angles.z));
        const MxMainLight light = MxMainLight::Of({&sun, {0.5f, 2, 0, 1}});
        // Directions are compared and not angles, since different angles can describe the same
        // direction.
        EXPECT_LT(Distance(light.Direction(), sun.SceneNode().Forward()), 1e-3f);
        // The brightest channel, 2, becomes the intensity and the color is divided by it: 0.5 / 2
        // is 0.25. Their product is the original color.
        EXPECT_EQ(light.intensity, 2);
        EXPECT_EQ(light.color.r, 0.25f);
    }
}

TEST(MxSceneBuildConfig, CombinesStaticMeshes) {
    engine::World world;
    world.CreateScene("scene");
    engine::Shader shader("Shader", "#pragma pass Test");
    engine::Material stone(shader), wood(shader), glass(shader), lead(shader);
    const auto cube = engine::Mesh::Cube(), window = engine::Mesh::Cube();
    // Splits the cube's 36 indices into two halves, so that the mesh needs two materials.
    window->SubMeshes = {{0, 18}, {18, 18}};
    auto& config = Node::Create("config").AddComponent<MxSceneBuildConfig>();
    // The offset shows that the combined mesh stays in place in the world: its bounds below are
    // still centered at z = 0.
    config.SceneNode().SetPosition({0, 0, 5});
    const auto add = [&](engine::Material& look, Vector3 at) -> engine::MeshRenderer& {
        Node& node = Node::Create("thing");
        node.SetPosition(at);
        // Mirroring reverses the winding of triangles, which combining has to make up for.
        node.SetLocalScale({-1, 1, 1});
        auto& shown = node.AddComponent<engine::MeshRenderer>();
        shown.Mesh = *cube;
        shown.SharedMaterials = {look};
        config.runtimeStaticBatching.runtimeStaticBatch.emplace_back(node);
        return shown;
    };
    // The two stone cubes can be combined. The wooden one has no partner. The glass pane shares
    // its material only with `framed`, which can't join because of its second material, so the
    // pane stays alone as well.
    const auto &first = add(stone, {1, 0, 0}), &second = add(stone, {3, 0, 0}),
               &alone = add(wood, {}), &pane = add(glass, {});
    auto& framed = add(glass, {});
    framed.Mesh = *window;
    framed.SharedMaterials = {glass, lead};
    auto& other = Node::Create("baked").AddComponent<engine::MeshRenderer>();
    // The first entry has no renderer and must be skipped without keeping the second from being
    // applied.
    config.rendererInitializer.rendererEntries = {
        {"gone", nullptr, {}, {}, 0, {}},
        {"baked", other, {1, 2, 3}, {4, 4, 4}, 7, {0.5f, 0.5f, 0, 0}}};
    config.runtimeStaticBatching.meshBatchingMode = MxMeshBatchingMode::StaticRuntime;
    // Applies the renderer entries and builds the batches, so the config has to be complete by
    // now.
    world.Step();
    EXPECT_EQ(other.LightmapIndex, 7);
    EXPECT_EQ(other.WorldBounds().center, Vector3(1, 2, 3));
    // The sources are turned off, since the combined mesh would otherwise be drawn on top of them.
    EXPECT_FALSE(first.Enabled() || second.Enabled());
    EXPECT_TRUE(alone.Enabled());
    EXPECT_TRUE(framed.Enabled() && pane.Enabled()) << "no other mesh has the material `lead`";
    const auto* whole = config.SceneNode().GetComponentInChildren<engine::MeshRenderer>();
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->WorldBounds(),
              engine::Bounds::FromMinMax({0.5f, -0.5f, -0.5f}, {3.5f, 0.5f, 0.5f}));
    // Mirrored objects still show their outside.
    const engine::Mesh& mesh = *whole->Mesh;
    // Two cubes with 12 triangles each.
    EXPECT_EQ(MxValkMesh::CountTriangles(mesh), 24);
    for (size_t i = 0; i < mesh.Indices.size(); i += 3) {
        const Vector3 a = mesh.Positions[mesh.Indices[i]];
        // The cross product of two edges must point the same way as the normal. If the indices of
        // a mirrored cube weren't reordered, it would point inwards.
        EXPECT_GT(Dot(Cross(mesh.Positions[mesh.Indices[i + 1]] - a,
                            mesh.Positions[mesh.Indices[i + 2]] - a),
                      mesh.Normals[mesh.Indices[i]]),
                  0);
    }
}

TEST(MxValkMesh, DeterminesWhetherATriangleIsVisibleFromABox) {
    using MxValkMesh::CullMode;
    const engine::Bounds above = engine::Bounds::FromMinMax({-1, 1, -1}, {1, 2, 1});
    const Vector3 a{0, 0, 0}, b{0, 0, 1}, c{1, 0, 0};  // faces up
    // The box lies entirely on the side the triangle faces, so culling back faces keeps it and
    // culling front faces drops it. Mirroring swaps the two results, and without culling the side
    // doesn't matter.
    const struct {
        CullMode Cull;
        bool IsMirrored, IsVisible;
    } cases[] = {{CullMode::Back, false, true},
                 {CullMode::Back, true, false},
                 {CullMode::Front, false, false},
                 {CullMode::Front, true, true},
                 {CullMode::Off, false, true}};
    for (const auto& [cull, isMirrored, isVisible] : cases) {
        EXPECT_EQ(MxValkMesh::IsVisibleFromAabb(above, a, b, c, cull, isMirrored), isVisible);
    }
    // These corners lie on one line. A triangle without an area is invisible even if nothing is
    // culled.
    EXPECT_FALSE(MxValkMesh::IsVisibleFromAabb(above, a, b, b * 2, CullMode::Off, false));
}

TEST(MxValkMaterials, ABlendModeKeepsAnOverriddenRenderQueue) {
    engine::Shader shader("Shader", "#pragma pass Test");
    engine::Material material(shader);
    using MxValkMaterials::BlendMode;
    MxValkMaterials::ApplyBlendMode(material, BlendMode::Additive);
    EXPECT_EQ(material.RenderQueue(), 3000);
    EXPECT_EQ(material.Properties.GetInt(MxShaderIds::SrcBlend), 5);
    // From here on a blend mode may change the other properties, such as ZWrite, but not the
    // queue. Cutout thus leaves the 3000 that Additive chose.
    MxValkMaterials::SetRenderQueueOverride(material, true);
    MxValkMaterials::ApplyBlendMode(material, BlendMode::Cutout);
    EXPECT_EQ(material.RenderQueue(), 3000);
    EXPECT_EQ(material.Properties.GetInt(MxShaderIds::ZWrite), 1);
}

TEST(MxValkFormat, FormatsBytesAndEncodesNormals) {
    // 1023 is the last value shown in bytes, and 1536 / 1024 gives 1.5. The sign doesn't affect
    // the choice of unit. PiB is the largest unit, so 1 << 60 stays at 1024 of them.
    const std::pair<std::int64_t, const char*> cases[] = {
        {0, "0.0 B"},        {1023, "1023.0 B"},     {1536, "1.5 KiB"},
        {-2048, "-2.0 KiB"}, {1ll << 50, "1.0 PiB"}, {1ll << 60, "1024.0 PiB"}};
    for (const auto& [bytes, text] : cases) EXPECT_EQ(MxValkFormat::FormatBytes(bytes), text);
    // Octahedral encoding folds half of the sphere outwards, where signs are easily lost. Hence
    // the zero and negative components. All three have length 1, as decoding returns unit vectors.
    for (const Vector3 n : {Vector3(0, 0, -1), Vector3(0.6f, -0.8f, 0), Vector3(-0.6f, 0, -0.8f)}) {
        EXPECT_LT(Distance(MxValkFormat::OctDecode(MxValkFormat::OctEncode(n)), n), 1e-5f);
    }
    EXPECT_EQ(MxValkBinding::HashArray({}), 1);
}

TEST(MxShaderIds, MatchTheNamesInShaders) {
    // Shaders find these values by name, so an id that belongs to a differently spelled name would
    // set nothing they read.
    EXPECT_EQ(MxShaderIds::MainLightPosition, engine::ToPropertyId("_MainLightPosition"));
    EXPECT_EQ(MxShaderIds::norvu_SHAr, engine::ToPropertyId("norvu_SHAr"));
    EXPECT_EQ(MxLocalKeywords::MX_CHARACTER_DISSOLVE,
              engine::ToPropertyId("MX_CHARACTER_DISSOLVE"));
    EXPECT_EQ(MxSceneNodeLayers::RealtimeReflection(), 7);
    // An unknown layer gives -1, which must not be used as a shift count for a mask.
    EXPECT_EQ(MxSceneNodeLayers::MemberToLayer("Nowhere"), -1);
}

}  // namespace
}  // namespace render
