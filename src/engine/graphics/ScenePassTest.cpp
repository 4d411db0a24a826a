/*
 * Renders two quads offscreen with a custom pipeline and compares three pixels of the middle row.
 * One added pass replaces the color texture, and a later one draws behind the existing objects,
 * which only works if the depth values survive the replacement. The second half makes the first
 * pass throw and expects the picture as if that pass didn't exist.
 */
#include "engine/graphics/ScenePass.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/Application.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

/// Inverts the picture's colors.
struct Invert final : ScenePass {
    Invert() : ScenePass("Invert", PassEvent::BeforePostProcessing) {}
    void Execute(CameraView& view) override {
        view.SetTarget(*view.NextColor());
        view.Blit(view.Color(), material, shader.Passes().front());
        view.TakeNextColor();
        // Throwing after `TakeNextColor` means that the renderer must undo the exchange of the
        // textures as well as the recorded commands.
        if (Fails) throw std::runtime_error("no opposite");
    }
    Shader shader{"Invert", R"(#pragma pass Invert
#pragma state ZWrite=Off ZTest=Always Cull=Off
uniform sampler2D _BlitTexture;
VARYING vec2 vUv;
#ifdef VERTEX
void main() { vUv = aUv; gl_Position = vec4(aPosition.xy * 2.0, 0, 1); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(1.0 - texture(_BlitTexture, vUv).rgb, 1); }
#endif
)"};
    Material material{shader};
    bool Fails = false;
};

/// Draws the objects with this tag behind everything else.
struct Late final : ScenePass {
    Late() : ScenePass("Late", PassEvent::AfterRendering) {}
    void Execute(CameraView& view) override { view.Draw({.Tags = Tags}); }
    std::array<PropertyId, 1> Tags{ToPropertyId("Late")};
};

struct Pipeline final : RendererData {
    void AddRenderPasses(CameraView&, std::vector<ScenePass*>& passes) override {
        // The later pass is added first, so the result also depends on the renderer sorting by
        // event.
        passes.insert(passes.end(), {&Last, &Opposite});
    }
    Invert Opposite;
    Late Last;
};

TEST(ScenePass, ReplacesTheColorBufferAndKeepsTheDepthBuffer) {
    std::string logged;
    const auto logging =
        Log::Listen([&](const Log::Message& message) { logged += message.Text + "\n"; });
    Application application(
        {.Width = 64, .Height = 64, .Output = ApplicationSettings::Outputs::Offscreen});
    Pipeline pipeline;
    application.Scenes().SetData(&pipeline);
    Camera& camera = Node::Create("camera").AddComponent<Camera>();
    camera.SceneNode().SetPosition({0, 0, -5});
    camera.Orthographic = true;
    // Half the height is 1, so 32 pixels make one unit. The front quad covers columns 16 to 48,
    // the back one 32 to 64.
    camera.OrthographicSize = 1;
    camera.Background = {1, 1, 0, 1};
    const auto quad = Mesh::Quad();
    const auto text = [](const char* mode, const char* color) {
        return std::string("#pragma pass Paint LightMode=") + mode +
               "\n#ifdef VERTEX\nvoid main() { gl_Position = ToClip(aPosition); }\n#endif\n"
               "#ifdef FRAGMENT\nvoid main() { oColor = vec4(" +
               color + ", 1); }\n#endif\n";
    };
    Shader near("Near", text("UniversalForward", "0, 1, 1")), far("Far", text("Late", "0, 1, 0"));
    Material front(near), back(far);
    const auto add = [&](Material& look, Vector3 at) {
        auto& shown = Node::Create("thing").AddComponent<MeshRenderer>();
        shown.Mesh = *quad;
        shown.SharedMaterials = {look};
        shown.SceneNode().SetPosition(at);
    };
    add(front, {});
    add(back, {0.5f, 0, 1});  // half hidden
    using Rgb = std::array<int, 3>;
    const auto colors = [&] {
        application.Run(1);
        const Image image = application.ReadScreen();
        std::vector<Rgb> found;
        // These columns show the background, the front quad where it hides the back one, and the
        // back quad alone.
        for (const int x : {2, 32, 56}) {
            const std::uint8_t* pixel = image.At(x, 32);
            found.push_back({pixel[0], pixel[1], pixel[2]});
        }
        return found;
    };
    // Several frames are needed because the two color textures change roles in each one.
    for (int frame = 0; frame < 3; ++frame) {
        // The background and the front quad are inverted, but the green quad isn't, because it is
        // drawn after the inversion.
        EXPECT_EQ(colors(), (std::vector<Rgb>{{0, 0, 255}, {255, 0, 0}, {0, 255, 0}}));
    }
    EXPECT_EQ(std::exchange(logged, ""), "");
    pipeline.Opposite.Fails = true;  // the picture then stays unchanged
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_EQ(colors(), (std::vector<Rgb>{{255, 255, 0}, {0, 255, 255}, {0, 255, 0}}));
    }
    // Three frames failed, but an equal error is logged just once.
    EXPECT_EQ(logged, "Invert: no opposite\n");
    // The pipeline is destroyed before the application, which must not keep a pointer to it.
    application.Scenes().SetData(nullptr);
}

}  // namespace
}  // namespace engine
