/*
 * Drives an ObjectivesManager through a simulated client and checks which objectives it lists,
 * what it reports as news and when it calls the server. A test stores categories and objectives as
 * protobuf text, loads them, logs in and compares compact text dumps. Tests that get
 * localserver::ObjectivesService play against a working service, while those that call Answer
 * receive fixed states and can inspect the ids that were asked for. Effects of player actions and
 * pushes arrive later than the call that causes them, so tests wait for them with WaitFor before
 * they compare.
 */
#include "economy/objectives/ObjectivesManager.h"

#include "base/Text.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesStore.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/ObjectivesService.h"
#include "localserver/objectives.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/objectives/game/v1/objectives.methods.h"

namespace economy::objectives {
namespace {

using namespace std::chrono_literals;
using namespace zek::services::objectives::game::v1;
using platform::Parse;
using Asset = zek::assets::objectives::common::Objective;

class ObjectivesManagerTest : public EconomyTest {
protected:
    ObjectivesManagerTest()
        : EconomyTest({platform::CreateManager<ObjectivesManager>,
                       platform::CreateManager<DebugObjectivesManager>}) {}

    // The extra text is appended to the name as it is, so callers can set further Category fields
    // with it, such as activation or tags.
    void PutCategory(const std::string& name, const std::string& text = "") {
        client.Assets.Put(
            "objectives", name,
            Parse<zek::assets::objectives::client::Category>("name: '" + name + "' " + text));
    }
    // The whole text doubles as the key of the asset, so objectives with different texts never
    // replace each other, and a test needs no separate name for them.
    void PutObjective(const std::string& text) {
        client.Assets.Put("objectives", text, Parse<Asset>(text));
    }
    void PutGroup(const std::string& text) {
        client.Assets.Put("objectives", text, Parse<zek::assets::objectives::client::Group>(text));
    }

    // Hides the base version and also waits for the manager's own login, so the states have been
    // fetched and new objectives requested when it returns. Calling it again in the same test
    // fetches all the states anew.
    void Login() {
        EconomyTest::Login();
        objectives.OnLogin().Get();
    }
    /// Sets the server's response to all further requests for states.
    void Answer(const std::string& states) {
        // The reply is parsed once, here, and kept in the handler. Calling Answer again installs
        // another handler with other states, which the client sees at its next request.
        client.Server.Handle(
            ObjectivesServiceMethods::GetObjectiveStates,
            [this, reply = Parse<GetObjectiveStatesResponse>("update {" + states + "}")](
                const GetObjectiveStatesRequest& request, localserver::Call&) {
                // Keeps one entry per request with its ids joined by spaces: a request for 'a/b'
                // and 'a/c' is stored as "a/b a/c", and one without ids, as sent at login, as an
                // empty entry.
                asked.push_back(
                    base::Join(std::vector<std::string>(request.objective_i_ds().begin(),
                                                        request.objective_i_ds().end()),
                               " "));
                return reply;
            });
    }
    template <class T>
    void Push(const std::string& text) {
        client.Pushes.Push(Parse<T>(text));
        // Pushes arrive in order: once the item is there, the push has been handled.
        Give("itm", "mark", 1);
        // The marks add up over a test, so the quantity to wait for is the number of pushes so
        // far: the third Push waits for 3 marks, not for 1.
        WaitFor([this, marks = ++_marks] { return ItemQuantity("mark") == marks; });
    }
    /// Simulates an action of the player that objectives count.
    void Do(const std::string& type) {
        // Counts on the server's side. The client learns of the new progress later, which is why
        // callers follow this with WaitFor.
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::ObjectivesService>().Count(
                player, type, [](const auto&) { return true; });
        });
    }

    /// Lists the objectives with the first letters of their states and their steps.
    static std::string Dump(const ObjectivesManager::ObjectiveList& all) {
        std::vector<std::string> seen;
        for (const ObjectivePtr& objective : all) {
            // Indexed with the numeric value of ObjectiveState, so the order here has to match the
            // order of that enum. A state added in its middle would shift the letters in the
            // dumps, and one added at its end would need an entry here.
            constexpr const char* states[] = {"hid", "act", "ina", "cla", "com"};
            seen.push_back(objective->ID() + " " + states[static_cast<int>(objective->State())] +
                           " " + std::to_string(objective->CompletedSteps()) + "/" +
                           std::to_string(objective->NumSteps()));
        }
        return base::Join(seen, ", ");
    }
    std::string Seen() const { return Dump(objectives.Objectives()); }
    std::string Records() const {
        std::string text;
        for (const auto& record : objectives.GetPendingNotifications()) {
            // The cast tells the two kinds of record apart. It gives null for a completed
            // objective, which is listed as "done", whereas a change of progress is listed with
            // the number of steps before it.
            const auto* const steps =
                dynamic_cast<const ObjectiveCompletedStepsNotification*>(record.get());
            text += record->Objective->ID() +
                    (steps ? " from " + std::to_string(steps->PreviousCompletedSteps) : " done") +
                    "; ";
        }
        return text;
    }

    // Bound after the base class has been constructed, which is what makes the client available
    // here.
    ObjectivesManager& objectives = client.Get<ObjectivesManager>();
    std::vector<std::string> asked;

private:
    int _marks = 0;
};

TEST_F(ObjectivesManagerTest, APlayerCompletesAChainAndClaimsItsRewards) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("story", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    PutCategory("daily",
                "activation {mode: ACTIVATION_MODE_SCHEDULED_ROTATION "
                "active_slot_count: 1}");
    PutGroup("category: 'story' name: 'sea'");
    const std::string coin = "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}";
    // The parent of the chain has no num_steps, so its total is shown as 0 while its completed
    // steps still count the finished links, as in "act 1/0" below.
    PutObjective("category: 'story' group: 'sea' name: 'chain' active: true " + coin +
                 " multi_objective {ordered: true sub_objective_i_ds: ['a', 'b']}");
    PutObjective("category: 'story' group: 'sea' name: 'chain#1' objective_type: 'sail' " + coin);
    PutObjective("category: 'story' group: 'sea' name: 'chain#2' objective_type: 'sail' " + coin);
    PutObjective("category: 'daily' name: 'win' objective_type: 'win' num_steps: 2 " + coin);
    client.LoadAssets();
    // Loaded assets alone show nothing: before the login there are no states, and even immediate
    // objectives stay hidden.
    EXPECT_EQ(Seen(), "");
    Login();
    // Only the first link is active. The chain is ordered, so the second one is inactive until the
    // first is done.
    EXPECT_EQ(Seen(),
              "daily/win act 0/2, story/sea/chain act 0/0, story/sea/chain#1 act 0/0, "
              "story/sea/chain#2 ina 0/0");
    ASSERT_EQ(objectives.Categories().size(), 2U);
    EXPECT_EQ(objectives.Categories()[0]->ID(), "daily");
    EXPECT_GT(objectives.Categories()[0]->NextRefreshAt, base::Clock::Now());
    EXPECT_FALSE(objectives.CanClaimAll());

    Do("sail");
    WaitFor([&] { return objectives.CanClaimAll(); });
    Do("win");
    // One "sail" finishes the first link and moves the parent from 0 to 1 step, which makes two
    // records. One "win" is half of what 'daily/win' needs, so it is reported as progress and not
    // as done.
    WaitFor([&] {
        return Records() ==
               "story/sea/chain#1 done; story/sea/chain from 0; "
               "daily/win from 0; ";
    });
    EXPECT_EQ(Seen(),
              "daily/win act 1/2, story/sea/chain act 1/0, story/sea/chain#1 cla 1/0, "
              "story/sea/chain#2 act 0/0");
    EXPECT_EQ(objectives.Groups()[0]->Objectives().size(), 3U);

    const auto records = objectives.GetPendingNotifications();
    // Two of the three records go first and one stays pending. The second call passes all three
    // again, which shows that records already acknowledged are tolerated.
    objectives.AcknowledgeNotifications({records[0], records[1]});
    EXPECT_TRUE(objectives.HasPendingNotifications());
    objectives.AcknowledgeNotifications(records);
    EXPECT_FALSE(objectives.HasPendingNotifications());

    EXPECT_EQ(objectives.ClaimObjective("story/sea/chain#1").Get()->num_claimed(), 1);
    // Needs no waiting: the manager applies the reply to a claim before the claim's task finishes.
    EXPECT_EQ(objectives.TryGetObjective("story/sea/chain#1")->State(), ObjectiveState::Complete);
    WaitFor([&] { return ResourceQuantity("coin") == 5; });
    // An objective that has been claimed can't be claimed again. The server refuses, and the error
    // reaches the caller through the task.
    EXPECT_THROW(objectives.ClaimObjective("story/sea/chain#1").Get(), base::Exception);
    Do("sail");
    Do("win");
    WaitFor([&] { return objectives.TryGetObjective("daily/win")->CanClaim(); });
    // The second "sail" finished both the last link and the chain itself, hence 2. With the 5
    // coins from before, 2 * 5 from these and 5 from 'daily/win' the total is 20.
    EXPECT_EQ(objectives.ClaimObjectivesByCategory("story").Get()->num_claimed(), 2);
    EXPECT_EQ(objectives.ClaimAll().Get()->num_claimed(), 1);
    WaitFor([&] { return ResourceQuantity("coin") == 20; });
    EXPECT_FALSE(objectives.CanClaimAll());

    // The next day brings new objectives.
    client.Clock.Advance(24h);
    // Only the scheduled category starts over. The chain in the immediate category keeps its 2
    // steps and stays complete.
    WaitFor([&] { return Seen().starts_with("daily/win act 0/2, story/sea/chain com 2/0"); });
}

TEST_F(ObjectivesManagerTest, AnObjectiveThatNoLongerExistsDoesNotPreventClaimingTheOthers) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("story", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    PutObjective(
        "category: 'story' name: 'sail' active: true objective_type: 'sail' "
        "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}");
    client.LoadAssets();
    // Written before the login, so that the first fetch already brings a claimable state for which
    // no asset exists. The manager must not offer it, as CanClaimAll shows, and ClaimAll must
    // still succeed for 'story/sail'.
    client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        auto& states = *player.State<localserver::SavedObjectives>().mutable_states();
        states["story/removed"].set_objective_i_d("story/removed");
        states["story/removed"].set_is_claimable(true);
    });
    Login();
    EXPECT_FALSE(objectives.CanClaimAll());
    Do("sail");
    WaitFor([&] { return objectives.CanClaimAll(); });
    EXPECT_EQ(objectives.ClaimAll().Get()->num_claimed(), 1);
    WaitFor([&] { return ResourceQuantity("coin") == 5; });
}

TEST_F(ObjectivesManagerTest, EachDayBringsAnotherObjective) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("daily",
                "activation {mode: ACTIVATION_MODE_SCHEDULED_ROTATION active_slot_count: 1}");
    // Three objectives compete for a single slot, so one is visible at a time. Each step of 24
    // hours moves on to the next by name and wraps around: b, c, then a.
    for (const char* const name : {"a", "b", "c"}) {
        PutObjective("category: 'daily' name: '" + std::string(name) + "'");
    }
    client.LoadAssets();
    for (const std::string today : {"daily/b", "daily/c", "daily/a"}) {
        Login();
        WaitFor([&] { return Seen() == today + " act 0/0"; });
        client.Clock.Advance(24h);
    }
}

TEST_F(ObjectivesManagerTest, ImmediateObjectivesStayVisibleWhenTheirCategoryIsReset) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("season", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    PutObjective(
        "category: 'season' name: 'sail' active: true objective_type: 'sail' num_steps: 3");
    client.LoadAssets();
    Login();
    Do("sail");
    WaitFor([&] { return Seen() == "season/sail act 1/3"; });
    // The reset takes the progress from 1 back to 0 but doesn't hide the objective, because an
    // immediate one needs no issuing. The "sail" after it counts from 0 again, giving 1/3 and not
    // 2/3.
    client.Get<DebugObjectivesManager>().Debug_ResetCategory("season").Get();
    WaitFor([&] { return Seen() == "season/sail act 0/3"; });
    Do("sail");
    WaitFor([&] { return Seen() == "season/sail act 1/3"; });
}

TEST_F(ObjectivesManagerTest, ANewAchievementShowsTheProgressOfAnOlderOne) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("feats", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    const std::string wins = "category: 'feats' active: true objective_type: 'win' ";
    PutObjective(wins + "name: 'wins-3' num_steps: 3");
    client.LoadAssets();
    Login();
    Do("win");
    // Added after the win was counted. The second login has to show 1/9 and not 0/9, so the
    // progress made before the objective existed is carried over to it.
    PutObjective(wins + "name: 'wins-9' num_steps: 9");
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "feats/wins-3 act 1/3, feats/wins-9 act 1/9");
}

TEST_F(ObjectivesManagerTest, DevelopersChangeWhatThePlayerHas) {
    client.Server.Get<localserver::ObjectivesService>();
    PutCategory("daily",
                "activation {mode: ACTIVATION_MODE_SCHEDULED_BANKED active_slot_count: 2}");
    PutObjective("category: 'daily' name: 'a' num_steps: 1");
    PutObjective("category: 'daily' name: 'b' num_steps: 1");
    client.LoadAssets();
    Login();
    auto& debug = client.Get<DebugObjectivesManager>();
    debug.Debug_SetObjectiveToClaimable("daily/a").Get();
    // Being claimable is a flag of its own and doesn't follow from the steps, so the objective is
    // claimable at 0/1.
    WaitFor([&] { return Seen() == "daily/a cla 0/1, daily/b act 0/1"; });
    debug.Debug_ResetCategory("daily").Get();
    // Unlike immediate objectives, these are visible only while the server has issued them. The
    // reset therefore empties the list, and it takes the explicit issue below to fill both slots
    // again.
    WaitFor([&] { return Seen().empty(); });
    debug.Debug_IssueObjectives().Get();
    EXPECT_EQ(Seen(), "daily/a act 0/1, daily/b act 0/1");
}

TEST_F(ObjectivesManagerTest, StatesCombineConfigAndServerData) {
    PutCategory("i", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    PutCategory("s", "activation {mode: ACTIVATION_MODE_SCHEDULED_BANKED}");
    // Covers what decides visibility: 'i/off' isn't active, 's/x' is active but in a scheduled
    // category, and the category of 'lost/y' has no asset. The chain 's/c' has four links,
    // numbered from 1, so 'c#0' and 'c#x' aren't among them and must not appear in any case.
    for (const char* text :
         {"category: 'i' name: 'on' active: true num_steps: 5", "category: 'i' name: 'off'",
          "category: 's' name: 'x' active: true num_steps: 5", "category: 'lost' name: 'y'",
          "category: 's' name: 'c' num_steps: 4 "
          "multi_objective {ordered: true sub_objective_i_ds: ['', '', '', '']}",
          "category: 's' name: 'c#1'", "category: 's' name: 'c#2'", "category: 's' name: 'c#3'",
          "category: 's' name: 'c#4'", "category: 's' name: 'c#0'", "category: 's' name: 'c#x'",
          "category: 's' name: 'u' multi_objective {sub_objective_i_ds: ['', '']}",
          "category: 's' name: 'u#1'", "category: 's' name: 'u#2'"}) {
        PutObjective(text);
    }
    client.LoadAssets();
    struct {
        const char* Server;
        const char* Seen;
    } const cases[] = {
        {"", "i/on act 0/5"},
        {"objective_states {objective_i_d: 'i/on' num_steps: 8 num_completed_steps: 3}"
         "objective_states {objective_i_d: 'i/off' is_claimable: true is_complete: true}"
         "objective_states {objective_i_d: 'lost/y' is_claimable: true}",
         "i/off com 0/0, i/on act 3/8"},
        {"objective_states {objective_i_d: 's/x' is_claimable: true}", "i/on act 0/5, s/x cla 0/5"},
        // The head of a chain is the first link that isn't done.
        {"objective_states {objective_i_d: 's/c' num_completed_steps: 1}"
         "objective_states {objective_i_d: 's/c#2' is_claimable: true}",
         "i/on act 0/5, s/c act 1/4, s/c#1 com 0/0, s/c#2 cla 0/0, s/c#3 act 0/0, s/c#4 ina 0/0"},
        {"objective_states {objective_i_d: 's/c' num_completed_steps: 4}"
         "objective_states {objective_i_d: 's/c#1' is_claimable: true}",
         "i/on act 0/5, s/c act 4/4, s/c#1 cla 0/0, s/c#2 com 0/0, s/c#3 com 0/0, s/c#4 com 0/0"},
        {"objective_states {objective_i_d: 's/u'}"
         "objective_states {objective_i_d: 's/u#2' is_complete: true}",
         "i/on act 0/5, s/u act 0/0, s/u#1 act 0/0, s/u#2 com 0/0"},
        // Links whose parent has no state stay hidden.
        {"objective_states {objective_i_d: 's/c#1' is_claimable: true}", "i/on act 0/5"},
    };
    for (const auto& [server, seen] : cases) {
        Answer(server);
        Login();  // states that the server no longer sends are discarded
        EXPECT_EQ(Seen(), seen) << server;
    }
    // The same with pushes, the last of which deletes objectives.
    Answer("");
    Login();
    // The text of a case lists the fields of an update, so it parses both as a push and, within
    // "update {}", as a reply. Both ways must lead to the same list.
    Push<ObjectivesUpdate>(cases[3].Server);
    EXPECT_EQ(Seen(), cases[3].Seen);
    // Deleting the parent hides its four links too, though they aren't named. 'i/on' disappears as
    // well, whereas a mere lack of state would have left it visible, and the unknown id is
    // ignored.
    Push<DeletedObjectives>("objective_i_ds: ['s/c', 'i/on', 'nobody']");
    EXPECT_EQ(Seen(), "");
    // A deletion concerns what the player has. The links are still known from the assets.
    EXPECT_EQ(objectives.GetSubObjectives("s/c").size(), 4U);
}

TEST_F(ObjectivesManagerTest, AcceptsACategoryThatLoadsAfterItsObjectives) {
    PutObjective("category: 'i' name: 'on' active: true");
    Answer("");
    PutCategory("other");
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "");
    // The objective was hidden for want of its category. Loading that is enough to show it, with
    // no further login or reply from the server.
    PutCategory("i", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "i/on act 0/0");
}

TEST_F(ObjectivesManagerTest, RefreshesAtTheTimesThatTheServerSets) {
    PutCategory("daily");
    PutObjective("category: 'daily' name: 'win'");
    client.LoadAssets();
    const base::UtcTime start = base::Clock::Now();
    Answer("objective_states {objective_i_d: 'daily/win' expires_at {seconds: " +
           std::to_string((start + 10min).UnixSeconds()) + "}}");
    int issues = 0;
    base::Ticks next = 1h;
    bool fails = false;
    // The handler reads next and fails by reference, so the loop below can change the outcome of
    // each call shortly before it happens.
    client.Server.Handle(ObjectivesServiceMethods::IssueObjectives,
                         [&](const auto&, localserver::Call&) {
                             ++issues;
                             if (fails) throw localserver::BadRequest("not now");
                             IssueObjectivesResponse reply;
                             auto& category = *reply.add_categories();
                             category.set_name("daily");
                             *category.mutable_next_issue_at() = base::ToTimestamp(start + next);
                             return reply;
                         });
    Login();
    // Drops the request made at login, so that what remains are the requests caused by the expiry.
    asked.clear();
    EXPECT_EQ(objectives.Categories()[0]->NextRefreshAt, start + 1h);

    client.Clock.Advance(10min);
    Settle();
    EXPECT_TRUE(asked.empty());  // the client waits 2 s longer than that
    client.Clock.Advance(2s);
    Settle();
    EXPECT_EQ(asked, std::vector<std::string>{"daily/win"});

    // Each row sets the moment of a call and its outcome, and the outcome decides the moment in
    // the next row. The failure at 1h leads to a retry at 1h 1min. That names 1h, which has
    // passed, so another call follows at 1h 2min, and this one names 3h.
    struct {
        base::Ticks Until;
        base::Ticks Next;
        bool Fails;
    } const cases[] = {{1h, 1h, true},           // the call fails
                       {1h + 1min, 1h, false},   // the next one names a time that has passed
                       {1h + 2min, 3h, false}};  // the last one names a future time
    for (const auto& [until, named, failing] : cases) {
        const int before = issues;
        next = named;
        fails = failing;
        // Stops one second short of the expected call to prove that it doesn't come early. In the
        // first round the clock stands at 10min 2s, so it advances by 49min 57s; in the later
        // rounds by 59 s.
        client.Clock.Advance(start + until - 1s - base::Clock::Now());
        Settle();
        EXPECT_EQ(issues, before);
        client.Clock.Advance(1s);
        Settle();
        EXPECT_EQ(issues, before + 1);
    }
    EXPECT_EQ(objectives.Categories()[0]->NextRefreshAt, start + 3h);
}

TEST_F(ObjectivesManagerTest, ALogoutClearsThePlayersObjectives) {
    PutCategory("i", "activation {mode: ACTIVATION_MODE_IMMEDIATE}");
    PutObjective("category: 'i' name: 'on' active: true num_steps: 2");
    client.LoadAssets();
    Answer("objective_states {objective_i_d: 'i/on' num_completed_steps: 2 is_claimable: true}");
    Login();
    EXPECT_TRUE(objectives.HasPendingNotifications());
    EXPECT_EQ(Seen(), "i/on cla 2/2");

    // Keeps the claim unanswered across the logout. The handler is replaced before the answer is
    // released, so the claim ends with an empty reply that belongs to a player who has left.
    const auto answer = client.Server.HoldNext(ObjectivesServiceMethods::ClaimObjectives);
    const auto claim = objectives.ClaimAll();
    objectives.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(objectives.HasPendingNotifications());
    EXPECT_FALSE(objectives.CanClaimAll());
    EXPECT_FALSE(objectives.IsReady());
    client.Server.Handle(ObjectivesServiceMethods::ClaimObjectives,
                         [](const auto&, localserver::Call&) { return ClaimObjectivesResponse(); });
    answer();
    claim.Get();
    EXPECT_EQ(Seen(), "");
    // An empty reply says that claiming all isn't restricted. That the value is still true shows
    // that the late reply wasn't applied, even though the claim's task finished normally.
    EXPECT_TRUE(objectives.IsClaimAllRestricted());
}

TEST_F(ObjectivesManagerTest, ASubscriberMayLogOutDuringANotification) {
    PutCategory("i");
    PutObjective("category: 'i' name: 'on'");
    client.LoadAssets();
    Answer("objective_states {objective_i_d: 'i/on' is_claimable: true}");
    // Logs out in the middle of the manager's handling of the login reply. The check for an empty
    // list matters because logging out publishes an empty list itself, which would call this again
    // without end.
    const auto logout = objectives.ObjectivesAsObservable().Subscribe([this](const auto& seen) {
        if (!seen.empty()) objectives.OnLogout().Get();
    });
    Login();
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(objectives.CanClaimAll());
    EXPECT_FALSE(objectives.IsReady());
    EXPECT_FALSE(objectives.HasPendingNotifications());
    // The reply being handled says that nothing is restricted, so this fails if its handling
    // carries on after the logout.
    EXPECT_TRUE(objectives.IsClaimAllRestricted());
}

TEST_F(ObjectivesManagerTest, ANewNumberOfStepsIsPublished) {
    PutCategory("i");
    PutObjective("category: 'i' name: 'on' num_steps: 5");
    client.LoadAssets();
    Answer("objective_states {objective_i_d: 'i/on' num_steps: 5}");
    Login();
    int told = 0;
    const auto sub = objectives.TryGetObjective("i/on")->Changed().Subscribe(
        [&](const ObjectivePtr& objective) { told = objective->NumSteps(); });
    // Only the total differs from the state before, and that alone has to notify those who watch
    // the objective.
    Push<ObjectivesUpdate>("objective_states {objective_i_d: 'i/on' num_steps: 8}");
    EXPECT_EQ(told, 8);
}

// A small application state for the store test. Objectives and ObjectiveCategories are each given
// a pointer to their member, which tells them which part of the state is theirs.
struct State {
    platform::EntityState<std::string, ObjectiveWithState> Objectives;
    platform::EntityState<std::string, Category> Categories;
};

TEST_F(ObjectivesManagerTest, AStoreSelectsByTagAndCategory) {
    const Objectives<State> objectivesOf(&State::Objectives);
    const ObjectiveCategories<State> categoriesOf(&State::Categories);
    platform::ReduxStore<State> store(platform::Reducers::CombineReducers(
        objectivesOf.CreateReducers(), categoriesOf.CreateReducers()));
    // The manager's lists flow into the store through these registrations. They are made before
    // assets are loaded, so the later changes must reach the store by themselves.
    [[maybe_unused]] const auto subs = {
        objectivesOf.RegisterForAddAll(store, objectives.ObjectivesAsObservable()),
        categoriesOf.RegisterForAddAll(store, objectives.CategoriesAsObservable())};
    std::string seen;
    const auto sub =
        objectivesOf
            .GetObjectivesForCategory(
                store, categoriesOf.GetCategoriesForTag(store, "home").Select([](const auto& all) {
                    return all.empty() ? nullptr : all.front();
                }))
            .Subscribe([&seen](const auto& all) { seen = Dump(all); });
    EXPECT_EQ(seen, "");
    for (const char* name : {"a", "b"}) {
        // Only 'b' has the tag that is selected. Both objectives are visible to the manager, so
        // seeing just 'b/x' proves that the selection works.
        PutCategory(name, std::string("activation {mode: ACTIVATION_MODE_IMMEDIATE} tags: '") +
                              (*name == 'b' ? "home'" : "away'"));
        PutObjective("active: true name: 'x' category: '" + std::string(name) + "'");
    }
    client.LoadAssets();
    Answer("");
    Login();
    // A store notifies its observers one frame later.
    WaitFor([&] { return seen == "b/x act 0/0"; });
}

TEST_F(ObjectivesManagerTest, EntriesUseThePresentationOfTheirObjective) {
    PutCategory("i");
    PutObjective("category: 'i' name: 'plain' presentable {name_localized {translated: 'Win'}}");
    PutObjective("category: 'i' name: 'own' presentable {icon: 'cup'}");
    client.LoadAssets();
    // Returns the icon and the title with a space between them, or "none" if the manager has no
    // presentation for the entry.
    const auto look = [&](const std::string& type, const std::string& id) -> std::string {
        const auto shown =
            objectives
                .TryGetPresentationEntry(std::make_shared<SimpleBrokerageEntry>(type, id, 1), 1)
                .Get();
        return shown ? shown->at(0)->Icon + " " + shown->at(0)->Title : "none";
    };
    // 'plain' sets no icon and gets the default one. 'own' has an icon but no title, so its text
    // ends with the space.
    EXPECT_EQ(look("obj", "i/plain"), "icon_hs_objectives Win");
    EXPECT_EQ(look("obj", "i/own"), "cup ");
    EXPECT_EQ(look("obj", "i/unknown"), "none");
    EXPECT_EQ(look("objc", "i/own"), "none");
    objectives.ShowObjectiveCompletePresentable = true;
    EXPECT_TRUE(look("objc", "").starts_with("icon-mission-state-completed "));
}

}  // namespace
}  // namespace economy::objectives
