/*
 * Runs the brokerage managers against a local server and checks costs, balances, inventories and
 * choices from end to end. The fixture supplies a client with its managers, and `Purse` plays the
 * part of a feature that knows balances. Much of the code is asynchronous, so the tests wait with
 * `Get`, pull published values from a buffer or pump the main thread before they compare. The
 * tests about choices also hold back answers and pushes to force a certain order of events. The
 * last two tests need no server: they cover the store connector and the decoding of choices from
 * ids.
 */
#include "economy/brokerage/BrokerageManager.h"

#include <gtest/gtest.h>

#include <semaphore>

#include "base/MainThread.h"
#include "base/Operators.h"
#include "economy/brokerage/BrokerageChoices.h"
#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "localserver/BrokerageService.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/game/choices.methods.h"

namespace economy {
namespace {

using platform::CreateManager;
using zek::assets::brokerage::common::NewBrokerageEntry;

// Makes a plain `BrokerageList`, not a `BrokerageListAsset`, so a service call with it goes
// through the part of `BrokerageListFrom` that rebuilds each entry.
BrokerageListPtr List(std::vector<std::tuple<const char*, const char*, double>> entries) {
    std::vector<BrokerageEntryPtr> list;
    for (const auto& [type, id, q] : entries) {
        list.push_back(std::make_shared<const SimpleBrokerageEntry>(type, id, q));
    }
    return std::make_shared<const BrokerageList>(std::move(list));
}

/// The player has 20 of everything, and 5 more tomorrow.
class Purse : public IBrokerageEntryTakeVerifier {
public:
    std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry&) override {
        return SimpleBrokerageBalance{20, BrokerageGrowth{base::UtcTime::FromDate(2024, 1, 2), 5}};
    }
    // Having exactly enough counts as enough: an entry for 20 leaves 0 and is accepted, while one
    // for 30 leaves -10 and is refused.
    Answer CanTake(const IBrokerageEntry& entry) override {
        const SimpleBrokerageTakeBalance balance(entry, 20);
        return {!balance.NSF(), balance};
    }
};

// `server` and `manager` refer to objects reached through `client`, so `client` has to be declared
// before them.
class BrokerageManagerTest : public testing::Test {
protected:
    platform::TestClient client{
        {CreateManager<platform::NotificationsManager>, CreateManager<BrokerageManager>,
         CreateManager<BrokerageChoicesManager>, CreateManager<BrokeragePresentationManager>,
         CreateManager<DebugBrokerageManager>}};
    localserver::BrokerageService& server = client.Server.Get<localserver::BrokerageService>();
    BrokerageManager& manager = client.Get<BrokerageManager>();
    Purse purse;
};

// Covers the three ways a check can go: answered by a verifier, passed on to the server, or ended
// by an exception because the server may not be asked.
TEST_F(BrokerageManagerTest, ChecksKnownCostsLocallyAndOthersOnTheServer) {
    manager.RegisterVerifier(purse, {"itm"});
    try {
        // The types are handled in order: `rss` is registered, `itm` throws, and `new` isn't
        // reached. The rest of the test relies on `new` having no verifier.
        manager.RegisterVerifier(purse, {"rss", "itm", "new"});
        FAIL();
    } catch (const base::InvalidOperationError& error) {
        EXPECT_TRUE(
            std::string(error.what()).ends_with("Purse already registered as verifier for itm"))
            << error.what();
    }
    EXPECT_TRUE(manager.GetVerifier("rss"));
    EXPECT_FALSE(manager.GetVerifier("new"));
    // Gives the server something to check for the type that the client can't judge: 2.5 of `new`
    // passes below and 2.6 doesn't.
    client.Get<DebugBrokerageManager>()
        .DEBUG_GiveMeItems({NewBrokerageEntry("new", "b", 2.5)})
        .Get();

    // Each case has a list, the expected answer and the expected remainders, with `?` where only
    // the server knows. With 20 in the purse, costs of 30 and 1 leave `-10 19 `. In the last case
    // the first entry leaves 19, then the server is asked about everything, and the third entry
    // adds no balance.
    const std::tuple<BrokerageListPtr, bool, std::string> cases[] = {
        {nullptr, true, ""},
        {List({}), true, ""},
        {List({{"itm", "a", 20}}), true, "0 "},
        {List({{"itm", "a", 30}, {"itm", "b", 1}}), false, "-10 19 "},
        {List({{"new", "b", 2.5}}), true, "? "},
        {List({{"new", "b", 2.6}, {"itm", "a", 1}}), false, "? "},
        {List({{"itm", "a", 1}, {"new", "b", 1}, {"itm", "c", 1}}), false, "19 ? "}};
    for (const auto& [list, canTake, balances] : cases) {
        const auto result = manager.CanTake(list, true).Get();
        std::string seen;
        for (const auto& balance : result.Balances) {
            seen += (balance ? QuantityText(balance->Remaining()) : "?") + " ";
        }
        EXPECT_EQ(result.CanTake, canTake) << balances;
        EXPECT_EQ(seen, balances);
    }
    try {
        // `other` has no verifier either, but the check stops at `new`, so the message names that
        // type alone.
        manager.CanTake(List({{"itm", "a", 1}, {"new", "b", 1}, {"other", "c", 1}}), false).Get();
        FAIL();
    } catch (const MissingVerifierException& error) {
        EXPECT_STREQ(error.what(), "Missing verifiers for: new");
    }
}

// The balance takes the whole route: `Init` has registered the manager as an enricher, the
// presentation manager asks it about the entry, and the answer of `Purse` ends up among the
// presentables.
TEST_F(BrokerageManagerTest, AddsThePlayersBalanceToTheCosts) {
    using zek::assets::brokerage::common::presentables::BrokerageBalancePresentable;
    manager.RegisterVerifier(purse, {"nofm"});
    // Copies the pointer to the entry, which keeps the entry alive after the temporary list is
    // gone.
    const auto entry = List({{"nofm", "", 1}})->BrokerageEntries()[0];
    const auto shown =
        client.Get<BrokeragePresentationManager>().ConvertToPresentation(entry).Get();
    const auto balance = TryGetPresentable<BrokerageBalancePresentable>(*shown);
    ASSERT_TRUE(balance);
    EXPECT_EQ(balance->balance(), 20);
    EXPECT_EQ(base::ToUtcTime(balance->growth().next_growth()),
              base::UtcTime::FromDate(2024, 1, 2));
    EXPECT_EQ(balance->growth().next_growth_amount(), 5);
}

// The player gets 2 of `a`, and taking 1.5 leaves 0.5. Taking 1 more must then fail and report
// that same 0.5.
TEST_F(BrokerageManagerTest, DeveloperCallsCantTakeMoreThanThePlayerHas) {
    auto& debug = client.Get<DebugBrokerageManager>();
    const auto given =
        debug
            .DEBUG_GiveMeItems({NewBrokerageEntry("itm", "a", 2), NewBrokerageEntry("itm", "b", 1)})
            .Get();
    EXPECT_EQ(given->Gives()->TransactionEntries().size(), 2);
    const auto taken = debug.DEBUG_TakeItemsFromMe({NewBrokerageEntry("itm", "a", 1.5)}).Get();
    EXPECT_TRUE(taken->BrokerageEntries()[0]->IsTake());
    EXPECT_EQ(taken->TransactionEntries()[0]->Line().balance(), 0.5);
    try {
        // The typed exception, with its details, arrives here because `BrokerageManager::Init`
        // registered a conversion for `NsfErrorDetails`.
        debug.DEBUG_TakeItemsFromMe({NewBrokerageEntry("itm", "a", 1)}).Get();
        FAIL();
    } catch (const NonSufficientFundsException& error) {
        EXPECT_EQ(error.Details().broker().i_d(), "a");
        EXPECT_EQ(error.Details().balance(), 0.5);
    }
}

// First checks that goods given to one player can't be taken from another, then that an offer
// reaches just the player it was made to.
TEST_F(BrokerageManagerTest, PlayersHaveSeparateInventoriesAndNotifications) {
    platform::TestPlayer you(
        client.Server, "you",
        {CreateManager<platform::NotificationsManager>, CreateManager<BrokerageChoicesManager>,
         CreateManager<DebugBrokerageManager>});
    you.Get<DebugBrokerageManager>().DEBUG_GiveMeItems({NewBrokerageEntry("itm", "a", 2)}).Get();
    EXPECT_THROW(client.Get<DebugBrokerageManager>()
                     .DEBUG_TakeItemsFromMe({NewBrokerageEntry("itm", "a", 1)})
                     .Get(),
                 NonSufficientFundsException);

    std::string told;
    std::vector<base::Subscription> subs;
    for (const platform::TestPlayer* player : {static_cast<const platform::TestPlayer*>(&client),
                                               static_cast<const platform::TestPlayer*>(&you)}) {
        auto& notifications = player->Get<platform::NotificationsManager>();
        // The callbacks are moved to the main thread, so nothing is added to `told` until that
        // thread is pumped below.
        subs.push_back(notifications.ObserveNotification<BrokerageChoicesManager::BrokerageChoice>()
                           .ObserveOnMainThread()
                           .Subscribe([&told, player](const auto& choice) {
                               told += player->Id + ":" + choice.choice_i_d() + " ";
                           }));
        notifications.OnLogin().Get();
    }
    for (const char* id : {"you", "me"}) {
        BrokerageChoicesManager::BrokerageChoice choice;
        choice.set_choice_i_d(id);
        client.Server.Players.Run(id, [&](auto& player) { server.Offer(player, choice); });
        // Waiting for each offer before making the next one fixes the order of the text that is
        // compared at the end.
        base::MainThread::PumpUntil([&] { return told.ends_with(std::string(id) + " "); });
    }
    // An offer delivered to the wrong player would show up here as an additional pair, such as
    // `me:you`.
    EXPECT_EQ(told, "you:you me:me ");
}

// The entry's id holds the options as JSON, and its extra says where the choice is to be
// triggered. Giving the entry opens a choice instead of adding goods right away.
TEST_F(BrokerageManagerTest, ARewardCanBeAChoice) {
    auto& choices = client.Get<BrokerageChoicesManager>();
    auto reward = NewBrokerageEntry(BrokerageChoicesManager::NofMChoiceBrokerType,
                                    ToMinifiedJSON(*List({{"a", "x", 1}, {"a", "y", 3}})), 1);
    auto& place = *reward.add_extras();
    place.set_key("trigger");
    place.mutable_value()->set_string_value("bulletin");
    const auto given =
        client.Get<DebugBrokerageManager>().DEBUG_GiveMeItems({reward}).Get()->TransactionEntries();
    ASSERT_EQ(given.size(), 1u);
    EXPECT_TRUE(TryAsChoiceEntry(*given[0]));
    // The id of the new choice comes back as an extra of the given entry; it is needed to find and
    // resolve the choice below.
    const std::string id =
        given[0]->TryGetExtraAsString(BrokerageChoicesManager::ExtraDataChoiceID).value_or("");

    // The choice stays open until the player has made it.
    const auto open = choices.GetAndRetrigger("bulletin").Get();
    ASSERT_EQ(open.size(), 1u);
    EXPECT_EQ(open[0]->choice_i_d(), id);
    // Picks are indexes that start at 0, so `{1}` selects the second option, 3 of `y`, and leaves
    // the balance of `x` at 0.
    choices.ResolveChoice(id, {1}).Get();
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        EXPECT_EQ(server.Balance(player, "a", "x"), 0);
        EXPECT_EQ(server.Balance(player, "a", "y"), 3);
    });

    // This id isn't JSON, so no options can be read from it and the whole gift has to fail.
    reward.set_i_d("unreadable");
    EXPECT_THROW(client.Get<DebugBrokerageManager>().DEBUG_GiveMeItems({reward}).Get(),
                 base::Exception);
}

// State for a store that holds nothing but choices; the test of `ChoicesForLocation` connects to
// it through `&State::Choices`.
struct State {
    platform::EntityState<std::string, BrokerageChoicesManager::BrokerageChoice> Choices;
    bool operator==(const State&) const = default;
};

TEST_F(BrokerageManagerTest, PublishesChoicesUntilTheyAreMadeOrThePlayerLogsOut) {
    auto& choices = client.Get<BrokerageChoicesManager>();
    client.Get<platform::NotificationsManager>().OnLogin().Get();
    choices.OnLogin().Get();
    // Each published set of choices is reduced to its joined ids, so that `ab` stands for the open
    // choices `a` and `b`.
    platform::AsyncItemBuffer published(
        choices.ChoicesAsObservable().Select([](const BrokerageChoicesManager::Choices& all) {
            std::string ids;
            for (const auto& choice : all) ids += choice->choice_i_d();
            return ids;
        }));
    // Lets the server offer a choice of 2 out of three items to this player, which reaches the
    // client as a push.
    const auto offer = [&](const char* id, const char* location) {
        BrokerageChoicesManager::BrokerageChoice choice;
        choice.set_choice_i_d(id);
        choice.set_trigger_location(location);
        choice.set_num_picks(2);
        for (const char* item : {"x", "y", "z"}) {
            *choice.mutable_from()->add_entries() = NewBrokerageEntry("itm", item, 1.5);
        }
        client.Server.Players.Run(client.Id, [&](auto& me) { server.Offer(me, choice); });
        return choice;
    };
    const auto first = offer("a", "bulletin");
    EXPECT_EQ(published.PullNextAsync().Get(), "a");
    offer("a", "bulletin");  // unchanged, so nothing is published
    offer("b", "");
    // Pulling `ab` as the very next value also proves that the repeated offer of `a` published
    // nothing; otherwise a second `a` would come first.
    EXPECT_EQ(published.PullNextAsync().Get(), "ab");
    offer("c", "mission");
    EXPECT_EQ(published.PullNextAsync().Get(), "abc");
    // Finds `a`, which belongs to the bulletin, and `b`, which has no location and so fits
    // everywhere. `c` belongs to the mission and is left out.
    EXPECT_EQ(choices.RetriggerChoices("bulletin").size(), 2);

    // The goods come back in the order of the picks, not of the list: index 2 is `z` and index 0
    // is `x`.
    const auto got = choices.ResolveChoice("a", {2, 0}).Get();
    EXPECT_EQ(got->BrokerageEntries().at(0)->ID() + got->BrokerageEntries().at(1)->ID(), "zx");
    EXPECT_EQ(published.PullNextAsync().Get(), "bc");
    EXPECT_THROW(choices.ResolveChoice("a", {2, 0}).Get(), base::Exception);
    // Three items have the indexes 0 to 2, so 3 is refused. The choice stays open, as `b` in the
    // later results shows.
    EXPECT_THROW(choices.ResolveChoice("b", {0, 3}).Get(), base::Exception);

    // A push that is still on its way to the main thread doesn't reach the next player.
    std::binary_semaphore arrived(0);
    // This subscription doesn't switch to the main thread, so it can signal the arrival of the
    // push while the main thread is still waiting in `acquire`.
    const auto late = client.Get<platform::NotificationsManager>()
                          .ObserveNotification<BrokerageChoicesManager::BrokerageChoice>()
                          .Subscribe([&] { arrived.release(); });
    offer("d", "");
    arrived.acquire();
    // Logging out has to come between the arrival and the pump. The pump then delivers `d` to a
    // client that is logged out, and the published set must be empty.
    choices.OnLogout().Get();
    base::MainThread::Pump();
    EXPECT_EQ(published.PullNextAsync().Get(), "");
    choices.OnLogin().Get();
    // The dropped push isn't lost: the server still has `d` open, and the next login loads it.
    EXPECT_EQ(published.PullNextAsync().Get(), "bcd");

    // A choice that is pushed during a fetch must still be loaded by the next login.
    const auto answer = client.Server.HoldNext(
        zek::services::brokerage::game::BrokerageChoicesServiceMethods::GetUnresolvedChoices);
    // This fetch stays unanswered until `answer` is called, so the offer, the logout and the next
    // login all happen while it is under way.
    const auto fetch = choices.GetUnresolvedChoices();
    offer("e", "");
    EXPECT_EQ(published.PullNextAsync().Get(), "bcde");
    choices.OnLogout().Get();
    EXPECT_EQ(published.PullNextAsync().Get(), "");
    const auto login = choices.OnLogin();
    answer();
    fetch.Get();
    login.Get();
    // Finding `e` here shows that the login didn't settle for what the fetch from before the
    // logout had to offer.
    EXPECT_EQ(published.PullNextAsync().Get(), "bcde");
}

// The server's answer still lists `a` as open, but `a` is made before that answer arrives. The
// newer push has to win over the older answer.
TEST_F(BrokerageManagerTest, AChoiceMadeDuringAFetchIsNotOverwritten) {
    using namespace zek::services::brokerage::game;
    auto& choices = client.Get<BrokerageChoicesManager>();
    client.Get<platform::NotificationsManager>().OnLogin().Get();
    choices.OnLogin().Get();
    // Carries the function that releases the answer from the handler to the test; waiting for it
    // also ensures that the request has reached the server.
    const base::TaskCompletionSource<std::function<void()>> held;
    client.Server.Handle(BrokerageChoicesServiceMethods::GetUnresolvedChoices,
                         [&](const auto&, localserver::Call& call) {
                             GetUnresolvedChoicesResponse older;
                             older.add_choices()->set_choice_i_d("a");
                             older.add_choices()->set_choice_i_d("b");
                             held.SetResult(call.Hold());
                             return older;
                         });
    const auto offered = choices.GetAndRetrigger("bulletin");
    const auto release = held.Task().Get();
    platform::AsyncItemBuffer published(choices.ChoicesAsObservable());
    BrokerageChoice made;
    made.set_choice_i_d("a");
    // Having a pick is what marks this choice as made; the ones in the held answer have none.
    made.add_choices(0);
    client.Server.Players.Run(client.Id, [&](auto& me) { me.Push(made); });
    // Waits until the push has taken effect. If the answer were released earlier, it might be
    // handled first and the overlap wouldn't be tested.
    published.PullNextAsync().Get();
    release();
    ASSERT_EQ(offered.Get().size(), 1);
    EXPECT_EQ(offered.Get()[0]->choice_i_d(), "b");
}

// Of the three choices, one is at the bulletin, one has no location and one is at the mission. A
// search for the bulletin gives 1, or 2 if those without a location are included.
TEST(BrokerageChoices, AreFoundInAStoreByTheirLocation) {
    const BrokerageChoices connector(&State::Choices);
    platform::ReduxStore<State> store(connector.CreateReducers());
    std::vector<std::shared_ptr<const BrokerageChoicesManager::BrokerageChoice>> all;
    for (const char* location : {"bulletin", "", "mission"}) {
        const auto choice = std::make_shared<BrokerageChoicesManager::BrokerageChoice>();
        choice->set_choice_i_d(std::string("at ") + location);
        choice->set_trigger_location(location);
        all.push_back(choice);
    }
    store.Dispatch(BrokerageChoices<State>::AddAll(all));
    for (const bool includeNoLocation : {false, true}) {
        const auto found = connector.ChoicesForLocation(store, "bulletin", includeNoLocation);
        EXPECT_EQ(base::FirstAsync(found).Get().size(), includeNoLocation ? 2 : 1);
    }
}

// Encodes a list with `EncodedForID` and decodes it again, with valid and invalid numbers of
// picks, types and ids.
TEST(BrokerageChoices, AreDecodedFromAnEntrysId) {
    BrokerageChoicesManager::BrokerageChoice choice;
    for (const char* item : {"x", "y", "z"}) {
        *choice.mutable_from()->add_entries() = NewBrokerageEntry("itm", item, 1.5);
    }
    const std::string id = EncodedForID(choice);
    // Each case has a type, an id, the number of picks and the expected result, where 0 means that
    // there is no choice. Fractions are cut off, so 3.9 gives 3, which three items allow; 4 is too
    // many. Another type, unreadable text or an empty list gives no choice either.
    const std::tuple<const char*, std::string, double, int> cases[] = {
        {"nofm", id, 2, 2}, {"nofm", id, 3.9, 3}, {"nofm", id, 4, 0},
        {"itm", id, 2, 0},  {"nofm", "x", 1, 0},  {"nofm", R"({"entries":[]})", 0, 0}};
    for (const auto& [type, text, picks, expected] : cases) {
        IBrokerageEntry::Extras extras;
        auto& extra = *extras.Add();
        extra.set_key("picks");
        extra.mutable_value()->set_number_value(picks);
        const auto entry = TryAsChoiceEntry(SimpleBrokerageEntry(type, text, 1, extras));
        EXPECT_EQ(entry ? entry->NumPicks : 0, expected) << type << text << picks;
        // The quantity of the third item shows that the list survives being turned into text and
        // back.
        if (entry) EXPECT_EQ(entry->Choices->BrokerageEntries().at(2)->Q(), 1.5);
    }
    const auto alone = List({{"nofm", id.c_str(), 1}});
    // Without a `picks` extra, the number of picks is 1.
    EXPECT_EQ(TryAsChoiceEntry(*alone)->NumPicks, 1);
    // A list counts as a choice if its single entry is one; with two such entries it doesn't.
    EXPECT_FALSE(TryAsChoiceEntry(*List({{"nofm", id.c_str(), 1}, {"nofm", id.c_str(), 1}})));
}

}  // namespace
}  // namespace economy
