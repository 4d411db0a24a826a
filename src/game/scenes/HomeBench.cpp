#include "base/Bench.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/screens/ScreenManager.h"

/// What the interface adds to home's scene while nothing is touched.
static void HomeAtRestAgainstItsBareScene(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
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
            seconds[isShown].push_back(base::MedianSeconds(5, [&] { game.Application->Run(1); }));
        }
        const double bare = *std::ranges::min_element(seconds[0]);
        state.counters["ms_bare"] = bare * 1e3;
        ratio = *std::ranges::min_element(seconds[1]) / bare;
    }
    base::Goal(state, ratio, 1.2);
}
BENCHMARK(HomeAtRestAgainstItsBareScene)->Iterations(1);
