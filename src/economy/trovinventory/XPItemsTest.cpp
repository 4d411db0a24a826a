/*
 * Checks the XP arithmetic and the selling rules with small tables whose results can be worked out
 * by hand. The plain tests pass literal curves, item lists and parsed text to pure functions and
 * need no client. The tests based on TrovInventoryTest put prices and items into a test client,
 * and LoadAssets then hands them to the managers, so the assets have to be put first.
 */
#include "economy/trovinventory/XPItems.h"

#include "base/Operators.h"
#include "economy/testing/EconomyTest.h"
#include "economy/trovinventory/TrovInventoryManager.h"
#include "platform/assets/Curves.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace economy::TrovInventory {
namespace {

using platform::CreateManager;
using platform::Parse;

/// Returns a curve with the first value at 1, the second at 2 and so on.
Curve Steps(const std::vector<double>& values) {
    Curve curve;
    for (size_t i = 0; i < values.size(); ++i) {
        auto& segment = *curve.add_segments();
        // Segment i starts at level i + 1, so three values cover the levels 1 to 3 and leave none
        // at 4. The tests use that gap as the curve's end.
        segment.set_start(static_cast<float>(i + 1));
        segment.set_end(static_cast<float>(i + 2));
        segment.mutable_polynomial()->set_e(static_cast<float>(values[i]));
    }
    return curve;
}

TEST(XPItems, CalculateTheXPOfALevelAndTheLevelOfXP) {
    const Curve curve = Steps({100.2, 200, 300});
    // Level 1 needs 100.2, rounded up to 101. The way to level 4 takes 101 + 200 + 300 = 601 XP,
    // of which 50 are already there.
    EXPECT_EQ(CalculateXPToLevelCap(curve, 1, 50, 4), 551);
    EXPECT_EQ(CalculateXPToLevelCap(curve, 4, 0, 4), std::nullopt);
    EXPECT_EQ(CalculateXPToLevelCap(curve, 1, 0, 5), std::nullopt);  // the curve ends

    // Level 1 needs 101 XP: from 90, 11 more reach level 2 exactly, and 10 more don't. Adding 400
    // makes 490, which pays for two levels (301); the gate at 3 discards the other 189 and reports
    // the 200 of level 2. In the last case, 90 + INT32_MAX doesn't fit into 32 bits, so the sum
    // needs a wider type.
    const struct {
        int level, xp, added, gate;
        std::optional<NewLevelXP> result;
    } cases[] = {
        {1, 90, 11, 3, NewLevelXP{2, 0, 200}},
        {1, 90, 10, 3, NewLevelXP{1, 100, 101}},
        {1, 90, 400, 3, NewLevelXP{3, 0, 200}},
        {1, 90, 0, 3, NewLevelXP{1, 90, 101}},
        {1, 90, -1, 3, std::nullopt},
        {3, 0, 10, 3, std::nullopt},
        {3, 0, 300, 9, std::nullopt},  // no value at 4
        {1, 90, INT32_MAX, 3, NewLevelXP{3, 0, 200}},
    };
    for (const auto& [level, xp, added, gate, result] : cases) {
        EXPECT_EQ(CalculateNewLevelXP(curve, level, xp, added, gate), result) << xp << "+" << added;
    }
    // Rounding up turns 0.5 into 1, so a single XP completes the level. A requirement of 0 yields
    // no result.
    EXPECT_EQ(CalculateNewLevelXP(Steps({0.5, 9}), 1, 0, 1, 9), (NewLevelXP{2, 0, 9}));
    EXPECT_EQ(CalculateNewLevelXP(Steps({0}), 1, 0, 1, 9), std::nullopt);
}

TEST(XPItems, AutomaticSelectionMayExceedTheTargetOnlyWithTheSmallestItem) {
    const std::vector<OwnedXPItem> owned = {{"B", 10, 1, 30}, {"A", 5, 10, 100}};
    using Items = std::vector<UseXPItem>;
    // For 250 XP, two A give 200 and two B cover the missing 50 with 60. With 15 soft currency,
    // one A leaves 5, which pays for five B and hits 250 exactly. If the smallest id is C, B has
    // to round down, and 20 XP stay uncovered.
    const struct {
        int64_t target, softCurrency;
        std::string smallest;
        Items chosen;
    } cases[] = {
        {250, 1000, "B", {{"A", 2}, {"B", 2}}},
        {250, 15, "B", {{"A", 1}, {"B", 5}}},
        {250, 1000, "C", {{"A", 2}, {"B", 1}}},
        {0, 1000, "B", {}},
        {-5, 1000, "B", {}},
        {100'000, 1'000'000, "B", {{"A", 5}, {"B", 10}}},
        {1, 0, "B", {}},
    };
    for (const auto& [target, softCurrency, smallest, chosen] : cases) {
        EXPECT_EQ(CalculateAutoXPItems(target, softCurrency, owned, smallest), chosen) << target;
    }
    // One item gives 2 XP less than INT64_MAX + 1, so two are needed. The price of 0 mustn't cause
    // a division by zero, and neither rounding up nor doubling the XP may overflow.
    EXPECT_EQ(CalculateAutoXPItems(INT64_MAX, 0, {{"A", INT64_MAX, 0, INT64_MAX - 1}}, "A"),
              (Items{{"A", 2}}));
}

TEST(XPItems, SoftCurrencyCountsInWholeUnits) {
    // Each 12.9 is cut to 12 before adding, so two entries make 24 and not 25.
    const std::string coins = "entries {type: 'rss' i_d: 'currency/sc' quantity: '12.9'}";
    const std::tuple<std::string, bool, std::optional<int64_t>> cases[] = {
        {"", true, 0},
        {coins + coins, true, 24},
        {coins + "entries {type: 'itm' i_d: 'a' quantity: '1'}", true, std::nullopt},
        {coins + "entries {type: 'itm' i_d: 'a' quantity: '1'}", false, 12},
    };
    for (const auto& [text, only, expected] : cases) {
        const auto list = Parse<BrokerageListAsset::Message>(text);
        EXPECT_EQ(GetSoftCurrency(&list, only), expected) << text;
    }
    EXPECT_EQ(GetSoftCurrency(nullptr, false), std::nullopt);
}

class TrovInventoryTest : public EconomyTest {
protected:
    TrovInventoryTest()
        : EconomyTest({CreateManager<GamestoreManager>, CreateManager<TrovInventoryManager>}) {}

    void PutPrice(const std::string& id, const std::string& text) {
        client.Assets.Put("gamestore", id,
                          Parse<GamestoreManager::Price>("i_d: '" + id + "' " + text));
    }
};

// The expected ids follow the order in which the prices are put, with s before l. The price
// gxp/rune/s is left out because it lacks the suffix /xp, and cxp/s/xp because of its category.
TEST_F(TrovInventoryTest, XPItemsAreListedEvenIfThePlayerHasNone) {
    const std::string cost = "buy_price {entries {type: 'rss' i_d: 'currency/sc' quantity: '2'}}";
    PutPrice("gxp/rune/s/xp", "entry {type: 'gxp' quantity: '10'}" + cost);
    PutPrice("gxp/rune/l/xp", "entry {type: 'gxp' quantity: '50'}" + cost);
    PutPrice("gxp/x/xp", "entry {type: 'gxp' quantity: '1'}" + cost);
    PutPrice("gxp/rune/s", "entry {type: 'itm' i_d: 'gxp/rune/s'}");
    PutPrice("cxp/s/xp", "entry {type: 'cxp' quantity: '10'}");
    PutItem("gxp/rune/s");
    client.LoadAssets();
    base::BehaviorSubject<XPPriceItems> table;
    const auto sub = ObserveXPPriceItems(*client.Root, "gxp").ForwardTo(table);
    EXPECT_EQ(table.Value().Ids(), (std::vector<std::string>{"gxp/rune/s", "gxp/rune/l", "gxp/x"}));
    EXPECT_EQ(table.Value().Find("gxp/rune/l")->SoftCurrency, 2);
    EXPECT_EQ(table.Value().Find("gxp/rune/s")->Item, nullptr);
    EXPECT_TRUE(CalculateAutoXPItems(inventory, 30, table.Value(), "gxp/rune").empty());

    Give("itm", "gxp/rune/s", 9);
    Give("rss", "currency/sc", 100);
    Login();
    EXPECT_EQ(table.Value().Find("gxp/rune/s")->Item, inventory.GetItem("gxp/rune/s"));
    // 35 XP take four runes of 10 XP, which cost 8 of the 100 soft currency. The rune l isn't
    // owned, and gxp/x doesn't match the prefix.
    EXPECT_EQ(CalculateAutoXPItems(inventory, 35, table.Value(), "gxp/rune"),
              (std::vector<UseXPItem>{{"gxp/rune/s", 4}}));
    EXPECT_EQ(CalculateXPFromItems({{"gxp/rune/s", 4}, {"gxp/rune/l", 1}}, table.Value()), 90);
    // INT64_MAX * 10 exceeds 64 bits, so the total has to saturate instead of wrapping around.
    EXPECT_EQ(CalculateXPFromItems({{"gxp/rune/s", INT64_MAX}}, table.Value()), INT32_MAX);
    EXPECT_THROW(CalculateXPFromItems({{"cxp/s", 1}}, table.Value()), base::ArgumentError);
}

TEST_F(TrovInventoryTest, TabsAreSorted) {
    // b and c share a sort order, and the expected result keeps b first.
    for (const auto& [id, order] : {std::pair("a", 2), {"b", 1}, {"c", 1}}) {
        TrovInventoryManager::Tab tab;
        tab.set_id(id);
        tab.set_sort_order(order);
        client.Assets.Put("trovinventory", id, tab);
    }
    client.LoadAssets();
    std::string ids;
    for (const auto& tab : client.Get<TrovInventoryManager>().Tabs()) ids += tab->id();
    EXPECT_EQ(ids, "bca");
}

TEST_F(TrovInventoryTest, ItemsAreSoldOnlyForSoftCurrency) {
    const std::string coins = "entries {type: 'rss' i_d: 'currency/sc' quantity: '5'}";
    // A price of 0 differs from no price: a sell_price without entries gives 0, a missing one
    // nullopt. An entry type other than itm also gives nullopt, as does a sell price that asks for
    // more than soft currency.
    const std::tuple<const char*, std::string, std::optional<int64_t>> cases[] = {
        {"a", "entry {type: 'itm'} sell_price {" + coins + "}", 5},
        {"b", "entry {type: 'itm'} sell_price {}", 0},
        {"c", "entry {type: 'itm'}", std::nullopt},
        {"d", "entry {type: 'ger'} sell_price {" + coins + "}", std::nullopt},
        {"e", "entry {type: 'itm'} sell_price {" + coins + " entries {type: 'itm'}}", std::nullopt},
    };
    for (const auto& [id, price, expected] : cases) {
        PutItem(id);
        PutPrice(id, price);
    }
    PutItem("f");
    client.LoadAssets();
    const auto prices = base::FirstAsync(client.Get<GamestoreManager>().Pricings()).Get();
    for (const auto& [id, price, expected] : cases) {
        EXPECT_EQ(CreateItemWithSellPrice(inventory.GetItem(id), prices).SellPrice, expected) << id;
    }
    EXPECT_EQ(CreateItemWithSellPrice(inventory.GetItem("f"), prices).SellPrice, std::nullopt);
}

}  // namespace
}  // namespace economy::TrovInventory
