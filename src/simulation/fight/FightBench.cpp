#include "base/Bench.h"
#include "simulation/core/Events.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// A fight of four computer-controlled fighters at the highest difficulty, in which nobody ever
/// dies.
struct BusyFight : TestFight {
    BusyFight() {
        for (const int team : {1, 2}) AISystem::InitializeAIForTeam(F, Team(team), 1);
        for (int i = 0; i < 3000; ++i) Tick();
    }
    void Tick() {
        for (const int team : {1, 2}) {
            Variables(F).SetVariable(F, Main(team), VariableConstants::hp, FP(1000));
        }
        Run();
        F.Context().Events.clear();
    }
};

/// Compares a tick with a thousand fixed-point square roots.
void FightTick(benchmark::State& state) {
    BusyFight fight;
    FP sum;
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            21,
            [&] {
                for (int i = 0; i < 300; ++i) fight.Tick();
            },
            [&] {
                for (int i = 0; i < 300 * 1000; ++i) sum += base::Sqrt(FP(i % 1000));
            });
        benchmark::DoNotOptimize(sum);
    }
    base::Goal(state, times, 3);
}
BENCHMARK(FightTick)->Iterations(1);

void FightFrameSize(benchmark::State& state) {
    BusyFight fight;
    for (auto _ : state) fight.Tick();
    base::Goal(state, fight.F.Bytes().size() / 1e6, 1.5);  // megabytes
}
BENCHMARK(FightFrameSize)->Iterations(1);

/// Compares restoring a frame with simulating the eight ticks that follow it.
void FightRollback(benchmark::State& state) {
    BusyFight fight;
    Frame verified(fight.F.Context());
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            501, [&] { verified.CopyFrom(fight.F); },
            [&] {
                for (int i = 0; i < 8; ++i) fight.Tick();
            });
    }
    base::Goal(state, times, 0.1);
}
BENCHMARK(FightRollback)->Iterations(1);

/// Measures how much longer a tick takes with 64 objects of a kind than with 2. The goal is that
/// the time grows no faster than their number. `add` creates one object for a fighter.
void MeasureGrowth(benchmark::State& state, const std::function<void(Frame&, EntityRef)>& add) {
    const auto measure = [&add](int count) {
        BusyFight fight;
        for (int i = 0; i < count; ++i) add(fight.F, fight.Main(1 + i % 2));
        return base::MedianSeconds(200, [&] { fight.Tick(); });
    };
    for (auto _ : state) measure(0);
    base::Goal(state, measure(64) / measure(2), 32);
}

void GrowthWithProjectiles(benchmark::State& state) {
    MeasureGrowth(state, [](Frame& f, EntityRef fighter) {
        SpawnProjectileEffectData fire =
            *f.FindAsset<SpawnProjectileEffectData>("Lattix/DB/Fighters/Projectiles/boulder");
        fire.Speed = {};
        fire.PositionOffset.Y = 50;
        fire.Spawn(f, fighter, 0);
    });
}
BENCHMARK(GrowthWithProjectiles)->Iterations(1);

/// Each effect has a script, a combat modifier and an icon.
void GrowthWithStatusEffects(benchmark::State& state) {
    MeasureGrowth(state, [](Frame& f, EntityRef fighter) {
        const char* path = "Dynamic/Soaked";
        if (!f.FindAsset(path)) {
            auto data = std::make_unique<StatusEffectData>(
                *f.FindAsset<StatusEffectData>("Lattix/DB/Effects/Soaked"));
            data->Guid = {};
            data->Stacking.Key = AssetRef<>(AssetGuid::FromPath(path));  // no limit on stacks
            f.Context().Assets.Add(std::move(data), path);
        }
        Effects(f).ApplyEffect(f, fighter, fighter, f.FindAsset<EffectData>(path), -1, 0);
    });
}
BENCHMARK(GrowthWithStatusEffects)->Iterations(1);

}  // namespace
}  // namespace simulation
