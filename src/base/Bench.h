#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

namespace base {

/// Seconds that `work` takes: the median of `runs` runs.
template <class Work>
double MedianSeconds(int runs, Work&& work) {
    std::vector<double> seconds;
    for (int i = 0; i < runs; ++i) {
        const auto start = std::chrono::steady_clock::now();
        work();
        seconds.push_back(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    std::nth_element(seconds.begin(), seconds.begin() + runs / 2, seconds.end());
    return seconds[runs / 2];
}

/// How many times longer `work` takes than `other`: the median of `runs` runs by turns, since a
/// machine's speed wanders.
template <class Work, class Other>
double TimesOf(int runs, Work&& work, Other&& other) {
    std::vector<double> ratios;
    for (int i = 0; i < runs; ++i) {
        const double seconds = MedianSeconds(1, work);
        ratios.push_back(seconds / MedianSeconds(1, other));
    }
    std::nth_element(ratios.begin(), ratios.begin() + runs / 2, ratios.end());
    return ratios[runs / 2];
}

/// States a benchmark's figure and the most that it may be. Call it once, after the loop over
/// `state`; without it the reported figure is the time of one iteration.
inline void Goal(benchmark::State& state, double measured, double goal) {
    state.counters["measured"] = measured;
    state.counters["goal"] = goal;
}

}  // namespace base
