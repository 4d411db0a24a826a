#include "base/Bench.h"
#include "devtools/fightsim/FightSim.h"
#include "game/fight/CombatLog.h"
#include "game/startup/GameTesting.h"
#include "game/steps/fight/SimulationSteps.h"

namespace {

/// Returns the seconds needed to play a fight until it is decided, including its log's JSON if
/// there is a log.
double PlayFight(const std::shared_ptr<game::SimulationContent>& content, bool isLogged) {
    const auto& fight =
        *content->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/Computers");
    auto config = game::LocalConfigOf(fight, *content, "Lattix/DB/Maps/Courtyard");
    config->Seed = 1;
    const auto log = std::make_shared<game::CombatLog>();
    const auto following = isLogged ? game::CombatLog::Follow(log) : base::DisposableCollection();
    const auto session = game::StartLocally(fight, content, config);
    const double seconds = base::MedianSeconds(1, [&] {
        devtools::FightSim::RunSim(*session);
        if (isLogged) benchmark::DoNotOptimize(log->ToJson());
    });
    simulation::Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    return seconds;
}

}  // namespace

// Time of a fight with a combat log, relative to the same fight without one.
static void AFightOfABatchTakesLittleMoreThanItsTicks(benchmark::State& state) {
    game::TestGame game({{"FirstGameState", "GameStateHome"}});
    const auto content = game::SimulationContent::Load();
    game.RunWhile([&] { return !content.IsDone(); });
    std::vector<double> times;
    for (auto _ : state) {
        for (int i = 0; i < 15; ++i) {  // alternate, since the machine's speed varies
            const double logged = PlayFight(content.Get(), true);
            times.push_back(logged / PlayFight(content.Get(), false));
        }
    }
    std::ranges::nth_element(times, times.begin() + 7);
    base::Goal(state, times[7], 1.2);
}
BENCHMARK(AFightOfABatchTakesLittleMoreThanItsTicks)->Iterations(1);
