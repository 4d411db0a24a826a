/*
 * Runs whole frames without output and compares the recorded commands with the expected ones. The
 * fixture sets up an application, a renderer, a camera and two shaders that differ in their queue.
 * Add puts a thing into a rendering layer, and Frame runs one frame and turns the draws of these
 * things into text. Many inputs are static settings, which a test changes before it calls Frame
 * and the fixture's destructor resets.
 */
#include "render/pipeline/MxDrawObjectsPass.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "render/Renderer.h"

namespace render {
namespace {

using engine::CommandList, engine::Node, engine::Ref;
using Layer = MxRenderingLayerType;

/// A scene that isn't really drawn. What a camera draws is checked by the recorded passes and
/// stencil references.
struct MxDrawObjectsPassTest : testing::Test {
    MxDrawObjectsPassTest()
        : application({.Output = engine::ApplicationSettings::Outputs::None}),
          opaque("Opaque", Passes("2000")),
          transparent("Transparent", Passes("3000")),
          renderer(application) {
        // The second layer gets Priority2 and the fourth Priority4. Hence the tests expect the
        // references 4 and 5 for RightPrimary, and 8 and 9 for LeftPrimary.
        MxRenderingLayerMask::SetPrioritizedFighterLayers(
            MxRenderingLayerIndex::RightSecondary, MxRenderingLayerIndex::RightPrimary,
            MxRenderingLayerIndex::LeftSecondary, MxRenderingLayerIndex::LeftPrimary);
        camera = Node::Create("camera").AddComponent<engine::Camera>();
        camera->SceneNode().SetPosition({0, 0, -5});
        camera->SceneNode().AddComponent<MxCamera>();
    }
    // These settings are static and outlive the fixture. Without the reset, a test that disables
    // the cameras would leave empty frames to the next one.
    ~MxDrawObjectsPassTest() override {
        MxRenderingConfig::Instance = {};
        MxRendererWorldContext::pipelineFlags = MxPipelineFlags::All;
        MxRendererWorldContext::CamerasEnabled = true;
        engine::QualitySettings::Current() = {};
    }

    // Gives each pass the name of its LightMode, so that Frame shows by which tag a pass was
    // chosen. Levels 1 to 3 have no pass here and add no draws. The method is static because the
    // constructor calls it while members are still being initialized.
    static std::string Passes(const std::string& queue) {
        std::string text = "#pragma queue " + queue + "\n";
        for (const char* const mode : {"UniversalForward", "OutlineMesh", "UniversalForwardHigh0",
                                       "UniversalForwardLow0", "Overlay"}) {
            text += std::string("#pragma pass ") + mode + " LightMode=" + mode + "\n";
        }
        return text;
    }
    void Add(engine::Shader& shader, Layer layer) {
        // Each thing gets its own material, because Frame recognizes a draw's layer by the
        // material's address. The unique_ptr keeps that address unchanged when the vector grows.
        auto& material = *materials.emplace_back(std::make_unique<engine::Material>(shader));
        auto& shown = Node::Create("thing").AddComponent<engine::MeshRenderer>();
        shown.Mesh = *quad;
        shown.SharedMaterials = {material};
        shown.RenderingLayerMask = Bits(layer);
        // The layer must be a single bit, whose position is the index: a mask of 8 has three
        // trailing zeros and gives 3.
        layers[&material] =
            base::TextOf(static_cast<MxRenderingLayerIndex>(std::countr_zero(Bits(layer))));
    }
    /// Returns each draw of a frame as "layer pass reference". Without stencil state, the reference
    /// is missing.
    std::vector<std::string> Frame() {
        application.Run(1);
        std::vector<std::string> draws;
        std::string reference;
        for (const auto& command :
             static_cast<engine::NullBackend&>(application.Graphics()).Frame().Commands()) {
            if (const auto* stencil = std::get_if<CommandList::SetStencil>(&command)) {
                // A stencil state holds for all draws up to the next SetStencil, so the text is
                // kept between commands. An empty state clears it.
                reference = stencil->State ? " " + std::to_string(stencil->State->Reference) : "";
            } else if (const auto* draw = std::get_if<CommandList::Draw>(&command)) {
                const auto layer = layers.find(draw->Material);
                // Draws with materials that Add didn't create are left out.
                if (layer != layers.end()) {
                    draws.push_back(layer->second + " " + draw->Pass->Name + reference);
                }
            }
        }
        return draws;
    }

    engine::Application application;
    engine::Shader opaque, transparent;
    Renderer renderer;
    Ref<engine::Camera> camera;
    std::unique_ptr<engine::Mesh> quad = engine::Mesh::Quad();
    std::vector<std::unique_ptr<engine::Material>> materials;
    std::map<const engine::Material*, std::string> layers;
};

using Draws = std::vector<std::string>;

// The opaque half runs from LeftPrimary (priority 4) down to RightPrimary (priority 2), the
// transparent half the other way round. In the opaque half High comes before Low, in the
// transparent half after it. Transparent things have no OutlineMesh draw, although their shader
// has such a pass, because their pass uses the list without outlines. The Default layer is drawn
// first in each half and has no reference.
TEST_F(MxDrawObjectsPassTest, FightersAreSortedByPriorityAndHaveStencilValues) {
    for (engine::Shader* const shader : {&opaque, &transparent}) {
        for (const Layer layer : {Layer::Default, Layer::LeftPrimary, Layer::RightPrimary}) {
            Add(*shader, layer);
        }
    }
    // The shaders also have an Overlay pass, but with this override the expected list contains no
    // Overlay draw.
    MxRenderingConfig::Instance.pipelineFlagOverrides.activeMask =
        MxPipelineFlags::ScreenSpaceOverlay;
    EXPECT_EQ(Frame(),
              (Draws{"Default UniversalForward", "LeftPrimary UniversalForward 9",
                     "LeftPrimary OutlineMesh 9", "LeftPrimary UniversalForwardHigh0 9",
                     "LeftPrimary UniversalForwardLow0 8", "RightPrimary UniversalForward 5",
                     "RightPrimary OutlineMesh 5", "RightPrimary UniversalForwardHigh0 5",
                     "RightPrimary UniversalForwardLow0 4", "Default UniversalForward",
                     "RightPrimary UniversalForwardLow0 4", "RightPrimary UniversalForward 5",
                     "RightPrimary UniversalForwardHigh0 5", "LeftPrimary UniversalForwardLow0 8",
                     "LeftPrimary UniversalForward 9", "LeftPrimary UniversalForwardHigh0 9"}));
}

// Each row sets the camera's kind, its node's layer and the flags. A game camera on layer 0 and a
// scene view draw in layers, with stencil references for fighters. The game camera on layer 3 and
// the preview draw both things in one list, by the default tags alone. TransparentScene yields
// nothing because both things are opaque, and a preview ignores OpaqueCharacters.
TEST_F(MxDrawObjectsPassTest, CamerasAndFlagsDecideWhatIsDrawn) {
    Add(opaque, Layer::Default);
    Add(opaque, Layer::LeftPrimary);
    using enum MxPipelineFlags;
    const Draws scene{"Default UniversalForward"},
        all{"Default UniversalForward", "LeftPrimary UniversalForward"};
    const Draws fighter{"LeftPrimary UniversalForward 9", "LeftPrimary UniversalForwardHigh0 9",
                        "LeftPrimary UniversalForwardLow0 8"};
    const struct {
        engine::CameraKind Kind;
        int Layer;
        MxPipelineFlags Flags;
        Draws Expected;
    } cases[] = {{engine::CameraKind::Game, 0, OpaqueScene, scene},
                 {engine::CameraKind::Game, 0, OpaqueCharacters, fighter},
                 {engine::CameraKind::SceneView, 3, OpaqueScene, scene},
                 {engine::CameraKind::Game, 0, TransparentScene, {}},
                 {engine::CameraKind::Game, 3, OpaqueOffscreen, all},
                 {engine::CameraKind::Preview, 0, OpaqueScene, all},
                 {engine::CameraKind::Preview, 0, OpaqueCharacters, {}}};
    // Removes OutlineMesh from the fighter's expected draws.
    MxRenderingConfig::Instance.skipPencilOutlines = true;
    for (const auto& [kind, layer, flags, expected] : cases) {
        camera->Kind = kind;
        camera->SceneNode().Layer = layer;
        MxRendererWorldContext::pipelineFlags = flags;
        EXPECT_EQ(Frame(), expected) << base::TextOf(kind) << layer << base::TextOf(flags);
    }
    // The last row left a preview camera behind. The overlay is checked with a game camera, and
    // the thing in the Default layer must not appear, as it isn't in the fighters' and effects'
    // layers.
    camera->Kind = engine::CameraKind::Game;
    camera->SceneNode().Layer = 0;
    MxRendererWorldContext::pipelineFlags = ScreenSpaceUi | ScreenSpaceOverlay;
    EXPECT_EQ(Frame(), (Draws{"LeftPrimary Overlay"}));
}

TEST_F(MxDrawObjectsPassTest, CamerasCanBeDisabledTogether) {
    Add(opaque, Layer::Default);
    bool isInterfaceDrawn = false;
    application.Scenes().Interface = [&](CommandList&) { isInterfaceDrawn = true; };
    MxRendererWorldContext::CamerasEnabled = false;
    EXPECT_EQ(Frame(), Draws());
    EXPECT_TRUE(isInterfaceDrawn);
    // Animations in the interface's shaders continue.
    const auto& commands = static_cast<engine::NullBackend&>(application.Graphics()).Frame();
    // Looks at the frame without cameras, so it has to come before Frame is called again.
    EXPECT_TRUE(std::ranges::any_of(commands.Commands(), [](const auto& command) {
        const auto* const value = std::get_if<CommandList::SetGlobal>(&command);
        return value && value->Id == engine::ToPropertyId("_Time");
    }));
    // The counter is static and may have been raised by earlier tests, so only the difference
    // counts.
    const int before = MxRendererWorldContext::SceneCameraRenderCount;
    MxRendererWorldContext::CamerasEnabled = true;
    EXPECT_EQ(Frame().size(), 1);
    EXPECT_EQ(MxRendererWorldContext::SceneCameraRenderCount, before + 1);
}

// Each camera draws the one thing once. The first frame must still have both draws, although a
// step destroys the first camera's node meanwhile; the second frame has only the other camera's
// draw.
TEST_F(MxDrawObjectsPassTest, ACameraMayBeDestroyedWhileItDraws) {
    Add(opaque, Layer::Default);
    Node& another = Node::Create("another");
    another.SetPosition({0, 0, -5});
    another.AddComponent<engine::Camera>();
    renderer.Data().BeginCameraSteps.Steps = {{"End", [this](engine::CameraView&) {
                                                   // The step runs for both cameras. The reference is
                                                   // empty after the first run, and without this check
                                                   // the second run would use a destroyed camera.
                                                   if (camera)
                                                       engine::DestroyNow(camera->SceneNode());
                                               }}};
    EXPECT_EQ(Frame().size(), 2);
    EXPECT_EQ(Frame().size(), 1);
}

// Both the opaque and the transparent pass use the id OnscreenObjects for a scene camera, yet it
// is expected once. The loop adds a space after each name, so the expected text ends with one too.
TEST_F(MxDrawObjectsPassTest, MeasuresThePassesOfAFrameInOrder) {
    MxRenderingConfig::Instance.gpuCounters.enableTimestmaps = true;
    application.Scenes().Interface = [](CommandList&) {};
    application.Run(1);
    std::string marks;
    for (const auto& command :
         static_cast<engine::NullBackend&>(application.Graphics()).Frame().Commands()) {
        const auto* const mark = std::get_if<CommandList::MarkTime>(&command);
        if (mark) marks += base::TextOf(static_cast<MxPassId>(mark->Id)) + " ";
    }
    EXPECT_EQ(marks,
              "FrameBegin MainLightShadow OnscreenObjects CameraEnd0 FinalBlit ScreenSpaceUi "
              "FrameEnd ");
}

// Adds a null pass before it throws, so the test also covers a list that was left half filled. The
// renderer must not run that entry.
struct Failing final : MxScriptableRendererFeature {
    void AddRenderPasses(engine::CameraView&, std::vector<engine::ScenePass*>& passes) override {
        passes.push_back(nullptr);
        throw std::runtime_error("no passes today");
    }
};

TEST_F(MxDrawObjectsPassTest, AFailingFeatureIsDisabledAndLoggedOnce) {
    Add(opaque, Layer::Default);
    std::vector<std::string> logged;
    const auto logging = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Exception) logged.push_back(message.Text);
    });
    bool isNextRun = false;
    renderer.Data().Features.push_back(std::make_unique<Failing>());
    renderer.Data().BeginCameraSteps.Steps = {
        {"Broken", [](engine::CameraView&) { throw std::runtime_error("broken"); }},
        {"Next", [&](engine::CameraView&) { isNextRun = true; }}};
    // Every frame must still draw the thing, in spite of the failing feature and the failing step.
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(Frame().size(), 1);
    EXPECT_TRUE(isNextRun);
    // One message comes from the feature and one from the step "Broken". If they were logged in
    // each of the three frames, there would be six.
    EXPECT_EQ(logged.size(), 2);
}

}  // namespace
}  // namespace render
