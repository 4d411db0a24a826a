/*
 * Checks the OpenGL backend by drawing on an offscreen screen of 16 by 16 pixels and comparing
 * colors that are read back. The fixture builds small shaders from text and records draws in one
 * list. Nothing runs until Shown submits that list, reads one pixel and empties the list for the
 * next round. What the list points to, such as textures and materials, therefore has to live until
 * Shown returns. A message in the log also fails a test, so shader errors show up even when the
 * colors are right.
 */
#include "engine/graphics/GlesBackend.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/graphics/OffscreenContext.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

using Rgb = std::array<int, 3>;
constexpr Rgb Black{}, Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255};

/// Draws squares that cover a screen of 16 by 16 pixels.
struct GlesBackendTest : testing::Test {
    GlesBackendTest() {
        // Starts after the members are constructed, so messages from creating the backend aren't
        // collected.
        logging = Log::Listen([this](const Log::Message& message) { logged += message.Text; });
    }
    ~GlesBackendTest() override { EXPECT_EQ(logged, ""); }

    // The vertex stage doubles the quad's corners to reach from -1 to 1, the whole viewport. Its z
    // of 0 becomes a depth of 0.5. With ZTest=Always and no culling, neither earlier depths nor
    // the winding can hide a square. The color is pasted in front of an alpha of 1, so it must
    // yield three components.
    Shader& Make(const std::string& declares, const std::string& color,
                 const std::string& states = "") {
        return *shaders.emplace_back(std::make_unique<Shader>(
            "Test", "#pragma pass Test\n#pragma state Cull=Off ZTest=Always " + states + "\n" +
                        declares +
                        "\n#ifdef VERTEX\nvoid main() { gl_Position = vec4(aPosition.xy * 2.0, 0, "
                        "1); }\n#endif\n#ifdef FRAGMENT\nvoid main() { oColor = vec4(" +
                        color + ", 1); }\n#endif\n"));
    }
    // The vectors own their elements through pointers, so the returned references stay valid when
    // more shaders or materials are added.
    Material& Look(Shader& shader) {
        return *materials.emplace_back(std::make_unique<Material>(shader));
    }
    // Records a pointer to the material, not its values. The properties that count are those at
    // the time of Shown.
    void Draw(const Material& material) {
        list.Add(CommandList::Draw{.Mesh = quad.get(),
                                   .SubMesh = 0,
                                   .Material = &material,
                                   .Pass = &material.Shader()->Passes().front(),
                                   .ObjectToWorld = {},
                                   .Overrides = nullptr,
                                   .MoreOverrides = nullptr});
    }
    /// Returns the color of a pixel after the list has been executed.
    Rgb Shown(int x = 8, int y = 8) {
        Image image;
        // The read is the last command of the list, so it sees the result of all the draws before
        // it.
        list.Add(CommandList::ReadPixels{&image});
        backend.Submit(list);
        list.Reset();
        const std::uint8_t* pixel = image.At(x, y);
        return {pixel[0], pixel[1], pixel[2]};
    }

    // Members are destroyed in reverse order. The context comes first so that it outlives the
    // backend, the mesh and the shaders, which need it while they exist. Textures that are local
    // to a test are gone even earlier.
    OffscreenContext context;
    GlesBackend backend{16, 16, false};
    std::unique_ptr<Mesh> quad = Mesh::Quad();
    std::vector<std::unique_ptr<Shader>> shaders;
    std::vector<std::unique_ptr<Material>> materials;
    CommandList list;
    std::string logged;
    base::Subscription logging;
};

// All three textures are uploaded in the middle of one draw, while textures for earlier samplers
// are already bound. If an upload used the unit that is active, the second texture would replace
// the first. Each texture supplies one channel, so white appears only if all three are still in
// place.
TEST_F(GlesBackendTest, UploadsKeepTheBindingsOfOtherTextures) {
    Texture first(TextureSettings{}), second(TextureSettings{}), third(TextureSettings{});
    first.SetPixels(0, 0, 1, 1, {255, 0, 0, 255});
    second.SetPixels(0, 0, 1, 1, {0, 255, 0, 255});
    third.SetPixels(0, 0, 1, 1, {0, 0, 255, 255});
    Material& look =
        Look(Make("uniform sampler2D _A;\nuniform sampler2D _B;\nuniform sampler2D _C;",
                  "texture(_A, vec2(0)).r, texture(_B, vec2(0)).g, texture(_C, vec2(0)).b"));
    look.Properties.SetTexture(ToPropertyId("_A"), &first);
    look.Properties.SetTexture(ToPropertyId("_B"), &second);
    look.Properties.SetTexture(ToPropertyId("_C"), &third);
    Draw(look);
    EXPECT_EQ(Shown(), White);
}

// The second draw samples a target that doesn't exist on the device yet, so it is created and
// cleared between two draws. The framebuffer, viewport and scissor of the pass must survive this.
TEST_F(GlesBackendTest, CreatingATargetDuringAPassKeepsThePassState) {
    Texture target({.Width = 4, .Height = 4, .IsTarget = true, .DepthBits = 24});
    Material& look = Look(Make("uniform sampler2D _A;", "texture(_A, vec2(0)).r, 1, 0"));
    look.Properties.SetTexture(ToPropertyId("_A"), &target);
    Material& red = Look(Make("", "1, 0, 0"));
    list.Add(CommandList::Clear{Color::Black, true});
    // Covers the right half only, so column 2 stays black.
    list.Add(CommandList::SetViewport{{8, 0, 8, 16}});
    // The rectangle starts at the bottom, while rows of an image count from the top. It covers
    // rows 8 to 15 of the image, so row 12 is drawn and row 2 isn't.
    list.Add(CommandList::SetScissor{Rect{0, 0, 16, 8}});
    Draw(red);
    Draw(look);
    list.Add(CommandList::SetScissor{});
    Image image;
    list.Add(CommandList::ReadPixels{&image});
    EXPECT_EQ(Shown(2, 12), Black);
    EXPECT_EQ(image.At(12, 12)[1], 255);
    EXPECT_EQ(image.At(12, 2)[0], 0);
}

TEST_F(GlesBackendTest, StencilValuesDecideWhatIsDrawn) {
    // With 24 depth bits a target also has a stencil buffer, which it wouldn't have with 16.
    Texture target({.Width = 16, .Height = 16, .IsTarget = true, .DepthBits = 24, .Samples = 8});
    Material& red = Look(Make("", "1, 0, 0"));
    Material& green = Look(Make("", "0, 1, 0", "StencilRef=5 StencilComp=Equal"));
    // The stencil starts at 0, so 5 >= 0 passes and 5 is written through the mask 4. This leaves 5
    // & 4 = 4.
    const StencilState write{.Reference = 5,
                             .WriteMask = 4,
                             .Compare = CompareFunction::GEqual,
                             .Pass = StencilOp::Replace};
    const struct {
        std::optional<StencilState> Before;
        bool IsCleared;
        Rgb Expected;
    } cases[] = {{write, false, Red},  // 4 isn't 5
                 {StencilState{.Reference = 5, .Pass = StencilOp::Replace}, false, Green},
                 {StencilState{.Reference = 5, .Pass = StencilOp::Replace}, true, Red}};
    for (const auto& [before, isCleared, expected] : cases) {
        list.Add(CommandList::SetTarget{&target});
        list.Add(CommandList::Clear{Color::Black, true});
        list.Add(CommandList::SetStencil{before});
        Draw(red);
        if (isCleared) {
            // A write mask of 0 doesn't protect from being cleared.
            list.Add(
                CommandList::SetStencil{StencilState{.WriteMask = 0, .Pass = StencilOp::Replace}});
            Draw(red);
            list.Add(CommandList::Clear{std::nullopt, true});
        }
        // Ends the override, so that the green shader's own states apply: it draws only where the
        // stencil is 5.
        list.Add(CommandList::SetStencil{});
        Draw(green);
        EXPECT_EQ(Shown(), expected);
    }
}

TEST_F(GlesBackendTest, ShadersSampleCubeVolumeAndDepthTextures) {
    Texture cube({.Shape = TextureShape::Cube});
    for (int side = 0; side < 6; ++side) {
        // Side 2 is the one that faces up the y axis, where the shader looks with (0, 1, 0).
        cube.SetPixels(0, 0, 1, 1, {static_cast<std::uint8_t>(side == 2 ? 255 : 0), 0, 0, 255},
                       side);
    }
    Texture volume({.Filter = FilterMode::Point, .Shape = TextureShape::Volume, .Layers = 2});
    volume.SetPixels(0, 0, 1, 1, {0, 0, 0, 255}, 0);
    // The shader reads at a height of 0.9, which is 1.8 of 2 layers and so falls into layer 1.
    volume.SetPixels(0, 0, 1, 1, {0, 255, 0, 255}, 1);
    EXPECT_ANY_THROW(volume.SetPixels(0, 0, 1, 1, {0, 0, 0, 0}, 2));
    Texture depth({.Width = 4,
                   .Height = 4,
                   .Format = TextureFormat::Depth24,
                   .IsTarget = true,
                   .Compares = true});
    list.Add(CommandList::SetTarget{&depth});
    list.Add(CommandList::Clear{std::nullopt, true});
    Draw(Look(Make("", "0, 0, 0")));  // at half the depth
    list.Add(CommandList::SetTarget{nullptr});
    // A comparison yields 1 if the reference is at most the stored depth. With 0.5 stored, 0.4
    // gives 1 and 0.6 gives 0, so blue is 1. With the default depth of 1 both give 1, and blue is
    // 0.
    Material& look =
        Look(Make("uniform samplerCube _Cube;\nuniform sampler3D _Volume;\nuniform sampler2DShadow "
                  "_Depth;",
                  "texture(_Cube, vec3(0, 1, 0)).r, texture(_Volume, vec3(0.5, 0.5, 0.9)).g, "
                  "texture(_Depth, vec3(0.5, 0.5, 0.4)) - texture(_Depth, vec3(0.5, 0.5, 0.6))"));
    Draw(look);
    EXPECT_EQ(Shown(), Black);  // by default, textures are black and nothing lies in front
    look.Properties.SetTexture(ToPropertyId("_Cube"), &cube);
    look.Properties.SetTexture(ToPropertyId("_Volume"), &volume);
    look.Properties.SetTexture(ToPropertyId("_Depth"), &depth);
    Draw(look);
    EXPECT_EQ(Shown(), White);
    // The volume doesn't fit a cube sampler, so the black default cube is used and only red
    // disappears.
    look.Properties.SetTexture(ToPropertyId("_Cube"), &volume);  // of the wrong kind
    Draw(look);
    EXPECT_EQ(Shown(), (Rgb{0, 255, 255}));
}

TEST_F(GlesBackendTest, AComputePassWritesATexture) {
    // Gets no pixels from the test, so blue can only come from the compute pass.
    Texture output({.Width = 4, .Height = 4, .Format = TextureFormat::RGBA16F});
    Shader shader("Calculation", R"(#pragma pass Test
#pragma compute 4 4 1
layout(rgba16f, binding = 1) writeonly uniform image2D _Output;
void main() { imageStore(_Output, ivec2(gl_GlobalInvocationID.xy), vec4(0, 0, 1, 1)); }
)");
    Material calculation(shader);
    calculation.Properties.SetTexture(ToPropertyId("_Output"), &output);
    // One group of 4 by 4 invocations covers the texture, one pixel for each invocation.
    list.Add(CommandList::Dispatch{&calculation, &shader.Passes().front(), {1, 1, 1}});
    Material& look = Look(Make("uniform sampler2D _A;", "texture(_A, vec2(1)).rgb"));
    look.Properties.SetTexture(ToPropertyId("_A"), &output);
    Draw(look);
    EXPECT_EQ(Shown(), Blue);
}

TEST_F(GlesBackendTest, ConvertsColorsToLinearSpaceAndPassesArrays) {
    const std::string halfRed = "#pragma property _Tint Color 0.5 0 0 1\nuniform vec4 _Tint;";
    // Takes only the first line of the text, which declares the property. The uniform is declared
    // again after the line that begins the pass.
    Shader shader("Tint",
                  halfRed.substr(0, halfRed.find('\n') + 1) +
                      "#pragma pass Test\n#pragma state Cull=Off ZTest=Always\nuniform vec4 "
                      "_Tint;\nuniform vec4 _Values[2];\n#ifdef VERTEX\nvoid main() { "
                      "gl_Position = vec4(aPosition.xy * 2.0, 0, 1); }\n#endif\n#ifdef "
                      "FRAGMENT\nvoid main() { oColor = vec4(_Tint.r, _Values[1].g, 0, 1); "
                      "}\n#endif\n");
    Material material(shader);
    const Vector4 values[] = {{}, {0, 1, 0, 0}};
    list.AddGlobal(ToPropertyId("_Values"), values);
    CommandList whole;
    whole.AddGlobal(ToPropertyId("_Other"), values);
    // After the swap, the commands that run are the appended ones, so the array has to arrive
    // through Append as well.
    whole.Append(list);
    std::swap(list, whole);
    Draw(material);
    // The default 0.5 is an sRGB color: it becomes 0.214 in linear space, and 0.214 * 255 rounds
    // to 55.
    EXPECT_EQ(Shown(), (Rgb{55, 255, 0}));
    // Globals stay in the backend from one list to the next. Only the tint is set here, yet green
    // still comes from the array of the first list.
    list.AddGlobal(ToPropertyId("_Tint"), Vector4{0.5f, 0, 0, 1});
    Draw(material);
    EXPECT_EQ(Shown(), (Rgb{128, 255, 0}));  // global colors are linear already

    // A target with sRGB colors returns the colors that were drawn into it.
    Texture target({.Format = TextureFormat::SRGBA8, .IsTarget = true});
    // Writing 0.214 to an sRGB target encodes it as just under 0.5, which is stored as 127.
    // Without the encoding, 55 would be read.
    list.AddGlobal(ToPropertyId("_Tint"), Vector4{0.214f, 0, 0, 1});
    list.Add(CommandList::SetTarget{&target});
    Draw(material);
    EXPECT_EQ(Shown(0, 0), (Rgb{127, 255, 0}));
}

TEST_F(GlesBackendTest, TheMipLimitSkipsTheLargestLevels) {
    Image checks(8, 8);
    for (int i = 0; i < 64; ++i) {
        // Makes a checkerboard of single pixels, where the first one is black.
        std::fill_n(checks.At(i % 8, i / 8), 4, (i / 8 + i) % 2 ? 255 : 0);
    }
    // The coordinate is the same for all pixels, so the largest level on the device is sampled. It
    // hits the first column of the bottom row, which is white in the full picture.
    Material& look = Look(Make("uniform sampler2D _A;", "texture(_A, vec2(0.07)).rgb"));
    for (const int limit : {0, 1}) {
        // The limit is read when a texture is created on the device, so each round needs a new
        // texture. With a limit of 1, blocks of 2 by 2 pixels are averaged: (0 + 255 + 255 + 0) /
        // 4 = 127.
        QualitySettings::Current().MipLimit = limit;
        Texture texture(checks, {.Filter = FilterMode::Point, .MipMaps = true}, true);
        look.Properties.SetTexture(ToPropertyId("_A"), &texture);
        Draw(look);
        const int expected = limit ? 127 : 255;
        EXPECT_EQ(Shown(), (Rgb{expected, expected, expected}));
    }
    // The settings are shared by the whole process and would otherwise affect later tests.
    QualitySettings::Current() = {};
}

TEST_F(GlesBackendTest, ReportsGpuTimestamps) {
    Material& red = Look(Make("", "1, 0, 0"));
    list.Add(CommandList::MarkTime{7});
    // Gives the device enough work between the marks for their times to differ.
    for (int i = 0; i < 100; ++i) Draw(red);
    list.Add(CommandList::MarkTime{8});
    EXPECT_EQ(Shown(), Red);
    std::vector<RenderBackend::GpuTime> times;
    backend.TakeGpuTimes(times);
    if (times.empty()) GTEST_SKIP() << "this device has no GPU timestamps";
    ASSERT_EQ(times.size(), 2);
    EXPECT_EQ(times[0].Id, 7);
    EXPECT_LT(times[0].Nanoseconds, times[1].Nanoseconds);
}

TEST_F(GlesBackendTest, AMaterialCanBeCopiedAfterItsShaderIsDestroyed) {
    auto shader = std::make_unique<Shader>("Gone", "#pragma pass Test");
    Material material(*shader);
    material.SetRenderQueue(7);
    // Destroys the shader while the material still refers to it. The copy must do without it and
    // keep the queue, which was set on the material itself.
    shader = nullptr;
    const auto copy = material.Copy();
    EXPECT_EQ(copy->Shader(), nullptr);
    EXPECT_EQ(copy->RenderQueue(), 7);
}

}  // namespace
}  // namespace engine
