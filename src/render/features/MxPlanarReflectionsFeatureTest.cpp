/*
 * Checks by the colors of single pixels that a floor shows the mirror image of objects above it,
 * and that two switches turn it off. The fixture sets up an offscreen application, a camera and a
 * floor; each check then runs two frames and reads the picture back. The configuration and quality
 * settings are global and outlive a test, so the destructor resets them.
 */
#include "render/features/MxPlanarReflectionsFeature.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/graphics/QualitySettings.h"
#include "render/Renderer.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

using engine::Node;

/// A reflecting floor below a camera that looks straight ahead.
struct MxPlanarReflectionsFeatureTest : testing::Test {
    // Members are initialized before this body runs, so plane and floor exist although they are
    // declared further down.
    MxPlanarReflectionsFeatureTest() {
        Node& eye = Node::Create("camera");
        eye.SetPosition({0, 1, -5});
        eye.AddComponent<engine::Camera>().Background = Color::Black;
        Show(*plane, floor);
        auto& look = Node::Create("look").AddComponent<MxEnvironmentSettings>();
        scene = &look.properties.environmentReflections;
        scene->enablePlanarReflections = true;
        scene->resolutionWidth = 64;
    }
    ~MxPlanarReflectionsFeatureTest() override {
        MxRenderingConfig::Instance = {};
        engine::QualitySettings::Current() = {};
    }

    static Node& Show(engine::Mesh& mesh, engine::Material& look) {
        Node& node = Node::Create("thing");
        auto& shown = node.AddComponent<engine::MeshRenderer>();
        shown.Mesh = mesh;
        shown.SharedMaterials = {look};
        // The floor gets this layer too, but its shader has no pass tagged MxReflections, so it
        // isn't drawn into its own reflection.
        node.Layer = MxSceneNodeLayers::RealtimeReflection();
        return node;
    }
    /// `x` and `y` are relative to the picture's size, from the upper left corner.
    std::array<int, 3> ColorAt(float x, float y) {
        application.Run(2);
        const engine::Image image = application.ReadScreen();
        // The factors match the 64 by 64 application, and x and y must stay below 1. For example,
        // 0.85 reads row 54.
        const std::uint8_t* pixel = image.At(static_cast<int>(x * 64), static_cast<int>(y * 64));
        return {pixel[0], pixel[1], pixel[2]};
    }

    // Declared first, so that it exists before the renderer and the shaders are made, and is
    // destroyed after them.
    engine::Application application{
        {.Width = 64, .Height = 64, .Output = engine::ApplicationSettings::Outputs::Offscreen}};
    Renderer renderer{application};
    // Shows green where the reflection's alpha is 0, so a missing reflection can't be mistaken for
    // a red or blue one.
    engine::Shader mirror{"Mirror", R"(#pragma pass Floor LightMode=UniversalForward
#ifdef VERTEX
void main() { gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(mix(vec3(0, 1, 0), Reflection().rgb, Reflection().a), 1); }
#endif
)"};
    engine::Shader plain{"Plain", R"(#pragma property _Look Vector 1 0 0 1
uniform vec4 _Look;
#ifdef VERTEX
void main() { gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = _Look; }
#endif
#pragma pass Plain LightMode=UniversalForward
#pragma pass Mirrored LightMode=MxReflections
)"};
    engine::Material floor{mirror}, red{plain}, blue{plain};
    std::unique_ptr<engine::Mesh> plane = engine::Mesh::Plane(), quad = engine::Mesh::Quad();
    MxEnvironmentReflections* scene = nullptr;
};

TEST_F(MxPlanarReflectionsFeatureTest, AFloorReflectsOnlyObjectsAboveIt) {
    const std::array<int, 3> isRed{255, 0, 0}, isFloor{0, 255, 0};
    Show(*quad, red).SetPosition({0, 1, 0});
    blue.Properties.SetVector(engine::ToPropertyId("_Look"), {0, 0, 1, 1});
    Node& below = Show(*quad, blue);
    // Its mirror image would be at y = 0.25, above the floor. The third check below looks for it,
    // and finds green only if the clip plane has removed it.
    below.SetPosition({0, -0.25f, 0});
    below.SetLocalScale({0.3f, 0.3f, 0.3f});
    for (const float horizon : {0.f, 0.2f}) {
        // The horizon changes the size and stretch of the texture, but must not move the picture
        // on the floor.
        scene->reflectionsHorizon = horizon;
        EXPECT_EQ(ColorAt(0.5f, 0.85f), isRed) << horizon;
        EXPECT_EQ(ColorAt(0.9f, 0.85f), isFloor) << horizon;
        EXPECT_EQ(ColorAt(0.5f, 0.63f), isFloor) << horizon;
    }
    // Reflections are disabled when the device has to save work.
    MxRenderingConfig::Instance.desiredScreenWorkload = {.enabled = true, .shaderLod = 0.9f};
    EXPECT_EQ(ColorAt(0.5f, 0.85f), isFloor);
    // Puts the level of detail back, so that only the scene's own switch can cause the next
    // result.
    MxRenderingConfig::Instance = {};
    scene->enablePlanarReflections = false;
    EXPECT_EQ(ColorAt(0.5f, 0.85f), isFloor);
}

}  // namespace
}  // namespace render
