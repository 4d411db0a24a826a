/*
 * Compares how long choosing the most of one food takes with 10000 items in stock and with 10.
 * Each `Larder` logs in a test player, waits until the items have arrived, and then times
 * `ChooseMost` on a meal of its own. The benchmark divides the two times and sets the ratio
 * against a goal of 5, so the speed of the machine largely cancels out.
 */
#include "base/Bench.h"
#include "economy/testing/EconomyTest.h"
#include "screens/herodetails/Feeding.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace {

using economy::TrovInventory::XPPriceItem;

/// A player with so many items to feed with.
class Larder : public economy::EconomyTest {
public:
    explicit Larder(int items) {
        PutItem("xp/small");
        client.LoadAssets();
        Login();
        Give("itm", "xp/small", items);
        WaitFor([&] { return ItemQuantity("xp/small") == items; });
    }

    double SecondsToChooseMost() {
        const auto curve = platform::Parse<economy::TrovInventory::Curve>(
            "segments {end: 60 polynomial {d: 15 e: 35}}");
        const auto price = std::make_shared<const XPPriceItem>(XPPriceItem{2, 50});
        const base::BehaviorSubject prices(ui::Feeding::Prices({"xp/small"}, {price}));
        ui::Feeding meal(inventory, "xp/", prices, [&](int32_t xp) {
            const auto next = economy::TrovInventory::CalculateNewLevelXP(curve, 1, 0, xp, 60);
            return !next || next->Level >= 60;
        });
        return base::MedianSeconds(1000, [&] { meal.ChooseMost("xp/small"); });
    }

private:
    // GoogleTest declares this pure virtual. Without it, `Larder` couldn't be created directly,
    // outside of `TEST_F`.
    void TestBody() override {}
};

}  // namespace

static void MaxOnTenThousandItemsAgainstTen(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        ratio = Larder(10000).SecondsToChooseMost() / Larder(10).SecondsToChooseMost();
    }
    base::Goal(state, ratio, 5);
}
BENCHMARK(MaxOnTenThousandItemsAgainstTen)->Iterations(1);
