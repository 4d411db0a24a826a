#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

namespace base {

/// Returns the median duration of `runs` calls of `work`, in seconds.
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

/// Returns how many times longer `work` takes than `other`: the median over `runs` pairs of calls.
/// Calling them alternately cancels out changes of the machine's speed.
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

/// Reports a benchmark's measured value and the highest acceptable one. Call it once, after the
/// loop over `state`. Without it, the time of one iteration is reported.
inline void Goal(benchmark::State& state, double measured, double goal) {
    state.counters["measured"] = measured;
    state.counters["goal"] = goal;
}

}  // namespace base
