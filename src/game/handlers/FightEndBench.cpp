/*
 * Measures how much longer the slowest frame at the end of a fight takes than an ordinary one. It
 * starts a game at home, enters a standalone fight and takes the median of 60 frames as the
 * yardstick. Then it announces a victory and times single frames until CompleteResult returns
 * data, which is after the fight has been finalized.
 */
#include "base/Bench.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/client/ZEK.h"
#include "game/fight/FightStart.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "modes/fighting/FightingManager.h"
#include "simulation/session/Runners.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace {

/// Returns the duration of the longest frame between the end of a fight and its complete result, in
/// multiples of an ordinary frame of the fight. The frames are rendered.
double FramesOfTheReport() {
    game::TestGame game({{"FirstGameState", game::GameStateHome::StateName}},
                        game::TestGame::Outputs::Offscreen);
    const auto& states = *game::GameStateManager::Instance();
    game.RunWhile([&] { return states.IsTransitioning(); });
    const auto setup = game::ManagerOf<modes::FightingManager>().StartStandaloneFight(
        "", "standalonefight/fte", 0);
    game.RunWhile([&] { return !setup.IsDone(); });
    base::FireAndForget(game::StartFight(setup.Get()));
    game.RunWhile(
        [&] { return states.IsTransitioning() || states.CurrentStateName() == "GameStateHome"; });

    const auto frame = [&] { game.Application->Run(1); };
    // Runs 30 frames untimed, so that the beginning of the fight doesn't count in the median.
    game.Application->Run(30);
    const double ordinary = base::MedianSeconds(60, frame);
    const uint32_t left = fight::GameBehaviour::GetLeftTeam()->ID();
    ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(
        simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER), left, left));
    // A median over one frame is that frame's own time. With 4 ms ordinarily and 10 ms at worst
    // the result is 2.5.
    double longest = 0;
    while (!game::CompleteResult()) longest = std::max(longest, base::MedianSeconds(1, frame));
    return longest / ordinary;
}

}  // namespace

static void TheFrameThatReportsAFightsEnd(benchmark::State& state) {
    double frames = 0;
    for (auto _ : state) frames = FramesOfTheReport();
    base::Goal(state, frames, 3);
}
// One iteration, since each one starts a whole game.
BENCHMARK(TheFrameThatReportsAFightsEnd)->Iterations(1);
