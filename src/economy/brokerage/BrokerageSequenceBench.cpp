/*
 * Checks that the time to build and convert the steps of an exchange grows in proportion to its
 * lines. It makes a small and a large layered exchange, runs both through the same path from
 * message to presentation entries, and compares the median times.
 */
#include "economy/brokerage/BrokerageSequence.h"

#include "base/Bench.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "platform/testing/TestClient.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

// Answers at once with a single entry and looks nothing up, so the provider adds little to the
// measured time.
class Items : public IBrokeragePresentationProvider {
public:
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override {
        co_return PresentationEntries{
            std::make_shared<StandardPresentationEntry>(entry, entry->ID(), quantity)};
    }
};

/// Returns an exchange of chests, each followed by the nine items in it.
ExchangeResult::Message MakeResult(int lines) {
    ExchangeResult::Message result;
    // Without a layered grouping, all lines would fall into one group. Here 1,000 lines give 101
    // groups: one for the 100 chests and one for the contents of each chest.
    result.mutable_presentation_cue()->set_grouping("layered");
    for (int i = 0; i < lines; ++i) {
        auto& line = *result.add_ledger();
        line.set_type("itm");
        line.set_i_d("item-" + std::to_string(i));
        line.set_op(zek::services::brokerage::common::OP_GIVE);
        line.set_q(1);
        line.set_exchange_entry_i_d(std::to_string(i));
        if (i % 10 == 0) continue;
        line.set_layer(1);
        line.add_parents(std::to_string(i - i % 10));
    }
    return result;
}

/// Measures how much longer a line takes in an exchange of 10,000 lines than in one of 1,000, from
/// the server's response to the presentation.
void RevealOfAnExchange(benchmark::State& state) {
    platform::TestClient client({platform::CreateManager<BrokeragePresentationManager>});
    auto& manager = client.Get<BrokeragePresentationManager>();
    Items items;
    manager.RegisterBrokeragePresentationProvider("itm", items);

    const auto reveal = [&](const ExchangeResult::Message& message) {
        const auto sequence = BrokerageSequence::CreateBrokerageSequence(
                                  std::make_shared<const ExchangeResult>(message))
                                  .Get();
        for (const auto& step : sequence->Steps()) manager.ConvertStepToPresentation(step).Get();
    };
    // Built outside the timed calls, so that making the messages isn't measured.
    const auto small = MakeResult(1'000), large = MakeResult(10'000);
    for (auto _ : state) {
        const double few = base::MedianSeconds(50, [&] { reveal(small); });
        const double many = base::MedianSeconds(15, [&] { reveal(large); });
        state.counters["ms_for_1000"] = few * 1e3;
        // Ten times the lines should take ten times as long, which gives 1 here. For example, 5 ms
        // and 60 ms give 1.2, while quadratic growth would give about 10.
        base::Goal(state, many / few / 10, 2);
    }
}
BENCHMARK(RevealOfAnExchange)->Iterations(1);

}  // namespace
}  // namespace economy
