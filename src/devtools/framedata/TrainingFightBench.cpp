#include "base/Bench.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/debuglayer/FightPanels.h"
#include "devtools/debuglayer/TrainingModeLayer.h"
#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "fight/session/FightTesting.h"
#include "ui/Elements.h"
#include "ui/foundation/UserInterface.h"

namespace devtools {
namespace {

/// Returns the seconds taken by each frame of a training fight, at 1280 by 720.
std::vector<double> FramesOfAFight(bool hasLayer) {
    fight::FightScreen screen({.Output = fight::FightScreen::Outputs::Offscreen});
    const ui::UserInterface interface(screen.Application, {ui::RegisterElements});
    screen.Renderer.LoadResources();
    fight::FightScreen::AddArena();
    fight::FightScreen::AddCamera().Tag = "MainCamera";
    if (hasLayer) {
        TrainingModeLayer::Create();
        DebugLayer& panels = DebugLayer::Create();
        AddFightPanels(panels);
        panels.SetShow(true);
    }
    screen.IsTraining = true;
    screen.Begin();
    std::vector<double> frames;
    for (int frame = 0; frame < 150; ++frame) {
        // A finger that keeps moving.
        screen.Application.World().Input.Push(engine::Finger{
            .Position = {900 + 200 * std::sin(frame / 9.f), 300 + 200 * std::cos(frame / 7.f)},
            .Phase = frame == 0 ? engine::TouchPhase::Began : engine::TouchPhase::Moved});
        frames.push_back(base::MedianSeconds(1, [&] {
            screen.Step();
            screen.Application.ReadScreen();  // waits until the frame is drawn
        }));
    }
    return frames;
}

// Frame time with all overlays, relative to the same fight without any.
void AFrameOfATrainingFightWithAllOverlays(benchmark::State& state) {
    // The settings used with software rendering.
    render::MxRenderingConfig::Instance.desiredScreenWorkload = {
        .enabled = true, .msaa = 1, .shaderLod = 0.5f, .staticRenderScale = 1};
    std::vector<double> times;
    for (auto _ : state) {
        for (int i = 0; i < 3; ++i) {  // alternate, since the machine's speed varies
            const auto bare = FramesOfAFight(false), shown = FramesOfAFight(true);
            for (size_t frame = 0; frame < bare.size(); ++frame) {
                times.push_back(shown[frame] / bare[frame]);
            }
        }
    }
    render::MxRenderingConfig::Instance = {};
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    base::Goal(state, times[times.size() / 2], 1.2);
}
BENCHMARK(AFrameOfATrainingFightWithAllOverlays)->Iterations(1);

}  // namespace
}  // namespace devtools
