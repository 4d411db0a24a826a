/*
 * Compares the frame time of a scene with and without the Renderer. The engine's own time is taken
 * first, then a Renderer is created and the same scene is timed again; the ratio is the result,
 * with a goal of 2.
 */
#include "base/Bench.h"
#include "engine/core/Node.h"
#include "render/Renderer.h"

namespace render {
namespace {

using engine::Node;

// Measures the time for all render lists of a scene's camera with 1,000 renderers, relative to the
// engine's own two lists. Nothing is really drawn.
void ManyListsTakeLittleMoreThanOne(benchmark::State& state) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    engine::Shader shader("Shader", "#pragma pass Draw LightMode=UniversalForward");
    engine::Material material(shader);
    const auto cube = engine::Mesh::Cube();
    Node::Create("camera").AddComponent<engine::Camera>();
    for (int i = 0; i < 1000; ++i) {
        Node& node = Node::Create("thing");
        node.SetPosition({0, 0, static_cast<float>(10 + i % 50)});
        auto& renderer = node.AddComponent<engine::MeshRenderer>();
        renderer.Mesh = *cube;
        renderer.SharedMaterials = {material};
        // Six in ten objects are on layer 0, and the others are spread by i % 9: object 7 gets
        // layer 7, object 10 layer 0.
        renderer.RenderingLayerMask = 1u << (i % 10 < 6 ? 0 : i % 9);
    }
    application.Run(2);
    const auto frame = [&] {
        return base::MedianSeconds(200, [&] { application.Scenes().RenderFrame(); });
    };
    double times = 0;
    for (auto _ : state) {
        // Must be measured before the Renderer exists, as it is the baseline.
        const double own = frame();
        // Discards the draws counted so far; otherwise the 200 frames above would satisfy the
        // check below on their own.
        application.Graphics().TakeCounters();
        const Renderer renderer(application);
        application.Scenes().RenderFrame();
        if (application.Graphics().TakeCounters().Draws < 1000) {
            state.SkipWithError("some objects weren't drawn");
        }
        times = frame() / own;
    }
    base::Goal(state, times, 2);
}
// One iteration is enough, because each one already takes the median of 200 frames twice.
BENCHMARK(ManyListsTakeLittleMoreThanOne)->Iterations(1);

}  // namespace
}  // namespace render
