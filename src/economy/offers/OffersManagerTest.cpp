/*
 * Runs the offers manager against a local server and a clock that the tests advance, and checks
 * what the player sees after purchases, pushes, refreshes and logins. A test sets up the server's
 * offers, or its own handler for a server method, and calls Start() before it observes a tab. Many
 * checks compare the string from Seen(), which reads the tab through ObserveOffers() and so can
 * itself cause a fetch. Where a push brings the change after a call has returned, the tests use
 * WaitFor(); where nothing may change, they use Settle() and then compare.
 */
#include "economy/offers/OffersManager.h"

#include <algorithm>
#include <atomic>

#include "base/Operators.h"
#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/OffersService.h"
#include "localserver/economy.pb.h"
#include "monetization/services/offers/game/v1/offers.methods.h"
#include "platform/core/ClockManager.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace economy {
namespace {

using namespace std::chrono_literals;
using namespace monetization::services::offers::game::v1;
using localserver::Player;
using monetization::assets::offers::client::OfferPurchasedNotification;
using monetization::assets::offers::client::OfferRefreshedNotification;
using platform::Parse;

class OffersManagerTest : public EconomyTest {
protected:
    OffersManagerTest() : EconomyTest({platform::CreateManager<OffersManager>}) {
        client.Server.Get<localserver::OffersService>();
        PutResource("gold");
        PutItem("sword");
    }

    /// Adds a tab with a single group of the same name.
    void PutTab(const std::string& id, const std::string& group, const std::string& more = "") {
        // `group` is inserted inside the braces of the group, `more` after them, so settings of
        // the tab belong in `more`. A second call with the same id replaces the tab on the server,
        // while the client keeps its version until it fetches again.
        client.Assets.Put("server-offers", id,
                          Parse<localserver::StoreTabOffers>("groups {group {id: '" + id + "' " +
                                                             group + "} " + more + "}"));
    }
    // The instance gets the same id as the offer, which lets the tests name it in pushes and in
    // the result of Seen(). Each purchase gives one sword.
    static std::string Offer(const std::string& id, const std::string& more) {
        return "offers {offer {id: '" + id + "'} offer_instance_id: '" + id +
               "' items {entries {type: 'itm' i_d: 'sword' quantity: '1'}} " + more + "} ";
    }
    static std::string Costs(int gold) {
        return "pricings {id: 'gold' price {type: 'rss' i_d: 'gold' quantity: '" +
               std::to_string(gold) + "'}} ";
    }

    void Start() {
        client.LoadAssets();
        Login();
        // OnLogin() clears the known tabs, so each test begins without fetched offers.
        offers.OnLogin().Get();
    }
    /// Returns the tab's group as the client sees it.
    OfferGroup GroupOf(const std::string& tabId) {
        // Takes the first version emitted, which may be one already known. at() throws if the tab
        // has no group with offers.
        return base::FirstAsync(offers.ObserveOffers({}, tabId)).Get()->OfferGroups.at(0);
    }
    /// Lists the offers of the tab as "id:left", with "*" after those that are saved.
    std::string Seen(const std::string& tabId) {
        // For example, "gift:1 extra:-1*" means that one gift is left and that the extra offer,
        // with the number -1, is saved.
        std::vector<std::string> seen;
        for (const auto& offer : GroupOf(tabId).Offers) {
            seen.push_back(offer->Asset().offer_instance_id() + ":" +
                           std::to_string(offer->Asset().num_available()) +
                           (offer->Asset().is_saved() ? "*" : ""));
        }
        return base::Join(seen, " ");
    }

    OffersManager& offers = client.Get<OffersManager>();
};

// The tab has three offers but shows two at a time: first gift and sword, after the paid refresh
// gift and extra, and after an hour sword and extra.
TEST_F(OffersManagerTest, APlayerClaimsBuysSavesAndRefreshes) {
    PutTab("daily",
           Offer("gift", "pricings {id: 'free'} num_available: 1") +
               Offer("sword", Costs(10) + "num_available: 3 allow_multiple_purchases: true") +
               Offer("extra", Costs(1) + "num_available: -1 can_be_saved: true") +
               "refreshes_available: 1 refresh_cost {type: 'rss' i_d: 'gold' quantity: '5'}",
           "shown: 2 minutes: 60");
    client.LoadAssets();
    Give("rss", "gold", 100);
    Start();
    ASSERT_EQ(Seen("daily"), "gift:1 sword:3");

    // This snapshot is immutable and is used on purpose after the offers have changed, as by a
    // client that acts on old data.
    const OfferGroup group = GroupOf("daily");
    EXPECT_EQ(offers.PurchaseOffer(group.Offers[0], "free", 1)
                  .Get()
                  ->Gives()
                  ->BrokerageEntries()[0]
                  ->ID(),
              "sword");
    offers.PurchaseOffer(group.Offers[1], "gold", 2).Get();
    // The response doesn't carry the new counts; the push does. Of three sword offers two were
    // bought, so one is left.
    WaitFor([&] { return Seen("daily") == "gift:0 sword:1"; });
    // One sword came from the gift and two were bought for 10 gold each: 1 + 2 = 3 swords and 100
    // - 20 = 80 gold.
    WaitFor([&] { return ItemQuantity("sword") == 3 && ResourceQuantity("gold") == 80; });
    try {
        // Two are requested but one is left, so the whole purchase fails, and the error reports
        // the 1 that remains.
        offers.PurchaseOffer(group.Offers[1], "gold", 2).Get();
        FAIL();
    } catch (const OfferSoldOutException& error) {
        EXPECT_EQ(error.Details.store_tab_id(), "daily");
        EXPECT_EQ(error.Details.num_available(), 1);
    }

    // A local notification announces the next offers.
    std::map<std::string, platform::LocalNotificationMetadata> triggers;
    offers.GetLocalNotificationMetadata(triggers).Get();
    ASSERT_EQ(triggers.size(), 1);
    EXPECT_EQ(triggers.begin()->first, "offers:daily");
    EXPECT_EQ(triggers.begin()->second.TriggerTime, offers.GetNextRefreshTime("daily"));

    offers.RefreshGroup({}, group.Asset->id()).Get();
    EXPECT_EQ(Seen("daily"), "gift:1 extra:-1");
    offers.SaveOffer({}, GroupOf("daily").Offers[1]).Get();
    EXPECT_EQ(Seen("daily"), "gift:1 extra:-1*");
    offers.UnsaveOffer({}, GroupOf("daily").Offers[1]).Get();
    EXPECT_EQ(Seen("daily"), "gift:1 extra:-1");
    // The tab allows one refresh, which has been used. The price of 5 isn't the obstacle, as the
    // player had 80 gold before the first refresh.
    EXPECT_THROW(offers.RefreshGroup({}, GroupOf("daily").Asset->id()).Get(), base::Exception);
    // The old snapshot still contains the sword offer, but the refresh has replaced it with
    // another one.
    EXPECT_THROW(offers.PurchaseOffer(group.Offers[1], "gold", 1).Get(), OfferSoldOutException);

    client.Clock.Advance(1h);
    // In the new period the sword offer starts again with its full number of 3.
    WaitFor([&] { return Seen("daily") == "sword:3 extra:-1"; });
    offers.OnLogout().Get();
    // Logging out forgets the tabs, and with them their refresh times.
    EXPECT_EQ(offers.GetNextRefreshTime("daily"), std::nullopt);
}

TEST_F(OffersManagerTest, EachPurchaseIsCountedOnce) {
    PutTab("daily", Offer("gift", "pricings {id: 'free'} num_available: 5"));
    Start();
    ASSERT_EQ(Seen("daily"), "gift:5");
    const auto send = [this](const auto& push) {
        client.Server.Players.Run(client.Id, [&](Player& player) { player.Push(push); });
    };
    // A late push about a purchase made on another device before the offers were fetched.
    const OfferInstancePtr gift = GroupOf("daily").Offers[0];
    OfferPurchasedNotification purchased;
    purchased.set_activation_id(gift->Asset().activation_id());
    purchased.set_offer_instance_id("gift");
    send(purchased);
    Settle();
    // The fetched number already includes that purchase, so the push must not lower it to 4.
    EXPECT_EQ(Seen("daily"), "gift:5");

    // The response to a request sent before a purchase arrives after the purchase's push.
    const auto answer = client.Server.HoldNext(OffersServiceMethods::GetOffers);
    OfferRefreshedNotification refreshed;
    refreshed.set_store_tab_id("daily");
    send(refreshed);
    // Waits until the refresh is under way. Otherwise the purchase could come first, and the test
    // would miss the order it is about.
    WaitFor([&] { return !client.Root->IsIdle(); });
    offers.PurchaseOffer(gift, "free", 1).Get();
    WaitFor([&] { return Seen("daily") == "gift:4"; });
    answer();
    Settle();
    // 5 would mean that the late answer has undone the purchase, 3 that it was subtracted twice.
    EXPECT_EQ(Seen("daily"), "gift:4");
}

TEST_F(OffersManagerTest, AFailedPurchaseRefreshesTheOffers) {
    PutTab("daily", Offer("gift", "pricings {id: 'free'} num_available: 5"));
    Start();
    const OfferInstancePtr gift = GroupOf("daily").Offers[0];
    // Changes the server's offers behind the client's back, so the gift that the client still
    // holds can no longer be bought.
    PutTab("daily", Offer("other", "pricings {id: 'free'} num_available: 2"));
    EXPECT_THROW(offers.PurchaseOffer(gift, "free", 1).Get(), base::Exception);
    WaitFor([&] { return Seen("daily") == "other:2"; });
    // An answer without an exchange result counts as a failure, even though the call itself
    // succeeds.
    client.Server.Handle(OffersServiceMethods::PurchaseOffer,
                         [](const auto&, Player&) { return PurchaseOfferResponse(); });
    EXPECT_THROW(offers.PurchaseOffer(GroupOf("daily").Offers[0], "free", 1).Get(),
                 base::Exception);
}

TEST_F(OffersManagerTest, OffersDependOnTheInventoryAndThePlayersLevel) {
    client.Assets.Put("inventory", "look",
                      Parse<ItemAsset>("item {info {i_d: 'look' limits {max {number_value: 1}} "
                                       "must_deliver {auto_convert {entries "
                                       "{type: 'rss' i_d: 'gold' quantity: '7'}}}}}"));
    auto tab = Parse<localserver::StoreTabOffers>(
        "groups {group {id: 'daily' " + Offer("hero", "pricings {id: 'free'} num_available: 1") +
        "offers {offer {id: 'look'} offer_instance_id: 'look' num_available: -1 pricings "
        "{id: 'free'} items {entries {type: 'itm' i_d: 'look' quantity: '1'}}}} "
        "levels {key: 'hero' value: 12}}");
    zek::assets::presentables::common::presentables::LockTextPresentable lock;
    lock.mutable_lock_text_localized()->set_translated("Reach level 12");
    auto& hero = *tab.mutable_groups(0)->mutable_group()->mutable_offers(0);
    *hero.mutable_presentables()->add_sources()->mutable_data() =
        zek::assets::proto2any::common::Pack(lock);
    client.Assets.Put("server-offers", "daily", tab);
    Start();
    const auto buy = [this](int offer) {
        offers.PurchaseOffer(GroupOf("daily").Offers[offer], "free", 1).Get();
    };
    // The lock is the only source that the test puts into the offer's presentables, so an empty
    // list means that the hero can be bought.
    const auto isLocked = [this] {
        return GroupOf("daily").Offers[0]->Asset().presentables().sources_size() > 0;
    };
    ASSERT_EQ(Seen("daily"), "hero:1 look:-1");
    Give("plu", "", 11);
    // Nothing is expected to change here, so a wait for the locked state would succeed at once and
    // prove nothing.
    Settle();
    EXPECT_TRUE(isLocked());
    EXPECT_THROW(buy(0), base::Exception);
    // 11 + 1 reaches the 12 that the tab demands for the hero.
    Give("plu", "", 1);
    WaitFor([&] { return !isLocked(); });
    buy(0);

    Give("itm", "look", 1);
    // The hero is at 0 because it was bought, the look because the player now owns the one that
    // its limit allows.
    WaitFor([&] { return Seen("daily") == "hero:0 look:0"; });
    EXPECT_THROW(buy(1), OfferSoldOutException);
    // As a reward, a duplicate is converted to gold.
    Give("itm", "look", 1);
    // The second look isn't added; the player receives the 7 gold named in the item's conversion
    // instead.
    WaitFor([&] { return ResourceQuantity("gold") == 7; });
    EXPECT_EQ(ItemQuantity("look"), 1);
}

TEST_F(OffersManagerTest, AnOfferThatHasEndedIsReplacedByTheNextOne) {
    PutTab("daily", Offer("gift", "pricings {id: 'free'} num_available: 1"),
           "ending {key: 'gift' value: 60}");
    Start();
    const auto end = [this] {
        return base::ToUtcTime(GroupOf("daily").Offers[0]->Asset().end_time());
    };
    const base::UtcTime first = end();
    // Each round buys the gift and advances the clock by one hour, so the end moves from `first`
    // to `first` + 1h and then to `first` + 2h. The purchase shows that the next offer starts with
    // a fresh count.
    for (const base::Ticks later : {1h, 2h}) {
        offers.PurchaseOffer(GroupOf("daily").Offers[0], "free", 1).Get();
        WaitFor([&] { return Seen("daily") == "gift:0"; });
        client.Clock.Advance(1h);
        WaitFor([&] { return end() == first + later; });
        EXPECT_EQ(Seen("daily"), "gift:1");
    }
}

TEST_F(OffersManagerTest, AHeroIsSoldOutAtTheHighestOversurgeLevel) {
    client.Assets.Put("characters", "tock",
                      Parse<trov::assets::characters::common::Template>(
                          "i_d: 'tock' level_profile {ranks {rank: 1 level_gate: 20} "
                          "max_oversurge_level: 2 merge_oversurge_level_increment: 1}"));
    client.Assets.Put(
        "server-offers", "daily",
        Parse<localserver::StoreTabOffers>(
            "groups {group {id: 'daily' offers {offer {id: 'tock'} offer_instance_id: 'tock' "
            "num_available: -1 pricings {id: 'free'} "
            "items {entries {type: 'chr' i_d: 'tock' quantity: '1'}}} "
            "offers {offer {id: 'bundle'} offer_instance_id: 'bundle' num_available: -1 "
            "items {entries {type: 'itm' i_d: 'frame' quantity: '1'} "
            "entries {type: 'chr' i_d: 'tock' quantity: '1'}}}}}"));
    Start();
    // The first copy of the hero leaves the offer open, and the second one closes it. The bundle
    // contains the same hero but also a frame, and it remains available.
    Give("chr", "tock", 1);
    Settle();
    EXPECT_EQ(Seen("daily"), "tock:-1 bundle:-1");
    Give("chr", "tock", 1);
    WaitFor([&] { return Seen("daily") == "tock:0 bundle:-1"; });
    EXPECT_THROW(offers.PurchaseOffer(GroupOf("daily").Offers[0], "free", 1).Get(),
                 OfferSoldOutException);
}

TEST_F(OffersManagerTest, FetchesATabOnlyWhenNecessary) {
    // The context and the tabs of each request.
    std::vector<std::string> requests;
    // Raised after the request has been recorded, so once expect() sees the number, the entries
    // are there to compare.
    std::atomic<size_t> count = 0;
    client.Server.Handle(
        OffersServiceMethods::GetOffers, [&](const GetOffersRequest& request, Player&) {
            requests.push_back(request.context().source() + ":" +
                               base::Join(request.store_tab_ids(), ","));
            ++count;
            GetOffersResponse response;
            for (const auto& id : request.store_tab_ids()) {
                auto& tab = *response.add_tabs();
                tab.set_store_tab_id(id);
                auto& group = *tab.add_offer_groups();
                group.set_id(id);
                // The number of available offers carries the number of recorded requests, which
                // lets the observer of "a" tell that a new answer has arrived.
                group.add_offers()->set_num_available(static_cast<int>(requests.size()));
                *group.mutable_refresh_time() = base::ToTimestamp(client.Server.Now() + 1min);
            }
            return response;
        });
    const auto context = [](const char* source) {
        OffersManager::OfferContext context;
        context.set_source(source);
        return context;
    };
    int latest = 0;  // the number of requests when the latest "a" was sent
    const auto observe = [&](const char* source, const char* tab) {
        return offers.ObserveOffers(context(source), tab)
            .Subscribe([&latest, tab](const StoreTabInstancePtr& instance) {
                if (*tab == 'a') {
                    latest = instance->OfferGroups[0].Offers[0]->Asset().num_available();
                }
            });
    };
    // `wanted` must be sorted, because the recorded requests are sorted before the comparison.
    // With an empty list the count is reached at once, and the wait depends on the client being
    // idle.
    const auto expect = [&](std::vector<std::string> wanted) {
        // Wait until all calls are answered, so that unexpected requests are noticed, too.
        base::RunFramesUntil([&] { return count >= wanted.size() && client.Root->IsIdle(); });
        // Requests with different contexts are sent in no particular order.
        std::ranges::sort(requests);
        EXPECT_EQ(requests, wanted);
        requests.clear();
        count = 0;
    };
    Start();

    const auto a = observe("home", "a");
    const auto same = observe("fight", "a");
    // Both observers share one request, which has the context of the first; "fight:a" is never
    // sent.
    expect({"home:a"});
    const auto b = observe("home", "b");
    const auto c = observe("fight", "c");
    expect({"fight:c", "home:b"});
    const auto cached = observe("home", "a");
    expect({});
    client.Clock.Advance(1min);
    const auto stale = observe("home", "a");
    // All three tabs have reached their refresh time, but only the one that is observed anew is
    // fetched.
    expect({"home:a"});

    OfferRefreshedNotification push;
    push.set_activation_id("c");
    client.Server.Players.Run(client.Id, [&](Player& player) { player.Push(push); });
    // The tab is fetched with the context of its first request, which the manager keeps with the
    // tab.
    expect({"fight:c"});

    // New config data refreshes the tabs only while the player is in the store.
    PutItem("axe");
    client.LoadAssets();
    expect({});
    offers.SetStoreScreenVisible(true);
    // Opening the store makes up for the change missed before. Tabs "a" and "b" have the same
    // context and share a request, while "c" needs its own.
    expect({"fight:c", "home:a,b"});
    PutItem("bow");
    client.LoadAssets();
    expect({"fight:c", "home:a,b"});
    latest = 0;
    offers.OnLogin().Get();
    expect({"fight:c", "home:a,b"});
    // The subscriptions from before the login still work: the observer of "a" receives the tab
    // fetched for the new login.
    WaitFor([&] { return latest > 0; });
    offers.SetStoreScreenVisible(false);
    offers.OnLogin().Get();
    // With the store closed, a login forgets the tabs and fetches none, although the observers
    // still exist.
    expect({});
}

}  // namespace
}  // namespace economy
