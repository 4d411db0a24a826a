/*
 * Measures how much longer the game's renderer takes for a picture of two fighters in the arena
 * than plain draw lists with the same objects. The scene is built by hand, without a simulation,
 * and both renderers take turns on it by exchanging the data of the scenes. The median of the
 * ratios is compared with the goal.
 */
#include "base/Bench.h"
#include "fight/figures/Figure.h"
#include "fight/session/FightTesting.h"
#include "render/MxCharacterUtil.h"

namespace fight {
namespace {

using engine::Node;

/// Draws everything that the fight's picture contains with two draw lists, and nothing else.
class BareDraws final : public engine::RendererData {
    class Pass final : public engine::DrawObjectsPass {
    public:
        using DrawObjectsPass::DrawObjectsPass;
        void Execute(engine::CameraView& view) override {
            static const std::array tags{engine::ToPropertyId("UniversalForward"),
                                         engine::ToPropertyId("OutlineMesh")};
            // The opaque pass draws both tags, the other one only the first. The array is static,
            // so the list's pointer to it stays valid.
            view.Draw(List({tags.data(), _isOpaque ? 2u : 1u}));
        }
    };
    std::unique_ptr<engine::ScenePass> CreateDrawObjectsPass(bool isOpaque) override {
        return std::make_unique<Pass>(isOpaque);
    }
};

// How long the picture of a fight takes at reduced quality, relative to its draw calls alone.
void AFightsPictureTakesLittleMoreThanItsDraws(benchmark::State& state) {
    FightScreen screen({.Output = FightScreen::Outputs::Offscreen});
    screen.Renderer.LoadResources();
    engine::Application& application = screen.Application;
    render::MxRenderingConfig::Instance.desiredScreenWorkload = {
        .enabled = true, .msaa = 1, .shaderLod = 0.5f};
    FightScreen::AddArena();
    const auto* const model = FightScreen::Load<engine::NodeAsset>("figures/models/Nyala");
    for (const bool isRight : {false, true}) {
        Node& node = engine::Instantiate(model->Tree());
        // The fighters stand 1.6 apart and are turned by 90 degrees in opposite directions, so
        // they face each other.
        node.SetPosition({isRight ? 0.8f : -0.8f, 0, 0});
        node.SetRotation(engine::Quaternion::AngleAxis(isRight ? -90 : 90, engine::Vector3::Up));
        node.GetComponent<Figure>()->Play("idle", 0);
        const auto layer = isRight ? render::MxFighterRenderingLayerIndex::RightPrimary
                                   : render::MxFighterRenderingLayerIndex::LeftPrimary;
        render::MxCharacterUtil::InitGraphicsObjectTemplate(
            node, layer, layer, nullptr, isRight, render::MxShaderPrewarmCallPath::TestRig);
    }
    Node& viewer = Node::Create("Camera");
    viewer.SetPosition({0, 1.2f, -4.6f});
    viewer.AddComponent<engine::Camera>().FieldOfView = 38;
    viewer.AddComponent<render::PostProcessLayer>();
    viewer.AddComponent<render::PostProcessVolume>().SharedProfile =
        dynamic_cast<render::PostProcessProfile*>(
            FightScreen::Load<engine::DataAsset>("render/looks/Fight"));

    // Work that happens only in the first frames stays out of the measurement.
    application.Run(3);
    BareDraws bare;
    const auto frame = [&](engine::RendererData& data) {
        application.Scenes().SetData(&data);
        return base::MedianSeconds(1, [&] {
            // Eight frames share one wait for the screen, so reading it back weighs less in the
            // result.
            for (int i = 0; i < 8; ++i) application.Scenes().RenderFrame();
            application.ReadScreen();  // waits until everything is drawn
        });
    };
    std::vector<double> times;
    for (auto _ : state) {
        for (int i = 0; i < 15; ++i) {  // alternate, since the machine's speed varies
            const double whole = frame(screen.Renderer.Data());
            times.push_back(whole / frame(bare));
        }
        // Resets the counters, so that the next call covers a single frame. `bare` was set last,
        // so the check proves that the reference draws the objects too.
        application.Graphics().TakeCounters();
        application.Scenes().RenderFrame();
        if (application.Graphics().TakeCounters().Triangles < 20'000) {
            state.SkipWithError("some objects weren't drawn");
        }
    }
    // With 15 values, index 7 has seven on either side and is the median.
    std::ranges::nth_element(times, times.begin() + 7);
    base::Goal(state, times[7], 1.5);
}
// A single iteration keeps `times` at the 15 values that the median's index relies on.
BENCHMARK(AFightsPictureTakesLittleMoreThanItsDraws)->Iterations(1);

}  // namespace
}  // namespace fight
