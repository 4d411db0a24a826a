/*
 * Checks price lookups, trades and promo codes by running the managers against a local server.
 * Tests put assets on the server side and load them into the client, then log in where balances
 * matter. A trade returns its result before the new balances are sure to have arrived, so the
 * tests read the result at once but wait for the balances.
 */
#include "economy/gamestore/GamestoreManager.h"

#include "economy/promocodes/PromoCodesManager.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/GamestoreService.h"
#include "localserver/PromoCodeService.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using platform::CreateManager;
using platform::Parse;

class GamestoreManagerTest : public EconomyTest {
protected:
    GamestoreManagerTest()
        : EconomyTest({CreateManager<GamestoreManager>, CreateManager<PromoCodesManager>}) {
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::PromoCodeService>();
    }

    // The id is pasted between single quotes into the message text, so it must not contain a quote
    // itself. `text` supplies the remaining fields.
    void PutPrice(const std::string& id, const std::string& text) {
        client.Assets.Put("gamestore", id,
                          Parse<GamestoreManager::Price>("i_d: '" + id + "' " + text));
    }

    GamestoreManager& store = client.Get<GamestoreManager>();
};

TEST_F(GamestoreManagerTest, PriceRequestsWaitForTheConfig) {
    // No config is loaded yet, so this request has to stay open until LoadAssets.
    const auto early = store.GetPrices("itm", "sword");
    PutPrice("a", "entry {type: 'itm' i_d: 'sword'}");
    PutPrice("b", "entry {type: 'itm' i_d: 'bow'}");
    PutPrice("c", "entry {type: 'itm' i_d: 'sword'}");
    PutPrice("d", "entry {type: 'ger' i_d: 'sword'}");
    EXPECT_FALSE(early.IsDone());
    client.LoadAssets();
    // Only "a" and "c" match in both type and id: "b" is another item, and "d" has another type.
    ASSERT_EQ(early.Get().size(), 2);
    EXPECT_EQ(early.Get()[1]->i_d(), "c");
    // Once the config is there, goods without a price give an empty list instead of waiting.
    EXPECT_TRUE(store.GetPrices("itm", "axe").Get().empty());
    using base::FirstAsync;
    EXPECT_EQ(FirstAsync(store.ObservePricingsForType("itm")).Get().Ids().size(), 3);
    EXPECT_EQ(FirstAsync(store.ObservePricingById("b")).Get()->entry().i_d(), "bow");
    EXPECT_EQ(FirstAsync(store.ObservePricingById("x")).Get(), nullptr);
}

TEST_F(GamestoreManagerTest, BuysAndSellsOnlyIfThePlayerCanPay) {
    // One unit of this price is 2 swords, bought for 1.5 gold or sold for 1.
    PutPrice("sword",
             "entry {type: 'itm' i_d: 'sword' quantity: '2'}"
             "buy_price {entries {type: 'rss' i_d: 'gold' quantity: '1.5'}}"
             "sell_price {entries {type: 'rss' i_d: 'gold' quantity: '1'}}");
    client.LoadAssets();
    Give("rss", "gold", 5);
    Login();

    const auto bought = store.Buy("sword", 2).Get();
    // Two units give 2 * 2 = 4 swords and cost 2 * 1.5 = 3 of the 5 gold.
    EXPECT_EQ(bought->Gives()->TransactionEntries().at(0)->Q(), 4);
    WaitFor([&] { return ItemQuantity("sword") == 4; });
    EXPECT_EQ(ResourceQuantity("gold"), 2);
    // A second purchase would cost 3 gold, but only 2 are left.
    EXPECT_THROW(store.Buy("sword", 2).Get(), NonSufficientFundsException);

    // The context of a line comes back as extra data on the entry that is taken. Two lines of one
    // unit each sell 4 swords for 2 gold, which brings the gold from 2 to 4.
    const auto line = GamestoreManager::NewPriceQuantity("sword", 1, {{"gid", "7"}});
    const auto sold = store.Sell({line, line}).Get();
    EXPECT_EQ(sold->Takes()->TransactionEntries().at(0)->GetExtraAsString("gid"), "7");
    WaitFor([&] { return ResourceQuantity("gold") == 4; });
    EXPECT_EQ(ItemQuantity("sword"), 0);
}

TEST_F(GamestoreManagerTest, ACodeCanBeRedeemedOnlyOnce) {
    client.Assets.Put(
        "server-economy", "promocode/hello",
        Parse<BrokerageListAsset::Message>("entries {type: 'rss' i_d: 'gold' quantity: '10'}"));
    Login();
    auto& codes = client.Get<PromoCodesManager>();
    // The asset is called "hello", so this also shows that the case of a code doesn't matter.
    EXPECT_EQ(codes.RedeemPromoCode("Hello").Get()->Gives()->TransactionEntries().size(), 1);
    WaitFor([&] { return ResourceQuantity("gold") == 10; });
    using namespace assets::promocodes::common;
    // The first element fixes the pair type that the bare braces of the second one need.
    for (const auto& [code, reason] :
         {std::pair("hello", ERROR_TYPE_ALREADY_REDEEMED), {"bye", ERROR_TYPE_INVALID_CODE}}) {
        try {
            codes.RedeemPromoCode(code).Get();
            // FAIL returns from the test without throwing, so the handler below can't swallow it.
            FAIL() << code;
        } catch (const PromoCodeException& error) {
            EXPECT_EQ(error.ErrorType, reason) << code;
        }
    }
}

}  // namespace
}  // namespace economy
