/*
 * Benchmarks the path of a single changed record through `OnRecord` and `Publish` to the
 * observers. It builds a table of ready items, attaches a store and subscribers, and times
 * repeated updates of one item. The result is the ratio between a large and a small table.
 */
#include "economy/inventory/InventoryTable.h"

#include "base/Bench.h"
#include "base/DisposableCollection.h"
#include "platform/statestore/StandardEntityConnector.h"

namespace economy {
namespace {

struct State {
    platform::EntityState<std::string, InventoryItemState> Items;
};

const platform::StandardEntityConnector<State, InventoryItemState> connector(
    &State::Items, [](const InventoryItemState& item) { return item.ID(); });

/// Measures how much longer a pushed item takes among 5,000 items than among 500, while a store
/// holds all items and a hundred subscribers observe one item each.
void PushOfOneItem(benchmark::State& state) {
    const auto push = [](int count) {
        InventoryTable<InventoryItemKind> items;
        for (int i = 0; i < count; ++i) {
            InventoryItemKind::Asset asset;
            asset.mutable_item()->mutable_info()->set_i_d("item/" + std::to_string(i));
            items.OnAsset(std::make_shared<const InventoryItemKind::Asset>(asset));
            // An item needs both an asset and a record to be ready; without the record, the
            // streams would leave it out.
            InventoryItemKind::Record record;
            record.set_i_d("item/" + std::to_string(i));
            items.OnRecord(record);
        }
        items.Publish();

        platform::ReduxStore<State> store(connector.CreateReducers());
        // Declared after the table and the store, so it is destroyed before them.
        base::DisposableCollection subs;
        subs.Add(connector.RegisterForAddAll(store, items.ObserveAll()));
        int heard = 0;
        for (int i = 0; i < 100; ++i) {
            subs.Add(items.ObserveOne("item/" + std::to_string(i)).Subscribe([&] { ++heard; }));
        }
        InventoryItemKind::Record record;
        // One of the hundred observed items, so exactly one of the `ObserveOne` subscribers is
        // concerned by each push.
        record.set_i_d("item/7");
        return base::MedianSeconds(101, [&] {
            record.set_quantity(record.quantity() + 1);
            items.OnRecord(record);
            items.Publish();
        });
    };
    for (auto _ : state) {
        const double few = push(500), many = push(5'000);
        state.counters["us_among_500"] = few * 1e6;
        base::Goal(state, many / few, 20);
    }
}
// One iteration is enough, because each `push` already takes the median of 101 runs.
BENCHMARK(PushOfOneItem)->Iterations(1);

}  // namespace
}  // namespace economy
