/*
 * Measures how much slower it gets to acknowledge one item when ten times as many items are
 * observed under the same key. A timed round acknowledges one hero and takes it back, with 50
 * heroes and then with 500, and the ratio of the two medians is held against a goal of 20.
 */
#include "engagement/reddots/RedDotManager.h"

#include "base/Bench.h"
#include "base/Operators.h"
#include "platform/testing/TestClient.h"

namespace engagement {
namespace {

/// The time to acknowledge one hero among 500, relative to one among 50. The card of each hero
/// observes its dot.
void AcknowledgeOneHero(benchmark::State& state) {
    const auto acknowledge = [](int count) {
        platform::TestClient client({platform::CreateManager<RedDotManager>});
        auto& dots = client.Get<RedDotManager>();
        std::vector<std::string> heroes;
        for (int i = 0; i < count; ++i) heroes.push_back("hero-" + std::to_string(i));
        base::DisposableCollection subs;
        subs.Add(dots.RegisterAcknowledgeable(
            "roster.new", [heroes](const RedDotKey&) { return base::Constant(heroes); },
            {.Prune = false, .MaxEntries = 0}));
        subs.Add(dots.RegisterAggregate("roster"));
        int lit = 0;
        for (const std::string& hero : heroes) {
            subs.Add(
                dots.ObserveItem("roster.new", hero).Subscribe([&lit](const RedDotItemState& item) {
                    lit += item.Active ? 1 : -1;
                }));
        }
        // The heroes with even indices are acknowledged before the timing, so the timed calls work
        // on a mix of both kinds. The hero at index 1 is left out, so both calls of a round change
        // its state.
        for (int i = 0; i < count; i += 2) dots.Acknowledge("roster.new", heroes[i]);
        return base::MedianSeconds(101, [&] {
            dots.Acknowledge("roster.new", heroes[1]);
            dots.Unacknowledge("roster.new", heroes[1]);
            benchmark::DoNotOptimize(lit);
        });
    };
    for (auto _ : state) {
        const double few = acknowledge(50), many = acknowledge(500);
        state.counters["us_among_50"] = few * 1e6;
        base::Goal(state, many / few, 20);
    }
}
BENCHMARK(AcknowledgeOneHero)->Iterations(1);

}  // namespace
}  // namespace engagement
