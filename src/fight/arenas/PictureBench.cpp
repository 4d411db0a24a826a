/*
 * Measures how long the fight's full picture takes compared with its bare draws. It sets up an
 * offscreen application with an arena, two figures and a camera, then renders this scene by turns
 * with the renderer's own data and with data whose passes only draw the object lists. Each turn
 * gives the ratio of the two times, which depends less on the machine than the times themselves,
 * and the median of 15 ratios is held against a goal of 1.5.
 */
#include "base/Bench.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/Node.h"
#include "fight/Components.h"
#include "fight/arenas/Arena.h"
#include "fight/figures/Figure.h"
#include "render/MxCharacterUtil.h"
#include "render/Renderer.h"

namespace fight {
namespace {

using engine::Node;

/// Draws all that the fight's picture has in two lists, and nothing else.
class BareDraws final : public engine::RendererData {
    class Pass final : public engine::DrawObjectsPass {
    public:
        using DrawObjectsPass::DrawObjectsPass;
        void Execute(engine::CameraView& view) override {
            // The opaque pass takes both tags, the other one just the first, so outlines are drawn
            // once.
            static const std::array tags{engine::ToPropertyId("UniversalForward"),
                                         engine::ToPropertyId("OutlineMesh")};
            view.Draw(List({tags.data(), _isOpaque ? 2u : 1u}));
        }
    };
    std::unique_ptr<engine::ScenePass> CreateDrawObjectsPass(bool isOpaque) override {
        return std::make_unique<Pass>(isOpaque);
    }
};

// Waits until loading has ended, so callers can use the result at once.
template <class T>
T* Load(const char* address) {
    const auto handle = engine::AddressableManager::Instance().LoadAssetAsync<T>(address);
    handle.Wait();
    return handle.Result();
}

// Keeps the node inactive until all four assets are set, since Arena::OnCreate has no parameters
// and depends on the fields.
void AddArena() {
    Node& place = Node::Create("Arena");
    place.SetActive(false);
    auto& arena = place.AddComponent<Arena>();
    arena.Text = Load<engine::BytesAsset>("arenas/courtyard");
    arena.Solid = Load<engine::Shader>("shaders/ArenaSolid");
    arena.Sky = Load<engine::Shader>("shaders/ArenaSky");
    arena.Motes = Load<engine::Shader>("shaders/ArenaMotes");
    place.SetActive(true);
}

// How long the picture of a fight takes at reduced quality, in times of its bare draws.
void AFightsPictureTakesLittleMoreThanItsDraws(benchmark::State& state) {
    engine::RegisterComponents();
    render::RegisterComponents();
    RegisterComponents();
    engine::Application application(
        {.Width = 1280, .Height = 720, .Output = engine::ApplicationSettings::Outputs::Offscreen});
    const engine::Content content{std::filesystem::path("content")};
    engine::AssetSystem assets{content.Settings()};
    engine::Await(assets.Initialize());
    render::Renderer renderer(application);
    renderer.LoadResources();
    render::MxRenderingConfig::Instance.desiredScreenWorkload = {
        .enabled = true, .msaa = 1, .shaderLod = 0.5f};
    AddArena();
    const auto* const model = Load<engine::NodeAsset>("figures/models/Nyala");
    for (const bool isRight : {false, true}) {
        Node& node = engine::Instantiate(model->Tree());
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
        dynamic_cast<render::PostProcessProfile*>(Load<engine::DataAsset>("render/looks/Fight"));

    application.Run(3);
    BareDraws bare;
    // Times 8 frames with the given data. Without the reading of the screen, drawing still under
    // way could fall outside the measured time.
    const auto frame = [&](engine::RendererData& data) {
        application.Scenes().SetData(&data);
        return base::MedianSeconds(1, [&] {
            for (int i = 0; i < 8; ++i) application.Scenes().RenderFrame();
            application.ReadScreen();  // all is drawn then
        });
    };
    std::vector<double> times;
    for (auto _ : state) {
        for (int i = 0; i < 15; ++i) {  // by turns, since the machine's speed wanders
            const double whole = frame(renderer.Data());
            times.push_back(whole / frame(bare));
        }
        // A scene that failed to appear would still give a ratio, so the triangles of one more
        // frame are counted, with the bare data still set. The first call drops the counts of the
        // timed frames.
        application.Graphics().TakeCounters();
        application.Scenes().RenderFrame();
        if (application.Graphics().TakeCounters().Triangles < 20'000) {
            state.SkipWithError("not everything was drawn");
        }
    }
    // Index 7 is the middle of 15 values, and only this one has to be in its sorted place.
    std::ranges::nth_element(times, times.begin() + 7);
    base::Goal(state, times[7], 1.5);
}
// More iterations would add further ratios to `times`, and index 7 would no longer be the median.
BENCHMARK(AFightsPictureTakesLittleMoreThanItsDraws)->Iterations(1);

}  // namespace
}  // namespace fight
