#include "base/Bench.h"
#include "base/Operators.h"

namespace base {
namespace {

/// Measures subscribing to all inputs, each of which yields one item, and ending the subscription.
template <class Join>
double SecondsFor(size_t inputs, const Join& join) {
    std::vector<BehaviorSubject<int>> subjects;
    for (size_t i = 0; i < inputs; ++i) {
        subjects.emplace_back(0);
    }
    const std::vector<Observable<int>> sources(subjects.begin(), subjects.end());
    return MedianSeconds(9, [&] {
        auto subscription = join(sources).Subscribe([] {});
        subscription.End();
    });
}

/// Compares the time per input with 5,000 inputs to that with 500.
template <class Join>
void Compare(benchmark::State& state, const Join& join) {
    for (auto _ : state) {
        Goal(state, SecondsFor(5'000, join) / SecondsFor(500, join) / 10, 5);
    }
}

void MergeOfManyAgainstFew(benchmark::State& state) {
    Compare(state, [](const std::vector<Observable<int>>& all) { return Merge(all); });
}
BENCHMARK(MergeOfManyAgainstFew)->Iterations(1);

void CombineLatestOfManyAgainstFew(benchmark::State& state) {
    Compare(state, [](const std::vector<Observable<int>>& all) { return CombineLatest(all); });
}
BENCHMARK(CombineLatestOfManyAgainstFew)->Iterations(1);

}  // namespace
}  // namespace base
