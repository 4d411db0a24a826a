#include "base/Bench.h"
#include "simulation/core/Events.h"
#include "simulation/scripts/variables/VariablesService.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

/// Both players press another button every few ticks, and nobody ever dies.
struct BusyFight : TestFight {
    void Tick() {
        for (int i = 0; i < PLAYER_COUNT; ++i) {
            _input.Players[i].Buttons =
                static_cast<InputButtons>(1 << ((F.Number() / (5 + 2 * i) + i) % 7));
            Variables(F).SetVariable(F, Main(i + 1), VariableConstants::hp, FP(1000));
        }
        Run();
        F.Context().Events.clear();
    }
};

void FightTick(benchmark::State& state) {
    BusyFight fight;
    for (auto _ : state) fight.Tick();
    const double seconds = base::MedianSeconds(20, [&] {
        for (int i = 0; i < 300; ++i) fight.Tick();
    });
    base::Goal(state, seconds * 1e6 / 300, 220);  // microseconds
}
BENCHMARK(FightTick);

}  // namespace
}  // namespace simulation
