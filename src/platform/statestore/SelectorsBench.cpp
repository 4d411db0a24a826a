#include <numeric>

#include "base/Bench.h"
#include "platform/statestore/Selectors.h"

namespace platform {
namespace {

struct State {
    int64_t Tick = 0;
    std::shared_ptr<const std::vector<int>> Numbers;
};

/// The time for a state in which the selector's input is unchanged, as a part of that for one in
/// which it changed. It has some microseconds of work then, as those that filter a list have: with
/// less the figure would tell how fast the device adds.
void SelectorWithUnchangedInput(benchmark::State& bench) {
    const auto numbers =
        Selectors::CreateSelector([](const State& state) -> const auto& { return state.Numbers; });
    const auto sum = Selectors::CreateSelector(numbers, [](const auto& all) {
        return std::accumulate(all->begin(), all->end(), int64_t{0});
    });
    const std::vector<int> some(10'000, 1);
    base::Subject<std::shared_ptr<const State>> states;
    int64_t last = 0;
    const auto subscription = sum.Apply(states).Subscribe([&](int64_t value) { last = value; });

    const auto publish = [&](bool change) {
        std::vector<std::shared_ptr<const State>> made;
        auto same = std::make_shared<const std::vector<int>>(some);
        for (int64_t i = 0; i < 1000; ++i) {
            made.push_back(std::make_shared<const State>(
                State{i, change ? std::make_shared<const std::vector<int>>(some) : same}));
        }
        return base::MedianSeconds(11, [&] {
            for (const auto& state : made) {
                states.OnNext(state);
            }
        });
    };
    for (auto _ : bench) {
        base::Goal(bench, publish(false) / publish(true), 0.25);
        benchmark::DoNotOptimize(last);
    }
}
BENCHMARK(SelectorWithUnchangedInput)->Iterations(1);

}  // namespace
}  // namespace platform
