#include "base/Bench.h"
#include "engine/Application.h"
#include "engine/graphics/PlainPictureTesting.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

/// Compares the time for a frame of a scene, with one sample per pixel, to that of its draws alone.
void APictureTakesLittleMoreThanItsDraws(benchmark::State& state) {
    // The settings for rendering on the CPU.
    QualitySettings::Current() = {.MaximumShaderLod = 500, .Samples = 1, .Hdr = false};
    {
        Application application({.Output = ApplicationSettings::Outputs::Offscreen});
        PlainPicture plain;
        plain.AddToScene();
        application.Run(2);
        application.Graphics().TakeCounters();
        double times = 0;
        for (auto _ : state) {
            times = base::TimesOf(
                51,
                [&] {
                    application.Scenes().RenderFrame();
                    application.ReadScreen();
                },
                [&] { plain.Draw(); });
        }
        if (application.Graphics().TakeCounters().Triangles < 2 * 51 * 30'000) {
            state.SkipWithError("too few triangles were drawn");
        }
        base::Goal(state, times, 1.5);
    }
    QualitySettings::Current() = {};
}
BENCHMARK(APictureTakesLittleMoreThanItsDraws)->Iterations(1);

}  // namespace
}  // namespace engine
