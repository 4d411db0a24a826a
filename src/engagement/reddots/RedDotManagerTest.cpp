/*
 * Checks the red dots from outside, through a manager in a test client, and the registry and the
 * source helpers on their own. Most tests register sources backed by subjects, push lists or
 * acknowledge items, and compare one string that sums up the lit keys or the notifications
 * received. The stored records live in the engine's preferences, which outlast a client, so a test
 * can restart the client or switch players and see what was kept. Many tests run as one sequence,
 * in which each expectation depends on the steps before it.
 */
#include "engagement/reddots/RedDotManager.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Text.h"
#include "engagement/reddots/RedDotSourceUtils.h"
#include "engine/device/Preferences.h"
#include "platform/testing/TestClient.h"

namespace engagement {
namespace {

using namespace std::chrono_literals;
using IDs = std::vector<std::string>;
using IDStream = base::BehaviorSubject<IDs>;

// Gives each test a client with one acknowledgeable key, "heroes.new", whose three heroes are all
// new at first. A test that looks at all keys therefore also sees "heroes.new=new:3" until it
// acknowledges some of them.
class RedDotManagerTest : public testing::Test {
protected:
    // The preferences are wiped here and not in Start, because the tests of stored records call
    // Start again and need the records to survive it.
    RedDotManagerTest() {
        engine::Preferences::DeleteAll();
        Start();
    }

    /// Starts the client, or restarts it.
    void Start() {
        client.reset();
        subs.Clear();
        // The manager belongs to the client, so dots has to be fetched again after each restart,
        // and the key has to be registered with the new manager.
        client.emplace(platform::TestPlayer::ManagerTypes{platform::CreateManager<RedDotManager>});
        dots = &client->Get<RedDotManager>();
        subs.Add(dots->RegisterAcknowledgeable("heroes.new",
                                               [this](const RedDotKey&) { return heroes; }));
    }
    // The player is switched before OnLogin is called, as the login loads the records of the
    // current player.
    void LoginAs(const std::string& player) {
        client->PlayAs(player);
        dots->OnLogin().Get();
    }
    void Logout() {
        client->PlayAs("");
        dots->OnLogout().Get();
    }

    // Registers a source that lights every ID in the list. The factory captures the stream by
    // value, yet a later OnNext on the test's own stream reaches it, since copies of a subject
    // share one state. With isMutable false, only a remote mute can hide the key.
    void Add(const RedDotKeyPattern& pattern, const IDStream& ids, const char* category,
             bool isMutable = true) {
        subs.Add(dots->RegisterSource(pattern,
                                      [ids](const RedDotKey&) {
                                          return RedDotSourceUtils::ObserveAllIDs(ids,
                                                                                  std::identity());
                                      },
                                      {category, isMutable}));
    }

    // Sums up the lit keys as "key=category:count", separated by spaces and in the order of the
    // snapshot. Dark keys are left out, so an empty string means that nothing is lit.
    std::string Seen() const {
        IDs lines;
        for (const auto& [key, state] : dots->Snapshot()) {
            if (state.Active()) lines.push_back(key + "=" + state.ToString());
        }
        return base::Join(lines, " ");
    }

    const IDStream heroes{{"ann", "bo", "cy"}};
    std::optional<platform::TestClient> client;
    RedDotManager* dots = nullptr;
    // A log that the observers in a test append to, so that one comparison checks both the content
    // and the order of the notifications.
    std::string told;
    base::DisposableCollection subs;
};

TEST_F(RedDotManagerTest, AggregatesCountOnlyUnseenAndUnmutedItems) {
    const IDStream mails({"m1", "m2"}), bills({"m1"});
    Add("inbox.mails", mails, "claim");
    Add("inbox.bills", bills, "urgent", false);
    Add("inbox.tag.*", mails, "new");
    subs.Add(dots->RegisterAggregate("inbox"));
    subs.Add(dots->RegisterAggregate("heroes"));
    // The links overlap on purpose: "inbox" already rolls up "inbox.bills", which must not count
    // twice. Home thus starts with 3 from the inbox (two mails and a bill) and 3 new heroes, which
    // makes 6, and takes the highest category among them, "urgent".
    subs.Add(dots->RegisterAggregate("home", {"inbox", "inbox.bills", "heroes.*"}));
    const std::string bill = "inbox.bills=urgent:1";
    const auto newHeroes = [](const std::string& count) {
        return "heroes=new:" + count + " heroes.new=new:" + count + " ";
    };
    struct Case {
        std::function<void()> Change;
        std::string Expected;
    };
    // The cases share one manager and run in order, so each starts from the acknowledgments, mutes
    // and lists that the earlier ones left. While "inbox" is muted, the immutable bill stays lit
    // itself but no longer reaches home, because its path there leads through the muted aggregate.
    const Case cases[] = {
        {[] {}, newHeroes("3") + "home=urgent:6 inbox=urgent:3 " + bill + " inbox.mails=claim:2"},
        {[&] { dots->Acknowledge("heroes.new", "bo"); },
         newHeroes("2") + "home=urgent:5 inbox=urgent:3 " + bill + " inbox.mails=claim:2"},
        {[&] { dots->Mute("inbox"); }, newHeroes("2") + "home=new:2 " + bill},
        {[&] { dots->Mute("inbox", RedDotMuteScope::Remote); }, newHeroes("2") + "home=new:2"},
        {[&] {
             // With both mutes gone and no bills left, home counts 2 mails and the 2 heroes not
             // yet acknowledged, and "claim" outranks "new".
             dots->ClearMutes(RedDotMuteScope::Remote);
             dots->Unmute("inbox");
             bills.OnNext({});
         },
         newHeroes("2") + "home=claim:4 inbox=claim:2 inbox.mails=claim:2"},
        {[&] { dots->Acknowledge("heroes.new"); },
         "home=claim:2 inbox=claim:2 inbox.mails=claim:2"},
        {[&] { dots->Mute("*.mails", RedDotMuteScope::Session); }, ""},
        {[&] { dots->Unacknowledge("heroes.new", "ann"); }, newHeroes("1") + "home=new:1"},
        {[&] {
             // The hero "bo" stays in the list and stays acknowledged, so only "dee" counts. "cy"
             // leaves the list, and its acknowledgment is pruned with it.
             heroes.OnNext({"bo", "dee"});
         },
         newHeroes("1") + "home=new:1"},
        {[&] {
             // "cy" is new again after its absence, "ann" was unacknowledged before and "dee" was
             // never acknowledged, which makes 3.
             heroes.OnNext({"ann", "cy", "dee"});
         },
         newHeroes("3") + "home=new:3"},
    };
    for (const Case& each : cases) {
        each.Change();
        EXPECT_EQ(Seen(), each.Expected) << "case " << &each - cases;
    }
    // No snapshot above listed a key of "inbox.tag.*", as a wildcard has no node until somebody
    // asks for a concrete key. This call creates one.
    EXPECT_EQ(dots->Peek("inbox.tag.gift").ToString(), "new:2")
        << "a wildcard's keys have separate states";
}

TEST_F(RedDotManagerTest, ObservesSingleItemsAndCountsByCategory) {
    const IDStream mails({"m1", "m2"}), bills({"m1"});
    Add("inbox.mails", mails, "claim");
    Add("inbox.bills", bills, "urgent");
    subs.Add(dots->RegisterAggregate("inbox"));
    // Both sources light "m1". It is reported under "inbox.bills" first, moves to "inbox.mails"
    // once the bills are empty, and goes dark when the mails drop it. The added "m3" changes only
    // the breakdown, so the item observer stays silent then.
    subs.Add(dots->ObserveItem("inbox", "m1").Subscribe([&](const RedDotItemState& item) {
        told += item.Active ? item.Key.Value() + " " : "none ";
    }));
    subs.Add(dots->ObserveBreakdown("inbox").Subscribe([&](const auto& counts) {
        for (const auto& [category, count] : counts) told += category.ID + std::to_string(count);
        told += "; ";
    }));
    mails.OnNext({"m1", "m2", "m3"});
    bills.OnNext({});
    mails.OnNext({"m2"});
    EXPECT_EQ(told, "inbox.bills urgent1claim2; urgent1claim3; inbox.mails claim3; none claim1; ");
}

TEST_F(RedDotManagerTest, AcknowledgmentsAreStoredForEachPlayer) {
    LoginAs("p1");
    dots->Acknowledge("heroes.new", "ann");
    dots->Mute("inbox");
    client->Clock.Advance(2s);
    dots->Acknowledge("heroes.new", "bo");  // just before the program ends
    // The clock does not move after "bo" is acknowledged, so closing the client has to store what
    // is still pending. One lit hero after the next login shows that both "ann" and "bo" were
    // saved.
    Start();
    EXPECT_EQ(Seen(), "heroes.new=new:3") << "nobody has logged in yet";
    LoginAs("p1");
    EXPECT_EQ(Seen(), "heroes.new=new:1");
    EXPECT_EQ(dots->MutesOf(RedDotMuteScope::Player), RedDotManager::Mutes{"inbox"});

    dots->Acknowledge("heroes.new", "cy");
    // The acknowledgment of "cy" may still be unsaved at this point. The second login must not
    // lose it by loading an older record over it.
    LoginAs("p1");
    EXPECT_EQ(Seen(), "") << "a login without a logout before";
    dots->Unacknowledge("heroes.new", "ann");
    Logout();
    // Nothing is lit after the logout, although "ann" was just made new again. The login below
    // finds that change in the store.
    EXPECT_EQ(Seen(), "");
    LoginAs("p1");
    EXPECT_EQ(Seen(), "heroes.new=new:1");

    LoginAs("p2");
    EXPECT_EQ(Seen(), "heroes.new=new:3");
    EXPECT_TRUE(dots->MutesOf(RedDotMuteScope::Player).empty());
    // The records of any player but the current one count as stale, so the one of "p1" is gone
    // once "p2" has logged in.
    EXPECT_FALSE(engine::Preferences::HasKey("zek.reddot.1.p1.heroes.new"));
}

TEST_F(RedDotManagerTest, AKeptRegistrationStaysActive) {
    const auto news = [](const RedDotKey&) { return base::Constant(IDs{"ann"}); };
    // Nothing holds the returned registration, so Keep is what lets it outlive this statement.
    dots->RegisterAcknowledgeable("skins.new", news).Keep();
    LoginAs("p1");
    EXPECT_EQ(Seen(), "heroes.new=new:3 skins.new=new:1");
}

TEST_F(RedDotManagerTest, IgnoresDamagedRecords) {
    // The texts are broken JSON, a wrong outermost type, entries that are no list, an entry
    // without an ID, and an index that names an invalid key. Each is put in the place of all three
    // kinds of record, so every reader meets every form.
    for (const char* const text : {"{", "[]", R"({"entries":7})", R"({"entries":[{"t":"x"}]})",
                                   R"({"keys":["zek.reddot.1.p1.No key!"]})"}) {
        engine::Preferences::SetString("zek.reddot.1.p1.heroes.new", text);
        engine::Preferences::SetString("zek.reddot.1.p1.~mutes", text);
        engine::Preferences::SetString("zek.reddot.index", text);
        Start();
        LoginAs("p1");
        EXPECT_EQ(Seen(), "heroes.new=new:3") << text;
    }
    // Only the bad entries are dropped, not the whole record: the empty ID is ignored and "bo"
    // counts as acknowledged, which leaves 2 of 3 heroes. Likewise "No!" is not a valid pattern,
    // but the mute beside it still applies.
    engine::Preferences::SetString("zek.reddot.1.p1.heroes.new",
                                   R"({"entries":[{"id":"","t":1},{"id":"bo","t":1}]})");
    engine::Preferences::SetString("zek.reddot.1.p1.~mutes",
                                   R"({"entries":[{"id":"No!","t":1},{"id":"inbox.*","t":1}]})");
    LoginAs("p2");
    LoginAs("p1");
    EXPECT_EQ(Seen(), "heroes.new=new:2");
    EXPECT_EQ(dots->MutesOf(RedDotMuteScope::Player), RedDotManager::Mutes{"inbox.*"});
}

TEST_F(RedDotManagerTest, LimitsWhichAcknowledgmentsAreStored) {
    const IDStream offers({"a", "b", "c"});
    const auto add = [&](const char* key, RedDotAcknowledgeOptions options) {
        return dots->RegisterAcknowledgeable(
            key, [offers](const RedDotKey&) { return offers; }, std::move(options));
    };
    const auto left = [this](const char* key) {
        const auto ids = dots->Peek(key).ActiveIDs();
        return base::Join(ids, "");
    };
    // "b" is acknowledged at 0 s, "c" at 10 s and "a" at 20 s, one more than the limit of two.
    // Acknowledging "b" again together with "c" does not renew it, so it is still the oldest and
    // becomes new again.
    auto few = add("few", {.MaxEntries = 2});
    dots->Acknowledge("few", "b");
    client->Clock.Advance(10s);
    dots->Acknowledge("few", IDs{"c", "b"});
    client->Clock.Advance(10s);
    dots->Acknowledge("few", "a");
    EXPECT_EQ(left("few"), "b") << "the oldest acknowledgment is dropped";
    // Ending the registration also takes the key out of the acknowledgeable ones, so a later
    // acknowledgment throws and is not silently ignored.
    few.End();
    EXPECT_FALSE(dots->IsAcknowledgeable("few"));
    EXPECT_THROW(dots->Acknowledge("few", "a"), base::InvalidOperationError);

    const auto brief = add("brief", {.Ttl = 1h});
    dots->Acknowledge("brief", "a");
    // "a" is now exactly one hour old, which is still within its lifetime, so the first Prune
    // keeps it. One second later it has expired, while "b" is only a second old.
    client->Clock.Advance(1h);
    dots->Acknowledge("brief", "b");
    dots->Prune();
    EXPECT_EQ(left("brief"), "c");
    client->Clock.Advance(1s);
    dots->Prune();
    EXPECT_EQ(left("brief"), "ac");
}

TEST_F(RedDotManagerTest, AFailingSourceHidesOnlyItsOwnDot) {
    const base::Subject<RedDotState> source;
    int built = 0;
    const std::pair<const char*, RedDotSourceFactory> sources[] = {
        {"a.null", [](const RedDotKey&) { return base::Observable<RedDotState>(); }},
        {"a.throws",
         [&](const RedDotKey&) -> base::Observable<RedDotState> {
             ++built;
             throw base::Exception("no");
         }},
        {"a.fails", [&](const RedDotKey&) { return source; }},
        {"a.odd", [](const RedDotKey&) { return base::Return(RedDotState::Flag(true, "odd")); }}};
    for (const auto& [key, factory] : sources) subs.Add(dots->RegisterSource(key, factory));
    subs.Add(dots->RegisterAggregate("a"));
    source.OnNext(RedDotState::FromCount(2, "claim"));
    // An error ends the subscription but leaves the last state, so "a.fails" still shows its count
    // of 2. The plain flag of "a.odd" lights the aggregate without adding to that count, and its
    // unknown category falls back to "new".
    source.OnError(std::make_exception_ptr(base::Exception("no")));
    // Looking at the key again does not run the throwing factory again, or a broken source would
    // be rebuilt and logged on each access.
    dots->Peek("a.throws");
    EXPECT_EQ(Seen(), "a=claim:2 a.fails=claim:2 a.odd=new heroes.new=new:3");
    EXPECT_EQ(built, 1);
    LoginAs("p1");
    EXPECT_EQ(built, 2) << "the next login tries again";
}

TEST_F(RedDotManagerTest, HidesAllDotsUntilAllVisibilityBindingsAllowThem) {
    const base::ReplaySubject<bool> first;
    const base::BehaviorSubject<bool> second{true};
    const std::string shown = "heroes.new=new:3";
    // The first binding has not emitted anything yet, and a binding without a value hides the dots
    // just as false does.
    auto binding = dots->BindVisibility(first);
    EXPECT_EQ(Seen(), "");
    EXPECT_TRUE(dots->PeekBreakdown("heroes.new").empty());
    EXPECT_FALSE(dots->Peek("heroes.new", "ann").Active);
    first.OnNext(true);
    EXPECT_EQ(Seen(), shown);
    auto next = dots->BindVisibility(second);
    first.OnNext(false);
    // The first binding still says false when it ends. It must stop counting altogether, and not
    // leave its last value behind.
    binding.End();
    EXPECT_EQ(Seen(), shown) << "only the second binding is left";
    second.OnNext(false);
    EXPECT_EQ(Seen(), "");
    next.End();
    EXPECT_EQ(Seen(), shown);
}

TEST_F(RedDotManagerTest, ListsWhatThePlayerCanMute) {
    subs.Add(dots->ObserveMuteGroups().Subscribe([&](const auto& groups) {
        for (const auto& group : groups) told += group.LabelLocKey + (group.Muted ? "-" : "+");
        told += ";";
    }));
    subs.Add(dots->ObserveMuted("inbox.mails").Subscribe([&](bool muted) {
        told += muted ? "muted;" : "heard;";
    }));
    dots->DeclareMuteGroup("inbox", "I");
    EXPECT_THROW(dots->DeclareMuteGroup("inbox", "J"), base::InvalidOperationError);
    // This mute silences "inbox.mails" through its ancestor "inbox", but a group shows as muted
    // only for exactly its own pattern, so the group observer hears nothing until the next call.
    // When the mutes are cleared, the key is reported before the groups.
    dots->Mute("*");
    dots->Mute("inbox");
    dots->ClearMutes(RedDotMuteScope::Player);
    EXPECT_EQ(told, ";heard;I+;muted;I-;heard;I+;");
}

TEST(RedDotRegistry, RejectsInvalidRegistrations) {
    RedDotRegistry registry;
    registry.Add({"a.b", {}, {}});
    registry.Add({"a.c.d", {}, {"claim"}});
    registry.AddAggregate({"a", {}});
    registry.AddAggregate({"a.c", {}});
    // "a.c.d" is covered by "a.c", "a.*" adds "a.b" and repeats "a.c", and "y" is not registered.
    // So the contributors of "z" come down to "a.c" and "a.b", as checked at the end.
    registry.AddAggregate({"z", {"a.c", "a.c.d", "y", "a.*"}});
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] {
             registry.Add({"a.*", {}, {}});
         },
         "red dot key \"a.*\" overlaps the already registered \"a.b\""},
        {[&] {
             registry.Add({"q", {}, {"odd"}});
         },
         "red dot category \"odd\" for key \"q\" is not in the configured precedence order"},
        {[&] {
             registry.ConfigureCategories({"new", "urgent"});
         },
         "red dot key \"a.c.d\" is registered with category \"claim\", which the new precedence "
         "order omits"},
        {[&] {
             registry.ConfigureCategories({"new", "new"});
         },
         "red dot category \"new\" appears twice in the precedence order"},
        {[&] {
             registry.AddAggregate({"a", {}});
         },
         "red dot key \"a\" is already registered as an aggregate"},
        {[&] {
             registry.AddAggregate({"q.r", {"q"}});
         },
         "red dot aggregate \"q.r\" may not link its ancestor \"q\": the ancestor already rolls "
         "this key up"},
        {[&] {
             registry.AddAggregate({"q", {"q.r"}});
         },
         "red dot aggregate \"q\" already rolls up its descendant \"q.r\"; linking it would count "
         "it twice"},
        {[&] {
             registry.AddAggregate({"q", {"q"}});
         },
         "red dot aggregate \"q\" may not link itself"},
        {[&] {
             // The link from "z" to "y" was accepted while "y" did not exist, so the cycle can
             // only be noticed now that "y" links back.
             registry.AddAggregate({"y", {"z"}});
         },
         "red dot aggregate \"y\" would create a cycle: y -> z"},
    };
    for (const auto& [declare, expected] : cases) {
        try {
            declare();
            ADD_FAILURE() << expected;
        } catch (const base::Exception& error) {
            EXPECT_EQ(error.what(), expected);
        }
    }
    // The rejected calls must leave the registry as it was: the category order is still the
    // default one, and no contributors were added.
    EXPECT_EQ(registry.RankOf("claim"), 1);
    EXPECT_EQ(registry.ContributorsOf("a"), (std::vector<RedDotKey>{"a.b", "a.c"}));
    EXPECT_EQ(registry.ContributorsOf("z"), (std::vector<RedDotKey>{"a.c", "a.b"}));
}

TEST(RedDotSourceUtils, FollowOnlyTheItemsOfTheLatestList) {
    const base::BehaviorSubject<bool> a{true}, b{false}, c{true};
    const IDStream lists({"a", "b"});
    std::string told;
    const auto idOf = std::identity();
    const auto sub =
        RedDotSourceUtils::ObserveIDs(
            lists, idOf, [&](const std::string& id) { return id == "a"   ? a
                                                             : id == "b" ? b
                                                                         : c; },
            "new")
            .Subscribe(
                [&](const RedDotState& state) { told += base::Join(state.ActiveIDs(), "") + ";"; });
    const auto candidates =
        RedDotSourceUtils::ObserveCandidateIDs(lists, idOf).Subscribe([&](const IDs& ids) {
            told += base::Join(ids, ",");
        });
    b.OnNext(true);
    lists.OnNext({"c"});
    // "a" left with the previous list, so its change must not produce a state.
    a.OnNext(false);
    lists.OnNext({});
    // In order: "a;" and "a,b" on subscribing, "ab;" when "b" lights up, "c;" and "c" for the
    // second list, and a lone ";" for the empty one, whose candidates add no text.
    EXPECT_EQ(told, "a;a,bab;c;c;");
}

}  // namespace
}  // namespace engagement
