/*
 * Measures how long frame operations take relative to a simpler baseline. Each benchmark builds
 * its own `FullFrame`, prepares its data outside the timed callbacks, and gives `base::TimesOf`
 * two callbacks: first the operation, then the baseline. The result goes to `base::Goal` together
 * with the limit for that operation. Results that nothing else reads go through `DoNotOptimize`,
 * as the compiler could otherwise drop the work.
 */
#include <cstring>
#include <unordered_map>

#include "base/Bench.h"
#include "simulation/core/Simulation.h"
#include "simulation/core/ToySimulation.h"

namespace simulation::toy {
namespace {

/// A frame as full as in a fight: 2,000 entities with a few components each, 1 MB in all.
struct FullFrame {
    // The order of these members matters: `Running` keeps a reference to `Game.Rules`, and `Full`
    // is built on the context of `Running`. Destruction runs in reverse, so each goes before what
    // it depends on.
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
            // Only 0, 20, 40 up to 1980 get past this line, so 100 baskets hold 600 numbers each.
            if (i % 20) continue;
            const auto catches = f.Resolve(f.Add<BasketComponent>(entity).Catches);
            for (int j = 0; j < 600; ++j) catches.Add(j);
        }
    }
};

/// Compared with a plain copy of the same bytes.
void CopyFrame(benchmark::State& state) {
    FullFrame full;
    Frame copy(full.Running->Context());
    // The first copy happens outside the measurement, so work that only a new frame needs doesn't
    // count.
    copy.CopyFrom(*full.Full);
    const auto from = full.Full->Bytes();
    std::vector<std::byte> to(from.size());
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            1001, [&] { copy.CopyFrom(*full.Full); },
            [&] {
                std::memcpy(to.data(), from.data(), from.size());
                benchmark::DoNotOptimize(to.data());
            });
    }
    base::Goal(state, times, 1.5);
}
// One iteration is enough because `TimesOf` gets its own count, and `times` is overwritten rather
// than added up.
BENCHMARK(CopyFrame)->Iterations(1);

/// Compared with getting the same components for each entity individually.
void FilterEntities(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    std::vector<EntityRef> entities;
    // Collected beforehand so that the baseline is timed for its lookups, not for finding the
    // entities.
    for (auto [entity, ball] : f.Filter<BallComponent>()) entities.push_back(entity);
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            1001,
            [&] {
                FP sum;
                for (auto [entity, ball, transform] : f.Filter<BallComponent, Transform3D>()) {
                    sum += ball.Speed + transform.Position.Y;
                }
                benchmark::DoNotOptimize(sum);
            },
            [&] {
                FP sum;
                for (const EntityRef entity : entities) {
                    sum += f.Get<BallComponent>(entity).Speed;
                    sum += f.Get<Transform3D>(entity).Position.Y;
                }
                benchmark::DoNotOptimize(sum);
            });
    }
    base::Goal(state, times, 3);
}
BENCHMARK(FilterEntities)->Iterations(1);

/// Compared with a filter that finds all 2,000 entities.
void FilterWithoutMatch(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    // This entity is caught but has no ball, so no entity has both components, although both types
    // occur in the frame.
    f.Add<CaughtComponent>(f.Create());
    int count = 0;
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            1001,
            [&] {
                for (auto entry : f.Filter<BallComponent, CaughtComponent>()) {
                    // `sizeof` doesn't evaluate its operand, so this adds 1 per entry without
                    // reading a component.
                    count += sizeof(entry) > 0;
                }
            },
            [&] {
                for (auto entry : f.Filter<BallComponent, Transform3D>())
                    count += sizeof(entry) > 0;
            });
        benchmark::DoNotOptimize(count);
    }
    base::Goal(state, times, 0.02);
}
BENCHMARK(FilterWithoutMatch)->Iterations(1);

/// Compared with a lookup in a hash map.
void GetComponent(benchmark::State& state) {
    FullFrame full;
    Frame& f = *full.Full;
    std::vector<EntityRef> entities;
    std::unordered_map<int, BallComponent> map;
    for (auto [entity, ball] : f.Filter<BallComponent>()) {
        entities.push_back(entity);
        map[entity.Index] = ball;
    }
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            1001,
            [&] {
                FP sum;
                for (const EntityRef entity : entities) sum += f.Get<BallComponent>(entity).Speed;
                benchmark::DoNotOptimize(sum);
            },
            [&] {
                FP sum;
                // `find` needs no check for a miss, since the loop above put each of these
                // entities into the map.
                for (const EntityRef entity : entities) sum += map.find(entity.Index)->second.Speed;
                benchmark::DoNotOptimize(sum);
            });
    }
    base::Goal(state, times, 3);
}
BENCHMARK(GetComponent)->Iterations(1);

}  // namespace
}  // namespace simulation::toy
