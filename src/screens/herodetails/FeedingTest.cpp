/*
 * Checks how a meal limits the quantities that a player selects, and how it reacts when the
 * inventory shrinks. The fixture gives a player coins and items, waits until the meal lists its
 * foods, and then sets the missing XP and starts counting changes. The tests select through `Step`
 * and `ChooseMost` and compare the result as text from `Chosen`.
 */
#include "screens/herodetails/Feeding.h"

#include "economy/testing/EconomyTest.h"

namespace ui {
namespace {

using economy::TrovInventory::XPPriceItem;

class FeedingTest : public economy::EconomyTest {
protected:
    FeedingTest() {
        PutResource("currency/sc");
        // Two of these become foods. "xp/worthless" has no price, "xp/auto" is excluded by the
        // meal's last argument, and "else" lacks the prefix "xp/".
        for (const char* const id : {"xp/small", "xp/large", "xp/worthless", "xp/auto", "else"}) {
            PutItem(id);
        }
        client.LoadAssets();
        Login();
        Give("rss", "currency/sc", 100);
        Give("itm", "xp/small", 10000);
        Give("itm", "xp/large", 2);
        Give("itm", "xp/worthless", 1);
        Give("itm", "xp/auto", 1);
        Give("itm", "else", 1);
        // The meal is created before the constructor's body runs, so its foods appear as the
        // inventory arrives.
        WaitFor([&] {
            return ItemQuantity("xp/small") == 10000 && ItemQuantity("xp/large") == 2 &&
                   ResourceQuantity("currency/sc") == 100 && Meal.Foods().size() == 2;
        });
        Meal.SetMissingXP(255);
        Meal.Follow([this] { ++Changes; });
    }

    static base::BehaviorSubject<Feeding::Prices> Prices() {
        // Takes the XP first, whereas `XPPriceItem` starts with the coins.
        const auto price = [](int64_t xp, int64_t coins) {
            return std::make_shared<const XPPriceItem>(XPPriceItem{coins, xp});
        };
        return base::BehaviorSubject(
            Feeding::Prices({"xp/large", "xp/small", "xp/auto", "else"},
                            {price(100, 30), price(10, 2), price(5, 1), price(1, 1)}));
    }
    /// Describes the selection and its effect, for example "small3 | 30xp 6c".
    std::string Chosen() const {
        std::string all;
        for (const auto& item : Meal.Chosen()) {
            all += item.ID.substr(3) + std::to_string(item.Quantity) + " ";
        }
        return all + "| " + std::to_string(Meal.XP()) + "xp " + std::to_string(Meal.Cost()) + "c";
    }

    int Changes = 0;
    // Must be declared before `Meal`, whose initializer uses it.
    const base::BehaviorSubject<Feeding::Prices> _prices = Prices();
    Feeding Meal{inventory, "xp/", _prices, "auto"};
};

TEST_F(FeedingTest, LimitsXPItemsToTheAvailableAndUsefulQuantity) {
    ASSERT_EQ(Meal.Foods().size(), 2);
    EXPECT_EQ(Meal.Foods()[0].Item->ID(), "xp/small") << "items with the least XP come first";

    // The steps build on each other, with 255 XP missing. After one large item, 155 XP remain, so
    // the most is 16 small ones: 100 + 160 = 260 XP for 30 + 32 = 62 coins. A further large item
    // is refused until a small one is taken back, as 250 XP is still too little. With two large
    // items, 55 XP remain, so `ChooseMost` lowers the small ones from 15 to 6.
    const struct {
        const char* Food;
        int Step;  // 0 selects the most
        bool IsTaken;
        const char* Chosen;
    } steps[] = {
        {"xp/small", -1, false, "| 0xp 0c"},
        {"xp/large", 1, true, "large1 | 100xp 30c"},
        {"xp/small", 0, true, "small16 large1 | 260xp 62c"},
        {"xp/large", 1, false, "small16 large1 | 260xp 62c"},
        {"xp/small", -1, true, "small15 large1 | 250xp 60c"},
        {"xp/large", 1, true, "small15 large2 | 350xp 90c"},
        {"xp/small", 0, true, "small6 large2 | 260xp 72c"},
        {"xp/small", -6, true, "large2 | 200xp 60c"},
        {"xp/large", 1, false, "large2 | 200xp 60c"},  // none left
        {"xp/large", 0, true, "large2 | 200xp 60c"},
        {"else", 1, false, "large2 | 200xp 60c"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Chosen);
        if (step.Step != 0) {
            EXPECT_EQ(Meal.Step(step.Food, step.Step), step.IsTaken);
        } else {
            Meal.ChooseMost(step.Food);
        }
        EXPECT_EQ(Chosen(), step.Chosen);
    }
}

TEST_F(FeedingTest, FollowsThePlayersInventory) {
    Meal.Step("xp/large", 2);
    Meal.Step("xp/small", 1);
    EXPECT_TRUE(Meal.CanPay());
    const int changes = Changes;
    // The selection costs 2 * 30 + 2 = 62 coins, and 50 are left.
    Give("rss", "currency/sc", -50);
    WaitFor([&] { return !Meal.CanPay(); });
    Give("itm", "xp/large", -1);
    WaitFor([&] { return Meal.Find("xp/large")->Chosen == 1; });
    Give("itm", "xp/large", -1);
    WaitFor([&] { return !Meal.Find("xp/large"); });
    EXPECT_EQ(Chosen(), "small1 | 10xp 2c");
    EXPECT_GE(Changes, changes + 3);
}

}  // namespace
}  // namespace ui
