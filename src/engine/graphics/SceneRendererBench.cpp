#include "base/Bench.h"
#include "base/Files.h"
#include "engine/Application.h"

namespace engine {
namespace {

// A scene of 30,000 lit triangles at 1280 by 720, in milliseconds a frame; 30 frames a second are
// asked for.
void DrawsThirtyThousandLitTriangles(benchmark::State& state) {
    Application application({.Output = ApplicationSettings::Outputs::Offscreen});
    Shader shader("Lit", base::ReadFile("content/shaders/Lit.glsl"));
    Material material(shader);
    const auto sphere = Mesh::Sphere(16);  // of 1,024 triangles
    for (int i = 0; i < 30; ++i) {
        Node& node = Node::Create("sphere");
        node.SetPosition({static_cast<float>(i % 6) - 2.5f, static_cast<float>(i / 6) - 2, 0});
        auto& renderer = node.AddComponent<MeshRenderer>();
        renderer.Mesh = *sphere;
        renderer.SharedMaterials = {material};
    }
    Node::Create("light").AddComponent<Light>();
    Node& camera = Node::Create("camera");
    camera.SetPosition({0, 0, -5});
    camera.AddComponent<Camera>();
    application.Run(2);
    application.Graphics().TakeCounters();

    double frame = 0;
    for (auto _ : state) {
        frame = base::MedianSeconds(30, [&] {
            application.Run(1);
            application.ReadScreen();  // waits until it is drawn
        });
    }
    if (application.Graphics().TakeCounters().Triangles < 30 * 30000) {
        state.SkipWithError("too few triangles were drawn");
    }
    base::Goal(state, frame * 1000, 1000 / 30.0);
}
BENCHMARK(DrawsThirtyThousandLitTriangles)->Iterations(1);

}  // namespace
}  // namespace engine
