#include <numeric>

#include "base/Bench.h"
#include "platform/statestore/Selectors.h"

namespace platform {
namespace {

struct State {
    int64_t Tick = 0;
    std::shared_ptr<const std::vector<int>> Numbers;
};

/// Compares the time for states in which the selector's input is unchanged to that for states in
/// which it has changed. The selector needs some microseconds for a changed input, like one that
/// filters a list. With less work, the result would mostly depend on the speed of the device's
/// arithmetic.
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
