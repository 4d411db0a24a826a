#include "base/Bench.h"
#include "base/Files.h"
#include "engine/Application.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

/// 30,000 lit triangles at 1280 by 720.
struct Spheres {
    Spheres() {
        // As where the processor draws.
        QualitySettings::Current() = {.MaximumShaderLod = 500, .Samples = 1, .Hdr = false};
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
    }
    ~Spheres() { QualitySettings::Current() = {}; }

    Application application{{.Output = ApplicationSettings::Outputs::Offscreen}};
    Shader shader{"Lit", base::ReadFile("content/shaders/Lit.glsl")};
    Material material{shader};
    std::unique_ptr<Mesh> sphere = Mesh::Sphere(16);  // of 1,024 triangles
};

// In milliseconds a frame; 30 frames a second are asked for.
void DrawsThirtyThousandLitTriangles(benchmark::State& state) {
    Spheres scene;
    Application& application = scene.application;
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

// A frame with one sample a pixel, in times of what its draws alone take.
void APictureTakesLittleMoreThanItsDraws(benchmark::State& state) {
    Spheres scene;
    Application& application = scene.application;
    CommandList draws;
    Camera& camera = *Camera::All().front();
    const auto record = [&] {
        draws.Reset();
        draws.Add(CommandList::Clear{Color::Black, true});
        draws.AddGlobal(ToPropertyId("_ViewProjection"), camera.Projection() * camera.View());
        for (Renderer* renderer : Renderer::ActiveComponents()) {
            draws.Add(CommandList::Draw{renderer->ShownMesh(), 0, &scene.material,
                                        &scene.shader.Passes().front(),
                                        renderer->SceneNode().LocalToWorld(), nullptr, nullptr});
        }
    };
    double times = 0;
    for (auto _ : state) {
        const double frame = base::MedianSeconds(50, [&] {
            application.Scenes().RenderFrame();
            application.ReadScreen();
        });
        const double bare = base::MedianSeconds(50, [&] {
            record();
            application.Graphics().Submit(draws);
            application.ReadScreen();
        });
        times = frame / bare;
    }
    base::Goal(state, times, 1.5);
}
BENCHMARK(APictureTakesLittleMoreThanItsDraws)->Iterations(1);

}  // namespace
}  // namespace engine
