#include "base/Bench.h"
#include "simulation/core/Simulation.h"
#include "simulation/core/ToySimulation.h"

namespace simulation::toy {
namespace {

/// A frame as full as in a fight: 2,000 entities with a few components each, 1 MB in all.
struct FullFrame {
    Toy Game;
    std::unique_ptr<Simulation> Running;
    std::unique_ptr<Frame> Full;

    FullFrame() {
        auto config = std::make_shared<RuntimeConfigBase>();
        config->SimulationConfig = AssetRef<SimulationConfigBase>(Game.Assets.IdOf("Toy/Config"));
        Running = std::make_unique<Simulation>(Game.Rules, Game.Assets, config, 60);
        Full = std::make_unique<Frame>(Running->Context());
        Running->Start(*Full);
        Frame& f = *Full;
        for (int i = 0; i < 2000; ++i) {
            const EntityRef entity = f.Create();
            f.Add<Transform3D>(entity);
            f.Add<BallComponent>(entity);
            f.Add<View>(entity);
            if (i % 20) continue;
            const auto catches = f.Resolve(f.Add<BasketComponent>(entity).Catches);
            for (int j = 0; j < 600; ++j) catches.Add(j);
        }
    }
};

void CopyFrame(benchmark::State& state) {
    FullFrame full;
    Frame copy(full.Running->Context());
    copy.CopyFrom(*full.Full);
    for (auto _ : state) copy.CopyFrom(*full.Full);
    const double seconds = base::MedianSeconds(1000, [&] { copy.CopyFrom(*full.Full); });
    base::Goal(state, seconds * 1e6, 60);  // microseconds
}
BENCHMARK(CopyFrame);

void FilterEntities(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    const auto walk = [&f] {
        FP sum;
        for (auto [entity, ball, transform] : f.Filter<BallComponent, Transform3D>()) {
            sum += ball.Speed + transform.Position.Y;
        }
        benchmark::DoNotOptimize(sum);
    };
    for (auto _ : state) walk();
    base::Goal(state, base::MedianSeconds(1000, walk) * 1e9 / 2000, 20);  // nanoseconds an entity
}
BENCHMARK(FilterEntities);

void FilterWithoutMatch(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    f.Add<CaughtComponent>(f.Create());
    const auto walk = [&f] {
        int count = 0;
        for (auto entry : f.Filter<BallComponent, CaughtComponent>()) count += sizeof(entry) > 0;
        benchmark::DoNotOptimize(count);
    };
    for (auto _ : state) walk();
    base::Goal(state, base::MedianSeconds(1000, walk) * 1e9, 100);  // nanoseconds a walk
}
BENCHMARK(FilterWithoutMatch);

void GetComponent(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    std::vector<EntityRef> entities;
    for (auto [entity, ball] : f.Filter<BallComponent>()) entities.push_back(entity);
    const auto get = [&] {
        FP sum;
        for (const EntityRef entity : entities) sum += f.Get<BallComponent>(entity).Speed;
        benchmark::DoNotOptimize(sum);
    };
    for (auto _ : state) get();
    base::Goal(state, base::MedianSeconds(1000, get) * 1e9 / 2000, 8);  // nanoseconds
}
BENCHMARK(GetComponent);

}  // namespace
}  // namespace simulation::toy
