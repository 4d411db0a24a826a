/*
 * Buys gems with real money from a scripted phone store and checks what the player owns, which
 * intents the local server keeps and which payments stay unconfirmed. The fixture installs the
 * store, then creates the client and fills in one product, one offer and the prices. Each test
 * sets the fields of `phone`, calls `Start`, and drives the client by purchases, reports of
 * payments, clock steps or another loading of the assets. Goods arrive by push, so the tests wait
 * for them.
 */
#include "economy/purchases/IAPManager.h"

#include "base/Operators.h"
#include "economy/offers/OffersManager.h"
#include "economy/testing/EconomyTest.h"
#include "economy/testing/ScriptedAppStore.h"
#include "engine/device/Preferences.h"
#include "localserver/InAppPurchaseService.h"
#include "localserver/economy.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using namespace std::chrono_literals;
using engine::AppStore;
using platform::CreateManager;
using platform::Parse;
using Payment = AppStore::Payment;

/// A base class, so that the store is installed before the client is created.
struct Phone {
    // Base classes are destroyed in reverse order, so the store stays installed until the client
    // is gone.
    const std::shared_ptr<ScriptedAppStore> phone = ScriptedAppStore::Install();
};

class IAPManagerTest : protected Phone, public EconomyTest {
protected:
    IAPManagerTest() : EconomyTest({CreateManager<OffersManager>, CreateManager<IAPManager>}) {
        // Intents saved by an earlier test would otherwise be found by this one, and the check for
        // "{}" could fail.
        engine::Preferences::DeleteAll();
        client.Server.Get<localserver::InAppPurchaseService>();
        PutItem("gem");
        client.Assets.Put("iap", "com.marbolen.qtrov/2",
                          Parse<monetization::assets::iap::client::ProductList>(R"(
                              products {id: 'gems' store_product_id: 'store.gems'})"));
        // The ids form a chain: the pricing "money" costs the product "gems", which the list above
        // maps to "store.gems", which the phone sells for "1,99 €". One purchase yields 10 gems.
        client.Assets.Put("server-offers", "currencies",
                          Parse<localserver::StoreTabOffers>(R"(groups {group {id: 'g' offers {
                              offer {id: 'gems'} offer_instance_id: 'gems' num_available: -1
                              pricings {id: 'money' price {type: 'rmt' i_d: 'gems' quantity: '1'}}
                              items {entries {type: 'itm' i_d: 'gem' quantity: '10'}}}}})"));
        // The phone returns both products whatever ids it is asked for, so the client also has to
        // cope with one that isn't in its list.
        phone->ForSale = {{"store.gems", true, "1,99 €"}, {"store.other", true, "9,99 €"}};
    }

    // A test that changes how the phone answers the first request for prices must do so before
    // this call.
    void Start() {
        client.LoadAssets();
        Login();
        store.OnLogin().Get();  // succeeds although the phone's store never connects
    }
    // Blocks until the tab opens. The tests call this again to see changed prices.
    OfferInstancePtr Gems() {
        return base::FirstAsync(offers.ObserveOffers({}, "currencies"))
            .Get()
            ->OfferGroups[0]
            .Offers[0];
    }
    // Returns a copy, which doesn't follow later changes on the server.
    localserver::Payments OnServer() {
        return client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            return player.State<localserver::Payments>();
        });
    }

    OffersManager& offers = client.Get<OffersManager>();
    IAPManager& store = client.Get<IAPManager>();
};

TEST_F(IAPManagerTest, DeliversAccordingToTheStoresResult) {
    Start();
    const OfferInstancePtr gems = Gems();
    std::vector<std::string> delivered;
    const auto sub = store.CompletedOrders().Subscribe([&](const CompletedOrderPtr& completed) {
        delivered.push_back(completed->Order->TransactionID);
    });
    // The rows build on each other. The failed purchase leaves a cancelled intent and the deferred
    // one an open intent, while those of paid purchases are gone after the delivery, hence 0, 1,
    // 2, 2. The product ids are empty because the phone fills them in.
    const struct {
        Payment Answer;
        bool Gives;   ///< whether the purchase delivers the goods
        int Intents;  ///< number of intents on the server
        int Gems;     ///< what the player owns afterwards
    } cases[] = {
        {{Payment::Paid, {"t1", "", "receipt", 1.99, "EUR"}, "", ""}, true, 0, 10},
        {{Payment::Failed, {}, "UserCancelled", "no"}, false, 1, 10},
        {{Payment::Deferred, {"t2"}, "", ""}, false, 2, 10},
        {{Payment::Paid, {"t3", "", "receipt", 1.99, "EUR"}, "", ""}, true, 2, 20},
    };
    for (const auto& [answer, gives, intents, owned] : cases) {
        phone->Next = answer;
        const auto completed = store.Purchase(gems, "money").Get();
        EXPECT_EQ(completed != nullptr, gives) << answer.Order.TransactionId;
        EXPECT_EQ(OnServer().intents_size(), intents);
        WaitFor([&] { return ItemQuantity("gem") == owned; });
    }
    // The deferred payment clears, and the store reports it twice.
    const AppStore::Order cleared{"t2", "store.gems", "receipt", 1.99, "EUR"};
    // Two reports must lead to one delivery: "t2" is expected only once in the list below.
    phone->Pay(cleared);
    phone->Pay(cleared);
    WaitFor([&] { return ItemQuantity("gem") == 30 && phone->Unconfirmed.empty(); });
    EXPECT_EQ(delivered, (std::vector<std::string>{"t1", "t3", "t2"}));
    EXPECT_EQ(OnServer().intents_size(), 1);
    EXPECT_TRUE(OnServer().intents().begin()->second.is_cancelled());
    EXPECT_EQ(engine::Preferences::GetString("purchase_intent_ids"), "{}");

    // Using the same receipt again gives nothing.
    phone->Pay(cleared);
    // The payment is confirmed although it gives nothing; otherwise the phone would go on
    // returning it as unconfirmed.
    WaitFor([&] { return phone->Unconfirmed.empty(); });
    EXPECT_EQ(delivered.size(), 3);
}

TEST_F(IAPManagerTest, AnUndeliveredPaymentIsDeliveredAfterARestart) {
    Start();
    phone->Next = {Payment::Paid, {"t1", "", "", 1.99, "EUR"}, "", ""};  // no receipt yet
    EXPECT_THROW(store.Purchase(Gems(), "money").Get(), base::Exception);
    ASSERT_EQ(phone->Unconfirmed.size(), 1);
    EXPECT_EQ(ItemQuantity("gem"), 0);

    phone->Unconfirmed["t1"].Receipt = "receipt";
    phone->Unconfirmed["t1"].ProductId.clear();  // the intent still identifies the product
    // A second client for the same player plays the restarted app. It shares the server, the phone
    // and the saved preferences with the first one, whose inventory `ItemQuantity` still reads.
    platform::TestPlayer next(
        client.Server, client.Id,
        {CreateManager<platform::NotificationsManager>, CreateManager<IAPManager>});
    next.LoadAssets();
    WaitFor([&] { return phone->Unconfirmed.empty() && ItemQuantity("gem") == 10; });
}

TEST_F(IAPManagerTest, AnUndeliveredPaymentIsRetried) {
    Start();
    phone->Next = {Payment::Paid, {"t1", "", "", 1.99, "EUR"}, "", ""};  // no receipt yet
    EXPECT_THROW(store.Purchase(Gems(), "money").Get(), base::Exception);
    client.Clock.Advance(1min);
    // Must end before the receipt is filled in, or this attempt could already succeed.
    Settle();  // this attempt fails, too
    phone->Unconfirmed["t1"].Receipt = "receipt";
    // The second wait lasts 2 min, so the next attempt is due 3 min after the purchase. At 2 min,
    // there are still no gems in spite of the receipt.
    client.Clock.Advance(1min);
    Settle();
    EXPECT_EQ(ItemQuantity("gem"), 0);
    client.Clock.Advance(1min);
    WaitFor([&] { return phone->Unconfirmed.empty() && ItemQuantity("gem") == 10; });
}

TEST_F(IAPManagerTest, ATabOpensEvenIfTheStoreDoesNotRespond) {
    phone->Silence.emplace();
    Start();
    const auto tab = base::FirstAsync(offers.ObserveOffers({}, "currencies"));
    Settle();
    EXPECT_FALSE(tab.IsDone());
    // This passes the timeout for the first prices, so the tab opens without any.
    client.Clock.Advance(5s);
    EXPECT_TRUE(tab.Get()->OfferGroups[0].Offers[0]->Pricings.empty());
    // An answer that comes after the timeout still counts, and the prices are added to the open
    // tab.
    phone->Silence->SetResult();
    WaitFor([&] { return !Gems()->Pricings.empty(); });
}

TEST_F(IAPManagerTest, PricesAppearOnceTheStoreIsReachable) {
    phone->IsReachable = false;
    Start();
    const auto price = [this] {
        const auto& pricings = Gems()->Pricings;
        return pricings.empty() ? "" : pricings[0]->PricePresentationEntry->QuantityStringOverride;
    };
    EXPECT_EQ(price(), "");  // the tab opens nevertheless
    // Without a price from the phone, the offer has no pricing "money" that could be bought.
    EXPECT_THROW(store.Purchase(Gems(), "money").Get(), base::ArgumentError);
    phone->IsReachable = true;
    // Loading the assets again makes the client ask the phone for prices again.
    client.LoadAssets();
    WaitFor([&] { return price() == "1,99 €"; });
    // The phone still lists the product, but an unavailable one must be treated as not for sale.
    phone->ForSale[0].IsAvailable = false;
    client.LoadAssets();
    WaitFor([&] { return price() == ""; });
    EXPECT_EQ(store.GetProductPrice("gems"), std::nullopt);
}

}  // namespace
}  // namespace economy
