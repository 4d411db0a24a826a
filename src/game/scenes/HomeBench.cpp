#include "base/Bench.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace {

/// Seconds that a frame of home takes while nothing is touched.
struct Frames {
    double Home, Bare;  ///< the second one without the interface

    static const Frames& Get() {
        static const Frames measured = Measure();
        return measured;
    }

private:
    static Frames Measure() {
        // As where the processor draws.
        render::MxRenderingConfig::Instance.desiredScreenWorkload = {
            .enabled = true, .msaa = 1, .shaderLod = 0.5f, .staticRenderScale = 1};
        game::TestGame game({{"FirstGameState", game::GameStateHome::StateName},
                             {"Debug", {{"SkipTutorials", true}}}},
                            game::TestGame::Outputs::Offscreen);
        game.RunWhile([] { return game::GameStateManager::Instance()->IsTransitioning(); });
        game.Application->Run(90);  // until all have come in
        toolkit::Element& interface = *ui::ScreenManager::Instance()->Root();
        std::vector<double> seconds[2];
        for (int round = 0; round < 10; ++round) {
            const bool isShown = round % 2;
            interface.InlineStyle().SetDisplay(isShown ? toolkit::Display::Flex
                                                       : toolkit::Display::None);
            game.Application->Run(2);
            seconds[isShown].push_back(base::MedianSeconds(5, [&] {
                game.Application->Run(1);
                game.Application->ReadScreen();  // waits until it is drawn
            }));
        }
        render::MxRenderingConfig::Instance = {};
        return {*std::ranges::min_element(seconds[1]), *std::ranges::min_element(seconds[0])};
    }
};

}  // namespace

/// What the interface adds to home's scene.
static void HomeAtRestAgainstItsBareScene(benchmark::State& state) {
    for (auto _ : state) Frames::Get();
    base::Goal(state, Frames::Get().Home / Frames::Get().Bare, 1.2);
}
BENCHMARK(HomeAtRestAgainstItsBareScene)->Iterations(1);

static void HomeAtRestInMilliseconds(benchmark::State& state) {
    for (auto _ : state) Frames::Get();
    base::Goal(state, Frames::Get().Home * 1000, 33 * 1.7);
}
BENCHMARK(HomeAtRestInMilliseconds)->Iterations(1);
