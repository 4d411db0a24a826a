/*
 * Tests the inventory manager with a client that talks to a local server and a clock that the
 * tests move by hand. Some tests change the player's stock with Give and let the server work out
 * the results; others script the server with Answer and Push. A login has been applied when its
 * task is done, whereas a push arrives some time later and has to be awaited. To show that nothing
 * happens, tests wait for a later push or let time pass first.
 */
#include "economy/inventory/InventoryManager.h"

#include "economy/assets/inventory/common/presentables/presentables.pb.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/services/inventory/game/v1/inventory.methods.h"
#include "economy/testing/EconomyTest.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.client.h"
#include "messaging/services/bulletin/game/v1/bulletin.pb.h"
#include "platform/data/AssetManager.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace economy {
namespace {

using namespace std::chrono_literals;
using platform::Parse;
using services::inventory::common::v1::InventoryResult;
using services::inventory::game::v1::InventoryQueryRequest;

class InventoryManagerTest : public EconomyTest {
protected:
    /// Responds to all queries with this result from now on, and counts them.
    void Answer(const std::string& text) {
        client.Server.Handle(
            services::inventory::game::v1::InventoryServiceMethods::QueryInventory,
            [this, result = Parse<InventoryResult>(text)](const auto&, localserver::Call&) {
                ++queries;
                return result;
            });
    }
    // Returns without waiting for the client, so callers have to wait for the effect.
    void Push(const std::string& text) {
        client.Server.Get<localserver::NotificationsService>().Push(Parse<InventoryResult>(text));
    }

    // Atomic, so that a handler on another thread can count while the test reads.
    std::atomic<int> queries = 0;
};

TEST_F(InventoryManagerTest, OnlyThePushAfterAnActionChangesTheInventory) {
    PutItem("flask", "use {entries {type: 'rss' i_d: 'energy' quantity: '2.5'}} max_use: 3");
    PutResource("energy");
    client.LoadAssets();
    Give("itm", "flask", 5);
    inventory.OnLogin().Get();  // pushes start only with the notifications' login
    EXPECT_EQ(ItemQuantity("flask"), 5);

    const auto result = inventory.UseItem("flask", 2).Get();
    ASSERT_EQ(result->TransactionEntries().size(), 2);
    // Two flasks at 2.5 energy each make 5. The result already says so, while the quantities below
    // are still the old ones.
    EXPECT_EQ(result->TransactionEntries()[1]->Q(), 5);
    EXPECT_EQ(ItemQuantity("flask"), 5);
    EXPECT_EQ(ResourceQuantity("energy"), -1 + 1);

    // From here on pushes arrive, including the change from the use above.
    client.Get<platform::NotificationsManager>().OnLogin().Get();
    WaitFor([&] { return ResourceQuantity("energy") == 5; });
    EXPECT_EQ(ItemQuantity("flask"), 3);

    // Four is more than the three flasks left and also more than `max_use`. A refused use must not
    // take anything.
    EXPECT_THROW(inventory.UseItem("flask", 4).Get(), std::exception);
    EXPECT_EQ(ItemQuantity("flask"), 3);
}

TEST_F(InventoryManagerTest, WhatExceedsALimitIsSentByMail) {
    client.Assets.Put("bulletin", "full-inventory",
                      messaging::assets::bulletin::client::BulletinSubtemplate());
    PutItem("bag",
            "use {entries {type: 'itm' i_d: 'stone' quantity: '2'}"
            "     entries {type: 'rss' i_d: 'coin' quantity: '2'}}");
    client.Assets.Put(
        "inventory", "stone",
        Parse<ItemAsset>("item {info {i_d: 'stone' limits {max {number_value: 3}}}}"));
    PutResource("coin", "limits {max {number_value: 3}}");
    client.LoadAssets();
    // Two bags hold 4 stones and 4 coins, but the limit of each is 3. One of each is left over.
    Give("itm", "bag", 2);
    Login();
    inventory.UseItem("bag", 2).Get();
    WaitFor([&] { return ItemQuantity("stone") == 3 && ResourceQuantity("coin") == 3; });
    EXPECT_EQ(ItemQuantity("bag"), 0);

    // The mails can't be claimed until there is room.
    using namespace messaging::services::bulletin::game::v1;
    const BulletinServiceClient inbox{client.Root->CallInvoker()};
    const auto mails = inbox.GetBulletins({}).Response().Get();
    // The excess stone and the excess coin come in separate mails.
    ASSERT_EQ(mails.bulletins_size(), 2);
    ClaimBulletinsRequest claim;
    for (const auto& mail : mails.bulletins()) claim.add_bulletin_i_ds(mail.bulletin_i_d());
    // Written out instead of EXPECT_THROW because the reason inside the exception is checked, too.
    try {
        inbox.ClaimBulletins(claim).Response().Get();
        FAIL();
    } catch (const InventoryFullException& full) {
        EXPECT_EQ(full.Reason, InventoryFullException::InventoryFullError::REASON_INVENTORY_FULL);
    }
    // Negative amounts empty the inventory to make room. The same claim then succeeds, which shows
    // that the refused one didn't use up the mails, and the final quantity of 1 shows that they
    // held only the excess.
    Give("itm", "stone", -3);
    Give("rss", "coin", -3);
    inbox.ClaimBulletins(claim).Response().Get();
    WaitFor([&] { return ItemQuantity("stone") == 1 && ResourceQuantity("coin") == 1; });
}

TEST_F(InventoryManagerTest, ALoginRemovesEntriesMissingFromItsReply) {
    PutItem("a");
    PutItem("b");
    client.LoadAssets();
    Answer(
        "items {i_d: 'a' quantity: 1} items {i_d: 'b' quantity: 2} resources {i_d: 'c' quantity: "
        "3}");
    Login();
    // The second reply names only "b", so both the item "a" and the resource "c" have to fall to
    // 0. One of each kind is left out because they are kept in separate tables.
    Answer("items {i_d: 'b' quantity: 4}");
    inventory.OnLogin().Get();
    EXPECT_EQ(ItemQuantity("a"), 0);
    EXPECT_EQ(ItemQuantity("b"), 4);
    EXPECT_EQ(ResourceQuantity("c"), 0);
}

TEST_F(InventoryManagerTest, ObserversSeeTheCurrentStateAndOnlyTheirOwnChanges) {
    std::string heard;
    // Makes a subscriber that writes down what it gets, such as "all:x/a1y/b2 " for a list of two
    // items.
    const auto hear = [&heard](const std::string& name) {
        return [&heard, name](const auto& items) {
            heard += name + ":";
            // The streams of lists and those of single items share this lambda; only lists have a
            // size.
            if constexpr (requires { items.size(); }) {
                for (const auto& item : items)
                    heard += item->ID() + std::to_string(item->Quantity());
            } else {
                heard += items->ID() + std::to_string(items->Quantity());
            }
            heard += " ";
        };
    };
    // Returns the notes and clears them, so each check sees only what came after the previous one.
    const auto told = [&heard] { return std::exchange(heard, ""); };
    PutItem("x/a");
    client.LoadAssets();
    base::DisposableCollection subs;
    subs.Add(inventory.ObserveItemsAll().Subscribe(hear("all")));
    subs.Add(inventory.ObserveItemsPrefix("y/").Subscribe(hear("y")));
    subs.Add(inventory.ObserveItem("x/a").Subscribe(hear("a")));
    // "x/a" has a config but no quantity from the server yet, so it isn't ready and no stream
    // emits.
    EXPECT_EQ(told(), "");

    Answer("items {i_d: 'x/a' quantity: 1} items {i_d: 'y/b' quantity: 2}");
    Login();
    // "y/b" has a quantity but no config. It is left out of the full list, and the prefix stream
    // stays silent instead of emitting an empty list.
    EXPECT_EQ(told(), "all:x/a1 a:x/a1 ");
    PutItem("y/b");  // its config comes after its quantity
    client.LoadAssets();
    EXPECT_EQ(told(), "all:x/a1y/b2 y:y/b2 a:x/a1 ");  // the new config chunk contains both items
    Push("items {i_d: 'y/b' quantity: 3}");
    WaitFor([&] { return !heard.empty(); });
    // Only "y/b" changed, so the observer of "x/a" hears nothing, although the full list still
    // contains both.
    EXPECT_EQ(told(), "all:x/a1y/b3 y:y/b3 ");
    subs.Add(inventory.ObserveItem("x/a").Subscribe(hear("late")));
    // A late subscriber gets the current state during the call to Subscribe, without a new change.
    EXPECT_EQ(told(), "late:x/a1 ");
}

TEST_F(InventoryManagerTest, APushIsAppliedCompletelyBeforeSubscribersAreNotified) {
    // Both entries exist with quantity 0 and without a config. GetItem also returns entries that
    // aren't ready, so the test can subscribe to the item directly.
    Answer("items {i_d: 'a'} resources {i_d: 'b'}");
    Login();
    double seen = -1;
    const auto sub = inventory.GetItem("a")->QuantityAsObservable().Subscribe(
        [&](int64_t quantity) { seen = quantity + ResourceQuantity("b"); });
    Push("items {i_d: 'a' quantity: 1} resources {i_d: 'b' quantity: 10}");
    WaitFor([&] { return ItemQuantity("a") == 1; });
    // 1 + 10: the resource already had its new quantity when the item's observers were called. Had
    // the item been announced first, the sum would be 1.
    EXPECT_EQ(seen, 11);
}

TEST_F(InventoryManagerTest, QueriesAGrowingEntryWhenDueAndThenEveryMinute) {
    PutResource(
        "energy",
        "growth {value {number_value: 1} interval {seconds: 300} limits {max {number_value: 9}}}");
    client.LoadAssets();
    Give("rss", "energy", 1);
    Login();
    Push("items {i_d: 'first' quantity: 1}");
    // By then, the earlier push has arrived, too.
    WaitFor([&] { return ItemQuantity("first") == 1; });
    EXPECT_EQ(ResourceQuantity("energy"), 1);
    // Growth is due after 300 seconds and the client allows the server 2 more. At 301 seconds it
    // must not have asked yet; the next second completes the 302.
    client.Clock.Advance(5min + 1s);
    EXPECT_EQ(ResourceQuantity("energy"), 1);
    client.Clock.Advance(1s);
    WaitFor([&] { return ResourceQuantity("energy") == 2; });

    // As long as responses and pushes name the same time, there is only one timer.
    const std::string stuck = "resources {i_d: 'energy' quantity: 2 growth {next {seconds: " +
                              std::to_string(client.Server.Now().UnixSeconds() - 100) + "}}}";
    Answer(stuck);
    Push(stuck);
    // The mark comes with the last push, so once it is visible, the earlier ones have been handled
    // as well.
    Push(stuck + " items {i_d: 'mark' quantity: 1}");
    WaitFor([&] { return ItemQuantity("mark") == 1; });
    // The overdue time gives a delay of 0, and this runs the timer without letting time pass.
    client.Clock.Advance(0s);
    // The count starts at the first query after Answer, since the login was handled before it.
    // Each round sees no query for 59 seconds and one at the full minute; a second timer would
    // make the count run ahead.
    for (int asked = 1; asked <= 3; ++asked) {
        WaitFor([&] { return queries == asked; });
        client.Clock.Advance(59s);
        EXPECT_EQ(queries, asked);
        client.Clock.Advance(1s);
    }
    inventory.OnLogout().Get();
    // The last step of the loop sent the fourth query before the logout. It has to be counted
    // before the check that no more follow.
    WaitFor([&] { return queries == 4; });
    client.Clock.Advance(5min);
    EXPECT_EQ(queries, 4);
}

TEST_F(InventoryManagerTest, APushOverridesTheReplyToAnEarlierQuery) {
    // Growth is due right now, so the client asks 2 seconds after the login.
    Answer("resources {i_d: 'energy' quantity: 2 growth {next {seconds: " +
           std::to_string(client.Server.Now().UnixSeconds()) + "}}}");
    Login();
    // Set up after the login, so that it holds back the reply to the timer's query and not the
    // login's.
    const auto answer = client.Server.HoldNext(
        economy::services::inventory::game::v1::InventoryServiceMethods::QueryInventory);
    client.Clock.Advance(2s);
    // The login was the first query, the timer's is the second.
    WaitFor([&] { return queries == 2; });
    Push("resources {i_d: 'energy' quantity: 9}");
    WaitFor([&] { return ResourceQuantity("energy") == 9; });
    // Releases the old reply with quantity 2, which the client must ignore because the push with 9
    // came after the request.
    answer();
    // The reply should change nothing, so there is no value to wait for; this gives it time to
    // arrive.
    Settle();
    EXPECT_EQ(ResourceQuantity("energy"), 9);
}

TEST_F(InventoryManagerTest, CrossingTheThresholdOfAWatchRefreshesTheConfig) {
    WatchConfig("inv.item.key", 3);
    Answer("items {i_d: 'key' quantity: 1}");
    Login();
    // The second number is the total of refreshes so far. Starting from 1, the step to 2 stays
    // below the threshold of 3, the step to 3 reaches it, 4 stays above it, and the fall to 2
    // crosses it again.
    for (const auto& [quantity, expected] : {std::pair(2, 0), {3, 1}, {4, 1}, {2, 2}}) {
        Push("items {i_d: 'key' quantity: " + std::to_string(quantity) + "}");
        WaitFor([&] { return ItemQuantity("key") == quantity; });
        EXPECT_EQ(ConfigRefreshes(expected), expected);
    }
}

TEST_F(InventoryManagerTest, ChecksCostsWithoutTheServer) {
    // The category "rune" covers "rune/a" and "Rune/b", because case is ignored: 2 + 3 = 5. The
    // ids "runes" and "rune" lack the slash, and their 90 would show at once if they were counted.
    Answer(
        "items {i_d: 'rune/a' quantity: 2} items {i_d: 'Rune/b' quantity: 3}"
        "items {i_d: 'runes' quantity: 90} items {i_d: 'rune' quantity: 90}"
        "resources {i_d: 'gold' quantity: 2.5 growth {next {seconds: 9}}}");
    Login();
    // The edge cases are a cost equal to the balance, an unknown item at a cost of 0, which can be
    // paid, and an item id asked for as a resource, which has a balance of 0.
    const struct {
        const char *type, *id;
        double cost, balance;
        bool canTake, isBalanceShown;
    } cases[] = {
        {"itm", "rune/a", 2, 2, true, true},   {"itm", "rune/a", 3, 2, false, true},
        {"itm", "nothing", 1, 0, false, true}, {"itm", "nothing", 0, 0, true, true},
        {"rss", "gold", 2.5, 2.5, true, true}, {"rss", "rune/a", 1, 0, false, true},
        {"ico", "rune", 5, 5, true, false},    {"ico", "RUNE", 6, 5, false, false},
        {"rco", "rune", 1, 0, false, false},
    };
    for (const auto& [type, id, cost, balance, canTake, isBalanceShown] : cases) {
        SCOPED_TRACE(std::string(type) + id);
        const SimpleBrokerageEntry entry(type, id, cost);
        const auto answer = inventory.CanTake(entry);
        EXPECT_EQ(answer.CanTake, canTake);
        EXPECT_EQ(answer.Balance->Balance, balance);
        EXPECT_EQ(answer.Balance->Growth.has_value(), std::string(id) == "gold");
        // CanTake reports a balance for categories, too, but GetBalance doesn't.
        EXPECT_EQ(inventory.GetBalance(entry).has_value(), isBalanceShown);
    }
}

TEST_F(InventoryManagerTest, AutomaticallyUsedRewardsAreShownAsTheirContents) {
    const std::string shown = "presentable {name_localized {translated: 'N'} icon: 'i'}";
    // The item is used automatically and contains three of the item with this id.
    const auto uses = [](const std::string& id) {
        return "auto_use: true use {entries {type: 'itm' i_d: '" + id + "' quantity: '3'}}";
    };
    PutItem("plain", "", shown);
    PutItem("hidden", "", "presentable {hidden_in_brokerage_presentation: true}");
    PutItem("chest", uses("plain"), shown);
    PutItem("box", uses("chest"), shown);
    PutItem("empty", "auto_use: true", shown);
    // Egg and hen contain each other, so opening them would never end.
    PutItem("egg", uses("hen"), shown);
    PutItem("hen", uses("egg"), shown);
    PutItem("nest", uses("hen"), shown);
    PutResource("gold", "", shown);
    client.LoadAssets();
    auto& presentation = client.Get<BrokeragePresentationManager>();
    // Each case converts 2 of an entry. Two boxes hold 6 chests and thus 18 plain items. An item
    // without contents, or one whose contents lead back to it, is shown as itself: "egg2", and
    // "hen6" for the two nests. Hidden items and unknown ids give nothing.
    const std::tuple<const char*, const char*, std::string> cases[] = {
        {"itm", "plain", "plain2"}, {"itm", "hidden", ""},      {"itm", "chest", "plain6"},
        {"itm", "box", "plain18"},  {"itm", "empty", "empty2"}, {"itm", "egg", "egg2"},
        {"itm", "nest", "hen6"},    {"rss", "gold", "gold2"},   {"rss", "plain", ""},
    };
    for (const auto& [type, id, expected] : cases) {
        const auto entries =
            presentation
                .ConvertToPresentation(std::make_shared<const SimpleBrokerageEntry>(type, id, 2))
                .Get();
        std::string seen;
        // No presentation at all is treated like an empty one.
        for (const auto& entry : entries.value_or(PresentationEntries())) {
            seen += entry->Source->ID() + std::to_string(entry->Quantity);
        }
        EXPECT_EQ(seen, expected) << type << id;
    }
}

TEST_F(InventoryManagerTest, AnEntryCanUseThePresentablesOfAnItem) {
    using zek::assets::presentables::common::presentables::RarityPresentable;
    using zek::assets::proto2any::common::Pack;
    RarityPresentable rarity;
    rarity.set_rarity(4);
    // The lender carries the rarity itself; the avatars below carry only a reference to an item
    // id.
    auto lender = Parse<ItemAsset>("item {info {i_d: 'cosmetic'}}");
    *lender.mutable_presentables()->add_sources()->mutable_data() = Pack(rarity);
    client.Assets.Put("inventory", "cosmetic", lender);
    for (const std::string id : {"cosmetic", "nothing"}) {
        assets::inventory::common::presentables::InventoryReferencePresentable reference;
        reference.set_id(id);
        auto asset = Parse<ItemAsset>("item {info {i_d: 'avatar/" + id + "'}}");
        *asset.mutable_presentables()->add_sources()->mutable_data() = Pack(reference);
        client.Assets.Put("inventory", "avatar/" + id, asset);
    }
    client.LoadAssets();
    // The rarity is found through the expansion provider that Init registers, which turns the
    // reference into the item "cosmetic".
    const auto borrowed =
        inventory.GetItem("avatar/cosmetic")->TryGetPresentable<RarityPresentable>();
    ASSERT_TRUE(borrowed);
    EXPECT_EQ(borrowed->rarity(), 4);
    // The reference names an item that doesn't exist, so the lookup comes back empty instead of
    // failing.
    EXPECT_FALSE(inventory.GetItem("avatar/nothing")->TryGetPresentable<RarityPresentable>());
}

}  // namespace
}  // namespace economy
