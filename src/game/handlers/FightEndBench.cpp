#include "base/Bench.h"
#include "base/Stopwatch.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "game/steps/fight/PlayFight.h"
#include "game/steps/fight/SimulationSteps.h"
#include "simulation/session/Runners.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace {

/// How many of a fight's ordinary frames the longest one takes from its end until all is reported
/// and the result is there. They are drawn, as the player sees them.
double FramesOfTheReport() {
    game::TestGame game({{"FirstGameState", game::GameStateHome::StateName}},
                        game::TestGame::Outputs::Offscreen);
    game.RunWhile([] { return game::GameStateManager::Instance()->IsTransitioning(); });
    bool isOver = false;
    const auto over = ui::GameUIManager::OnUIMessage<ui::TrovFightOverMessage>().Subscribe(
        [&](const auto&) { isOver = true; });
    std::vector<double> fight;
    double longest = 0;
    const auto result = game::PlayFight("standalonefight/fte");
    const auto isFighting = [] {
        const auto session = simulation::Runners::Instance().Find(game::FIGHT_RUNNER);
        return session && session->IsStarted();
    };
    const auto& states = *game::GameStateManager::Instance();
    while (!result.IsDone() && (!isOver || !states.IsTransitioning())) {
        const bool wasFighting = isFighting();
        const double seconds = base::MedianSeconds(1, [&] { game.Application->Run(1); });
        if (isOver) {
            longest = std::max(longest, seconds);
        } else if (wasFighting) {
            fight.push_back(seconds);
        }
    }
    std::ranges::nth_element(fight, fight.begin() + fight.size() / 2);
    return longest / fight[fight.size() / 2];
}

}  // namespace

static void TheFrameThatReportsAFightsEnd(benchmark::State& state) {
    double frames = 0;
    for (auto _ : state) frames = FramesOfTheReport();
    base::Goal(state, frames, 3);
}
BENCHMARK(TheFrameThatReportsAFightsEnd)->Iterations(1);
