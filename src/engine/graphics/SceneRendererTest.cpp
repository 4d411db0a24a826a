/*
 * Renders small scenes offscreen and compares single pixels, or a whole reference picture, with
 * what is expected. A test adds nodes with the fixture's helpers, runs frames and reads the screen
 * back, so a failure can come from any step between a component and its pixel. The fixture also
 * collects the log, and a message that a test hasn't taken out fails it at the end. The last two
 * tests check how materials, meshes and images are read, and the one for images needs no
 * application.
 */
#include "engine/graphics/SceneRenderer.h"

#include <GLES3/gl32.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/Json.h"
#include "engine/Application.h"
#include "engine/device/Log.h"
#include "engine/graphics/PictureTesting.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/graphics/ReadAssets.h"

namespace engine {
namespace {

struct SceneRendererTest : testing::Test {
    SceneRendererTest()
        : application(
              {.Width = 320, .Height = 180, .Output = ApplicationSettings::Outputs::Offscreen}),
          lit("Lit", base::ReadFile("content/shaders/Lit.glsl")),
          unlit("Unlit", base::ReadFile("content/shaders/Unlit.glsl")) {
        // Messages from constructing the application and the shaders are not recorded, because
        // listening starts after them.
        logging = Log::Listen([this](const Log::Message& message) { logged += message.Text; });
    }
    // A test that provokes messages has to empty the log itself, as with std::exchange below.
    ~SceneRendererTest() override { EXPECT_EQ(logged, ""); }

    Camera& AddCamera(Vector3 position, Vector3 target) {
        Node& node = Node::Create("camera");
        node.Tag = "MainCamera";
        node.SetPosition(position);
        node.SetRotation(Quaternion::LookRotation(target - position));
        return node.AddComponent<Camera>();
    }
    MeshRenderer& AddModel(Mesh& mesh, Material& material, Vector3 position) {
        Node& node = Node::Create(mesh.Name());
        node.SetPosition(position);
        auto& renderer = node.AddComponent<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.SharedMaterials = {material};
        return renderer;
    }
    Light& AddLight(LightKind kind, float intensity) {
        Light& light = Node::Create("light").AddComponent<Light>();
        light.Kind = kind;
        light.Intensity = intensity;
        return light;
    }

    /// Adds a camera that looks straight at the origin, with a picture that is one unit high.
    Camera& AddFlatCamera() {
        Camera& camera = AddCamera({0, 0, -5}, {});
        camera.Orthographic = true;
        // This is half the height of the picture, so a unit is 180 pixels: a quad of size 1 at the
        // origin covers columns 70 to 250 and the full height.
        camera.OrthographicSize = 0.5f;
        camera.Background = Color::Black;
        return camera;
    }
    /// Returns the color of a pixel, by default the central one, after one frame.
    using Rgb = std::array<int, 3>;
    Rgb ColorAt(int x = 160, int y = 90) {
        application.Run(1);
        const Image image = application.ReadScreen();
        const std::uint8_t* pixel = image.At(x, y);
        return {pixel[0], pixel[1], pixel[2]};
    }
    static constexpr Rgb Black{}, Red{255, 0, 0}, Green{0, 255, 0}, Yellow{255, 255, 0};

    // The order matters: members are destroyed from last to first, so listening ends before the
    // string is gone, and the application outlives the shaders.
    Application application;
    Shader lit, unlit;
    std::string logged;
    base::Subscription logging;
};

TEST_F(SceneRendererTest, DrawsLitModelsSpritesAndTransparentObjects) {
    const auto sphere = Mesh::Sphere(), plane = Mesh::Plane(), cube = Mesh::Cube();
    Image checks(8, 8);
    for (int i = 0; i < 64; ++i) {
        // Since i is 8 * row + column, the sum is odd where row + column is odd: pixels 1 and 8
        // get 255, pixels 0 and 9 get 90.
        const std::uint8_t value = (i / 8 + i) % 2 ? 255 : 90;
        std::fill_n(checks.At(i % 8, i / 8), 3, value);
        checks.At(i % 8, i / 8)[3] = 255;
    }
    Texture floor(checks, {.Filter = FilterMode::Point});
    Image arrowImage(16, 16);  // points up
    for (int y = 0; y < 16; ++y) {
        for (int x = 8 - y / 2; x < 8 + y / 2; ++x) {
            std::copy_n(std::array<std::uint8_t, 4>{255, 220, 0, 255}.data(), 4,
                        arrowImage.At(x, y));
        }
    }
    Texture arrow(arrowImage, {.Filter = FilterMode::Point});
    Sprite sprite(arrow, {}, {0.5f, 0}, 16);

    Material red(lit), ground(lit), glass(unlit), flat(unlit);
    red.Properties.SetColor(ToPropertyId("_BaseColor"), {0.9f, 0.2f, 0.1f, 1});
    ground.Properties.SetTexture(ToPropertyId("_BaseMap"), &floor);
    glass.Properties.SetColor(ToPropertyId("_BaseColor"), {0.2f, 0.6f, 1, 0.5f});

    AddCamera({0, 2.5f, -5}, {0, 0.5f, 0});
    AddLight(LightKind::Ambient, 0.3f);
    AddLight(LightKind::Directional, 0.9f).SceneNode().SetRotation(Quaternion::Euler(50, -40, 0));
    AddModel(*plane, ground, {});
    AddModel(*sphere, red, {-1, 0.5f, 0});
    AddModel(*cube, red, {1, 0.5f, 1}).SceneNode().SetRotation(Quaternion::Euler(0, 30, 0));
    AddModel(*cube, glass, {0.2f, 0.5f, -1}).SceneNode().SetLocalScale({1, 1, 0.1f});
    auto& tinted = AddModel(*sphere, red, {2.2f, 0.5f, 0});
    PropertySet green;
    green.SetColor(ToPropertyId("_BaseColor"), {0.1f, 0.8f, 0.2f, 1});
    // Replaces the color for this renderer only; the other sphere and the cube share the same
    // material and have to stay red.
    tinted.SetPropertyBlock(green);
    auto& shown = Node::Create("arrow").AddComponent<SpriteRenderer>();
    shown.Sprite = sprite;
    shown.SharedMaterials = {flat};
    shown.SceneNode().SetPosition({-2.4f, 0, 0});

    application.Run(2);
    EXPECT_TRUE(LooksLike(application.ReadScreen(), "engine/graphics/SceneRendererTest.png"));
    EXPECT_TRUE(tinted.IsVisible());
    tinted.SceneNode().SetPosition({0, 0, -20});
    application.Run(2);
    EXPECT_FALSE(tinted.IsVisible());
    tinted.SceneNode().SetPosition({});
    // The sphere is in view again, but an object that only casts shadows doesn't count as visible.
    tinted.ShadowMode = ShadowMode::ShadowsOnly;
    application.Run(2);
    EXPECT_FALSE(tinted.IsVisible());
}

TEST_F(SceneRendererTest, ACameraCanRenderIntoATextureForAnotherCamera) {
    const auto quad = Mesh::Quad();
    Texture target({.Width = 64, .Height = 64, .IsTarget = true, .DepthBits = 16, .Samples = 4});
    Material red(unlit), screen(unlit);
    red.Properties.SetColor(ToPropertyId("_BaseColor"), {1, 0, 0, 1});
    screen.Properties.SetTexture(ToPropertyId("_BaseMap"), &target);
    // The first camera sees a red square in its upper left quarter.
    Camera& first = AddCamera({100, 0, -5}, {100, 0, 0});
    first.Orthographic = true;
    first.OrthographicSize = 1;
    first.Background = {0, 0, 1, 1};
    first.Target = target;
    AddModel(*quad, red, {99.5f, 0.5f, 0});
    Camera& second = AddCamera({0, 0, -5}, {0, 0, 0});
    second.Orthographic = true;
    second.OrthographicSize = 0.5f;
    second.Depth = 1;
    second.Background = Color::Black;
    AddModel(*quad, screen, {});

    application.Run(1);
    const Image image = application.ReadScreen();
    // The textured quad covers columns 70 to 250, so (110, 40) lies 22 % from its left and upper
    // edges, in the red quarter. The two blue points would reveal a flipped picture, and column 10
    // shows the second camera's background.
    const struct {
        int X, Y;
        std::array<int, 3> Color;
    } expected[] = {{110, 40, {255, 0, 0}},
                    {210, 40, {0, 0, 255}},
                    {110, 140, {0, 0, 255}},
                    {10, 90, {0, 0, 0}}};
    for (const auto& [x, y, color] : expected) {
        const std::uint8_t* pixel = image.At(x, y);
        EXPECT_EQ((std::array<int, 3>{pixel[0], pixel[1], pixel[2]}), color) << x << ", " << y;
    }
}

// A pass that paints everything in one color.
std::string Pass(const char* color, const char* states = "",
                 const char* mode = "UniversalForward") {
    return std::string("#pragma pass Paint LightMode=") + mode + "\n#pragma state " + states +
           "\n#ifdef VERTEX\nvoid main() { gl_Position = ToClip(aPosition); }\n#else\n"
           "void main() { oColor = vec4(" +
           color + ", 1); }\n#endif\n";
}

TEST_F(SceneRendererTest, DrawsAllForwardPassesInOrderAndMirroredModels) {
    Shader shader("Passes", Pass("1,0,0") + Pass("0,0,1", "", "ShadowCaster") +
                                Pass("0,1,0", "SrcBlend=One DstBlend=One"));
    Material material(shader);
    const auto quad = Mesh::Quad();
    AddFlatCamera();
    Node& outer = Node::Create("outer");
    Node& node = AddModel(*quad, material, {}).SceneNode();
    node.SetParent(&outer);
    EXPECT_EQ(ColorAt(), Yellow);
    // A negative scale reverses the winding of the triangles on the screen. Culling has to take
    // this into account, or the front would disappear.
    outer.SetLocalScale({-1, 1, 1});
    EXPECT_EQ(ColorAt(), Yellow);
    node.SetLocalRotation(Quaternion::Euler(0, 180, 0));  // now its back is visible
    EXPECT_EQ(ColorAt(), Black);
}

TEST_F(SceneRendererTest, AppliesTheRenderStatesOfAShader) {
    const auto quad = Mesh::Quad();
    AddFlatCamera();
    // The first pass leaves (1, 0, 0), and the second paints (0, 1, 0) at the same depth. With
    // OneMinusDstColor, green is multiplied by 1 - 0 and added to the red, which gives yellow. The
    // larger components also give yellow, the smaller ones black. At equal depth Less rejects the
    // second pass, and GEqual lets it replace the first.
    const struct {
        const char* States;
        Rgb Expected;
    } cases[] = {{"SrcBlend=OneMinusDstColor DstBlend=One", Yellow},
                 {"BlendOp=Max", Yellow},
                 {"BlendOp=Min", Black},
                 {"ZTest=Less", Red},
                 {"ZTest=GEqual", Green}};
    for (const auto& [states, expected] : cases) {
        Shader shader("States", Pass("1,0,0") + Pass("0,1,0", states));
        Material material(shader);
        Node& node = AddModel(*quad, material, {}).SceneNode();
        EXPECT_EQ(ColorAt(), expected) << states;
        // The shader and the material end with this iteration, and the node would otherwise still
        // be drawn in the next case.
        DestroyNow(node);
    }
}

TEST_F(SceneRendererTest, WidenedLinesHaveTheSameWidthInBothDirections) {
    // Each corner moves along its diagonal by 0.2828 of half the height, 25.5 pixels, which is 0.2
    // * 90 = 18 pixels in either direction.
    Shader shader("Line", R"(#pragma pass Line LightMode=UniversalForward
#ifdef VERTEX
void main() {
    gl_Position = ToClip(aPosition);
    Widen(vec3(sign(aPosition.xy), 0), 0.2828);  // by 18 pixels to each side
}
#else
void main() { oColor = vec4(1, 0, 0, 1); }
#endif
)");
    Material material(shader);
    const auto quad = Mesh::Quad();
    Camera& camera = AddFlatCamera();
    AddModel(*quad, material, {}).SceneNode().SetLocalScale({0.5f, 0.5f, 1});  // 90 pixels
    // The viewport keeps its height, so the quad stays 90 pixels wide while the aspect ratio
    // changes. Its widened edge is 45 + 18 = 63 pixels from the middle, between the probes at 61
    // and 65.
    for (const int width : {320, 240, 160}) {
        camera.Viewport.width = static_cast<float>(width) / 320;
        const int middle = width / 2;
        EXPECT_EQ(ColorAt(middle, 90 - 45 - 16), Red) << width;
        EXPECT_EQ(ColorAt(middle, 90 - 45 - 20), Black) << width;
        EXPECT_EQ(ColorAt(middle - 45 - 16), Red) << width;
        EXPECT_EQ(ColorAt(middle - 45 - 20), Black) << width;
    }
}

TEST_F(SceneRendererTest, LightsCastShadows) {
    const auto plane = Mesh::Plane(), cube = Mesh::Cube();
    Material white(lit);
    white.Properties.SetFloat(ToPropertyId("_Smoothness"), 0);
    // Looks down. The small offset in z keeps the view from being exactly vertical, where the
    // direction of up would be undefined.
    Camera& camera = AddCamera({0, 8, -0.01f}, {});
    camera.Orthographic = true;
    camera.OrthographicSize = 4.5f;  // 20 pixels per meter
    AddModel(*plane, white, {});
    AddModel(*cube, white, {0, 1.5f, 0}).SceneNode().SetLocalScale({2, 0.2f, 2});
    Light& sun = AddLight(LightKind::Directional, 1);
    // The light falls at 45 degrees, so the cube, 1.4 to 1.6 meters above the ground, shades it
    // from x = 0.4 to 2.6 meters. That is pixels 168 to 212, of which the cube itself hides those
    // up to 180. Pixel 200 is in shadow, and pixel 120 is on the lit side.
    sun.SceneNode().SetRotation(Quaternion::Euler(45, 90, 0));  // towards +x
    const Rgb lightened = ColorAt(200, 90);
    EXPECT_GT(lightened[0], 200);
    sun.CastsShadows = true;
    EXPECT_EQ(ColorAt(200, 90), Black);  // 1.5 meters from the cube's center
    EXPECT_EQ(ColorAt(120, 90), lightened);
    // A distance of 0 turns the sun's shadows off. The settings outlive the test, so they are
    // restored below.
    QualitySettings::Current().ShadowDistance = 0;
    EXPECT_EQ(ColorAt(200, 90), lightened);
    QualitySettings::Current() = {};

    sun.SetEnabled(false);
    Light& lamp = AddLight(LightKind::Spot, 20);
    lamp.SpotAngle = 90;
    lamp.CastsShadows = true;
    // From 4 meters up, with a half angle of 45 degrees, the cone lights a circle with a radius of
    // 4 meters, up to pixel 240. The cube's upper edge at 1.6 meters throws its shadow to 4 / 2.4
    // = 1.67 meters, pixel 193, so 188 is dark and 204 is lit.
    lamp.SceneNode().SetPosition({0, 4, 0});
    lamp.SceneNode().SetRotation(Quaternion::Euler(90, 0, 0));
    EXPECT_EQ(ColorAt(188, 90), Black);  // hidden by the cube, which covers up to pixel 180
    EXPECT_GT(ColorAt(204, 90)[0], 50);
    EXPECT_EQ(ColorAt(250, 90), Black);  // outside the cone
    lamp.Kind = LightKind::Point;
    EXPECT_GT(ColorAt(250, 90)[0], 20);
}

TEST_F(SceneRendererTest, TheSkyboxLiesBehindEverything) {
    Shader sky("Sky", Pass("0,1,0", "ZWrite=Off"));
    Material skybox(sky), white(unlit);
    const auto quad = Mesh::Quad();
    Camera& camera = AddCamera({0, 0, -5}, {});
    camera.Clear = ClearMode::Skybox;
    camera.Background = Color::Black;
    EXPECT_EQ(ColorAt(), Black);
    camera.Skybox = skybox;
    AddModel(*quad, white, {});
    EXPECT_EQ(ColorAt(10, 10), Green);
    EXPECT_NE(ColorAt(), Green);
}

TEST_F(SceneRendererTest, ErrorsNameTheLineOfTheFile) {
    Shader shader("Broken", Pass("1,0,0") + Pass("nothing"));  // the error is in line 13
    Material material(shader);
    const auto quad = Mesh::Quad();
    AddFlatCamera();
    AddModel(*quad, material, {});
    application.Run(1);
    EXPECT_NE(std::exchange(logged, "").find(":13("), std::string::npos);
    EXPECT_EQ(ColorAt(), Red);  // the other pass is drawn
    EXPECT_EQ(logged, "");

    // GL_NONE is no capability, so OpenGL records GL_INVALID_ENUM, 0x0500. Two frames have to
    // report it just once.
    glEnable(GL_NONE);
    application.Run(2);
    EXPECT_EQ(std::exchange(logged, ""), "The graphics device reports error 0x0500");
}

TEST_F(SceneRendererTest, AChangedMeshIsDrawnAsItIsNow) {
    Material material(unlit);
    const auto mesh = Mesh::Quad();
    AddFlatCamera();
    AddModel(*mesh, material, {});
    const Rgb white{255, 255, 255};
    EXPECT_EQ(ColorAt(120, 50), white);
    EXPECT_EQ(ColorAt(200, 130), white);
    const auto triangles = mesh->Indices;
    // Leaves one of the two triangles, so exactly one of the probed corners, lower left or upper
    // right, is still white.
    mesh->Indices.resize(3);
    mesh->Apply();
    EXPECT_NE(ColorAt(120, 130) == white, ColorAt(200, 50) == white);
    mesh->Indices = triangles;
    mesh->Colors.assign(4, {0, 1, 0, 1});
    for (Vector3& corner : mesh->Positions) corner.x += 1;
    mesh->Apply();
    EXPECT_EQ(ColorAt(), Black);
    EXPECT_EQ(ColorAt(300), Green);
    mesh->Colors.pop_back();
    EXPECT_THROW(mesh->Apply(), base::FormatError);
}

TEST_F(SceneRendererTest, SortsTransparentObjectsByDistanceThenByAge) {
    const auto quad = Mesh::Quad();
    Material white(unlit), green(unlit), red(unlit);
    green.Properties.SetColor(ToPropertyId("_BaseColor"), {0, 1, 0, 1});
    red.Properties.SetColor(ToPropertyId("_BaseColor"), {1, 0, 0, 1});
    Camera& camera = AddFlatCamera();
    // These quads all have the same distance. There are more than the 16 elements up to which
    // common versions of std::sort happen to keep the order of equal ones, so a missing tie-break
    // can show.
    for (int i = 0; i < 20; ++i) AddModel(*quad, white, {});
    AddModel(*quad, green, {});
    EXPECT_EQ(ColorAt(), Green);
    AddModel(*quad, red, {0, 0, 1});
    EXPECT_EQ(ColorAt(), Green);
    // The viewer is now at z = 5, at distance 4 from the red quad and 5 from the green one, so red
    // is drawn last.
    camera.ViewOverride = Matrix4x4::Translate({0, 0, -5});  // from the other side
    EXPECT_EQ(ColorAt(), Red);
}

TEST_F(SceneRendererTest, PropertiesOfEarlierDrawsAreReset) {
    Shader shader("Values", R"(#pragma pass Forward LightMode=UniversalForward
uniform mat4 _Matrix;
uniform vec4 _List[2];
#ifdef VERTEX
void main() { gl_Position = ToClip(aPosition); }
#else
void main() { oColor = vec4(_Matrix[3].x, _List[1].y, 0, 1); }
#endif
)");
    Material material(shader);
    const auto quad = Mesh::Quad();
    AddFlatCamera();
    PropertySet values;
    // The shader shows one component of each property: the translation's x = 1 becomes red, and
    // the second vector's y = 1 becomes green.
    values.SetMatrix(ToPropertyId("_Matrix"), Matrix4x4::Translate({1, 0, 0}));
    values.Set(ToPropertyId("_List"), std::vector<Vector4>{{}, {0, 1, 0, 0}});
    AddModel(*quad, material, {-0.5f, 0, 0}).SetPropertyBlock(values);
    auto& second = AddModel(*quad, material, {0.5f, 0, 0});
    EXPECT_EQ(ColorAt(100), Yellow);
    // The second quad sets neither property, so values left over from the first would make it
    // yellow instead of black.
    EXPECT_EQ(ColorAt(220), Black);
    values.Set(ToPropertyId("_List"), std::vector<Vector4>{{1, 1, 1, 1}});  // too short
    second.SetPropertyBlock(values);
    // The element that the short list lacks has to be 0 again, not the 1 of the first quad.
    EXPECT_EQ(ColorAt(220), Red);
}

TEST_F(SceneRendererTest, ThePictureStaysWhileCamerasAreSuspended) {
    struct Suspendable : RendererData {
        bool IsSuspended = false;
        bool KeepsPicture() const override { return IsSuspended; }
    } data;
    application.Scenes().SetData(&data);
    Camera& camera = AddFlatCamera();
    camera.Background = {1, 0, 0, 1};
    EXPECT_EQ(ColorAt(), Red);
    data.IsSuspended = true;
    camera.Background = {0, 1, 0, 1};
    EXPECT_EQ(ColorAt(), Red);
    camera.SetEnabled(false);
    EXPECT_EQ(ColorAt(), Red);
    // Without a camera, the first frame that isn't suspended clears the picture, and suspending
    // again doesn't bring the red one back.
    data.IsSuspended = false;
    EXPECT_EQ(ColorAt(), Black);
    data.IsSuspended = true;
    EXPECT_EQ(ColorAt(), Black) << "there was no picture any more";
    // The data is a local variable that ends before the application does.
    application.Scenes().SetData(nullptr);
}

TEST_F(SceneRendererTest, ACameraWithADestroyedTargetDrawsNothing) {
    auto target = std::make_unique<Texture>(
        TextureSettings{.Width = 8, .Height = 8, .IsTarget = true, .Samples = 4});
    Camera& camera = AddFlatCamera();
    camera.Background = {1, 0, 0, 1};
    camera.Target = *target;
    EXPECT_EQ(ColorAt(), Black);
    // A destroyed target is different from none: the camera must not fall back to the screen until
    // the target is set to null.
    target = nullptr;
    EXPECT_EQ(ColorAt(), Black);
    camera.Target = nullptr;
    EXPECT_EQ(ColorAt(), Red);
}

TEST_F(SceneRendererTest, ConvertsPointsBetweenWorldAndScreen) {
    Camera& camera = AddCamera({0, 0, -10}, {0, 0, 0});
    EXPECT_EQ(Camera::Main(), &camera);
    camera.FieldOfView = 90;
    EXPECT_EQ(camera.WorldToScreen({0, 0, 0}), Vector3(160, 90, 10));
    // With 90 degrees, half the height at distance 10 is 10 * tan(45) = 10 units, so this point
    // lies on the upper edge. The third component is the distance along the view.
    EXPECT_EQ(camera.WorldToViewport({0, 10, 0}), Vector3(0.5f, 1, 10));
    const Vector3 point{1, 2, 3};
    EXPECT_LT(Distance(camera.ScreenToWorld(camera.WorldToScreen(point)), point), 1e-3f);
    camera.Orthographic = true;
    EXPECT_LT(Distance(camera.ScreenToWorld(camera.WorldToScreen(point)), point), 1e-3f);
}

TEST_F(SceneRendererTest, ReadsMaterialsAndMeshes) {
    Texture brick(TextureSettings{});
    const AssetFinder assets = [&](std::string_view address) -> Object* {
        return address == "Lit"     ? static_cast<Object*>(&lit)
               : address == "brick" ? &brick
                                    : nullptr;
    };
    const auto material = ReadMaterial(
        base::ParseJson(R"({"shader": "Lit", "queue": 2450, "keywords": ["_ALPHATEST_ON"],
            "properties": {"_BaseMap": "brick", "_Smoothness": 0.25, "_BaseColor": [1, 0, 0, 1]}})"),
        assets);
    EXPECT_EQ(material->Properties.GetTexture(ToPropertyId("_BaseMap")), &brick);
    EXPECT_EQ(material->GetFloat(ToPropertyId("_Smoothness")), 0.25f);
    EXPECT_EQ(material->GetFloat(ToPropertyId("_Cutoff")), 0.5f);  // the shader's default
    EXPECT_EQ(material->RenderQueue(), 2450);
    EXPECT_THROW(ReadMaterial(base::ParseJson(R"({"shader": "brick"})"), assets),
                 base::FormatError);

    const auto mesh = ReadMesh(
        base::ParseJson(R"({"positions": [0, 0, 0, 0, 1, 0, 1, 0, 0], "triangles": [[0, 1, 2]]})"));
    // Without normals in the data, they are computed from the triangle: (0, 1, 0) x (1, 0, 0) =
    // (0, 0, -1).
    EXPECT_EQ(mesh->Normals.at(0), Vector3(0, 0, -1));
    EXPECT_EQ(mesh->Bounds, Bounds::FromMinMax({0, 0, 0}, {1, 1, 0}));
    // In turn: a position with fewer than three coordinates, an index beyond the single vertex,
    // and missing lists.
    for (const char* broken : {R"({"positions": [0], "triangles": []})",
                               R"({"positions": [0, 0, 0], "triangles": [[0, 0, 1]]})", "{}"}) {
        EXPECT_THROW(ReadMesh(base::ParseJson(broken)), base::FormatError);
    }
}

TEST(Image, SurvivesAPngRoundTripAndRejectsInvalidData) {
    Image image(3, 2);
    for (size_t i = 0; i < image.Pixels.size(); ++i)
        image.Pixels[i] = static_cast<std::uint8_t>(i * 10);
    const std::string png = EncodePng(image);
    EXPECT_EQ(DecodeImage(png).Pixels, image.Pixels);
    for (const std::string& broken :
         {png.substr(0, png.size() / 2), std::string("\xFF\xD8\xFF\x00", 4), std::string("GIF")}) {
        EXPECT_THROW(DecodeImage(broken), base::FormatError);
    }
    // This file claims to contain 16,384 by 2,048 pixels.
    std::string huge = png;
    // Width and height follow the signature, the chunk's length and its type, 8 + 4 + 4 = 16
    // bytes, with the highest byte first: 0x4000 and 0x800.
    huge.replace(16, 8, std::string("\0\0\x40\0\0\0\x08\0", 8));
    const auto header = reinterpret_cast<const Bytef*>(huge.data()) + 12;
    // The chunk's checksum covers its type and 13 bytes of data, 17 in all, and is stored after
    // them at 12 + 17 = 29. It has to match, or the decoder could reject the file as damaged
    // before it looks at the size.
    for (uint32_t i = 0, sum = crc32(0, header, 17); i < 4; ++i) {
        huge[29 + i] = static_cast<char>(sum >> (24 - 8 * i));
    }
    try {
        DecodeImage(huge);
        ADD_FAILURE();
    } catch (const base::FormatError& error) {
        EXPECT_STREQ(error.what(), "PNG: too large");
    }
}

}  // namespace
}  // namespace engine
