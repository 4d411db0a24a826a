/*
 * Checks leaderboards from the payout lookup up to the manager, which runs against a local server
 * inside a test client. The fixture stores two rival players and a leaderboard "cup" on that
 * server. The tests then give scores, push notifications or hold answers, and compare what
 * observers and listings show as short strings. Pushes and answers arrive asynchronously, so a
 * test waits for a state or lets everything settle before it checks. Most of the timing cases
 * concern a reply that arrives after a newer score or after a logout.
 */
#include "pursuits/leaderboards/LeaderboardsManager.h"

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "events/services/leaderboards/game/v1/leaderboards.methods.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/PackConfig.h"
#include "localserver/scores.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "pursuits/leaderboards/GameStatsManager.h"
#include "trov/assets/trials/client/trials.pb.h"
#include "zek/services/profile/game/v1/playerprofile.methods.h"

namespace pursuits {
namespace {

using namespace events::assets::leaderboards::common;
using namespace events::services::leaderboards::game::v1;
using namespace std::chrono_literals;
using namespace zek::services::profile::game::v1;
using localserver::SavedScores;
using platform::Parse;

// Entries are tried before percentiles, and in each list the first match wins. Rank 3 fits both
// entries but gets 1-3, and rank 4 of 4 gets 3-5 although it is also the last 100 percent.
TEST(LeaderboardPayouts, UseTheFirstMatchingEntry) {
    const auto table = std::make_shared<const RewardTable>(
        Parse<RewardTable>("entries {from_rank: 1 to_rank: 3} entries {from_rank: 3 to_rank: 5} "
                           "percentiles {top_percent: 1} percentiles {top_percent: 5}"));
    // Percentile limits are inclusive: 10 of 1000 is exactly 1 percent, 11 is 1.1 percent and
    // falls to the next tier, and 51 is 5.1 percent and gets nothing. A rank below 1 has no
    // payout. Neither has a total of 0, even for rank 1, which an entry would cover.
    const std::tuple<int64_t, int64_t, const char*> cases[] = {
        {3, 1000, "ranks 1-3"}, {4, 4, "ranks 3-5"}, {10, 1000, "top 1"},
        {11, 1000, "top 5"},    {50, 1000, "top 5"}, {51, 1000, "none"},
        {0, 1000, "none"},      {1, 0, "none"},      {-1, 10, "none"}};
    for (const auto& [rank, total, expected] : cases) {
        const auto payout = LeaderboardPayouts::FindPayout(table, rank, total);
        std::string text = "none";
        if (payout && payout->Kind() == LeaderboardPayoutKind::Percentile) {
            text = "top " + base::FormatOne(*payout->TierTopPercent());
        } else if (payout) {
            text = base::CompositeFormat("ranks {0}-{1}", payout->Entry->from_rank(),
                                         payout->Entry->to_rank());
        }
        EXPECT_EQ(text, expected) << rank << " of " << total;
    }
    // Without a table there is no payout, and the lookup must not fail.
    EXPECT_FALSE(LeaderboardPayouts::FindPayout(nullptr, 1, 1));
    EXPECT_EQ(LeaderboardPayouts::TopPercent(1, 200), 0.5);
}

/// Players open a leaderboard from the page of its game mode or trial.
TEST(Leaderboards, OfTheGameBelongToAGameModeOrATrial) {
    const base::TestFolder folder;
    localserver::PackConfig("content", folder.Path());
    platform::TestPlatform game;
    game.Assets.Load(folder.Path() / "server/config");
    // Collects the ids that modes and trials refer to. A leaderboard whose id is absent here could
    // not be opened from either page.
    std::set<std::string> opened;
    for (const auto& [id, mode] :
         game.Assets.All<multiplayer::assets::matchmaking::common::GameMode>()) {
        opened.insert(mode->leaderboard_id());
    }
    for (const auto& [id, trial] : game.Assets.All<trov::assets::trials::client::Trial>()) {
        opened.insert(trial->leaderboard_id());
    }
    const auto leaderboards = game.Assets.All<LeaderboardsManager::Leaderboard>();
    // Without this check the loop below would pass when no leaderboards were loaded at all.
    EXPECT_FALSE(leaderboards.empty());
    for (const auto& [id, leaderboard] : leaderboards) EXPECT_TRUE(opened.contains(id)) << id;
}

// Ann has 10 points and Bob 30, so a test can place its own player below, between or above them by
// choosing a score. The payout table is left to each test, because some need the time before it
// exists.
class LeaderboardsManagerTest : public economy::EconomyTest {
protected:
    LeaderboardsManagerTest()
        : EconomyTest({platform::CreateManager<platform::PlayerProfileManager>,
                       platform::CreateManager<LeaderboardsManager>,
                       platform::CreateManager<GameStatsManager>}) {
        client.Server.Get<localserver::LeaderboardsService>();
        client.Assets.Put("leaderboards", "cup",
                          Parse<LeaderboardsManager::Leaderboard>(
                              "id: 'cup' payout_id: 'payout' presentable {icon: 'crown'}"));
        for (const auto& [id, score] : {std::pair("ann", 10), std::pair("bob", 30)}) {
            client.Assets.Put(
                "server-players", id,
                Parse<SavedScores>("scores {key: 'cup' value {count: 1 value: " +
                                   std::to_string(score) + "}} stats {key: 'won' value: 3}"));
            client.Assets.Put("server-players", id, zek::assets::profile::common::PlayerProfile());
        }
    }
    // Replaces the whole table under the same id, so a test that wants to keep earlier rows has to
    // pass them again.
    void PutPayout(const std::string& text) {
        client.Assets.Put("leaderboards", "payout", Parse<RewardTable>("id: 'payout' " + text));
        client.LoadAssets();
    }
    void Login() {
        EconomyTest::Login();
        boards.OnLogin().Get();
    }
    // Adds to the score instead of setting it: 20 followed by 15 makes 35.
    void Score(double value) { Give("score", "cup", value); }

    /// Writes the player's latest score to `score`: "-" if there is none, "?" until it is known.
    base::Subscription Follow(std::string& score) {
        // The callback writes to the caller's string, so the string must outlive the subscription.
        // Tests declare it first for that reason.
        score = "?";
        return boards.ObserveScore("cup", 0).Subscribe([&score](const ScorePtr& latest) {
            score = latest ? base::FormatOne(latest->score()) : "-";
        });
    }
    // Lists each line as rank, player and score, such as "1.bob 30 ". The limit is part of the
    // request, so different limits are cached separately.
    std::string Top(int32_t limit = 10) {
        std::string text;
        for (const auto& line : boards.GetScores("cup", SCORES_TYPE_TOP_N, 0, limit, 0).Get()) {
            text += base::CompositeFormat("{0}.{1} {2} ", line.Score->rank(), line.PlayerId,
                                          line.Score->score());
        }
        return text;
    }

    LeaderboardsManager& boards = client.Get<LeaderboardsManager>();
};

// Follows one player from no score, through a percentile, to a fixed rank, with both observers
// subscribed the whole time.
TEST_F(LeaderboardsManagerTest, ScoresAndPayoutsFollowTheServer) {
    PutPayout("entries {from_rank: 1 to_rank: 1} percentiles {top_percent: 100}");
    Login();
    std::string score, payout;
    base::DisposableCollection subs;
    subs.Add(Follow(score));
    subs.Add(boards.ObservePayout("cup").Subscribe([&](const auto& latest) {
        payout = !latest ? "none" : latest->Tier ? "tier" : "rank";
    }));
    // Score and payout may arrive in either order, so the wait is for the combination of both.
    WaitFor([&] { return score + payout == "-none"; });
    EXPECT_EQ(Top(), "1.bob 30 2.ann 10 ");
    EXPECT_TRUE(boards.GetScores("cup", SCORES_TYPE_ME, 0, 0, 0).Get().empty());

    Score(20);
    // With 20 points the player is second of three. The entry covers rank 1 only, so the 100
    // percent tier applies.
    WaitFor([&] { return score + payout == "20tier"; });
    EXPECT_EQ(Top(), "1.bob 30 2.me 20 3.ann 10 ");
    Score(15);
    // 20 + 15 = 35 beats Bob's 30. Rank 1 matches the entry, which goes before the tier.
    WaitFor([&] { return score + payout == "35rank"; });

    const auto entry = std::make_shared<economy::SimpleBrokerageEntry>("score", "cup", 1);
    EXPECT_EQ(boards.GetBalance(*entry)->Balance, 35);
    // A score can be shown as a balance but not spent, even though 35 would cover the cost of 1.
    EXPECT_FALSE(boards.CanTake(*entry).CanTake);
    EXPECT_EQ(boards.TryGetPresentationEntry(entry, 5).Get()->at(0)->Icon, "crown");
}

// The handler puts the number of the call into rank and score, so each line reveals which request
// it came from.
TEST_F(LeaderboardsManagerTest, CachesResponsesUntilTheyExpire) {
    Login();
    int calls = 0;
    client.Server.Handle(LeaderboardsServiceMethods::GetScores,
                         [&](const GetScoresRequest& request, localserver::Player& player) {
                             ++calls;
                             GetScoresResponse reply;
                             auto& score = *reply.add_scores();
                             score.set_entity_id(player.Id());
                             score.set_rank(calls);
                             // Adding the limit times 100 tells requests of different sizes apart:
                             // call 2 with limit 2 gives 202. A request for the player's own score
                             // has limit 0 and gives just the number of the call.
                             score.set_score(request.limit() * 100 + calls);
                             *reply.mutable_expires() = base::ToTimestamp(base::Clock::Now() + 10s);
                             return reply;
                         });
    // Both listings with limit 1 show call 1, so one of them came from the cache. Limit 2 needs a
    // request of its own.
    EXPECT_EQ(Top(1) + Top(1) + Top(2), "1.me 101 1.me 101 2.me 202 ");
    // The player's own score is newer than the listing and replaces the one there. Ranks stay the
    // same.
    boards.GetScores("cup", SCORES_TYPE_ME, 0, 0, 0).Get();
    // The listing is still the one from call 1, with rank 1, but its score comes from call 3.
    EXPECT_EQ(Top(1), "1.me 3 ");
    client.Clock.Advance(11s);
    // After 11 seconds the listing with its 10 seconds is too old. Call 4 is newer than the own
    // score from call 3, so its score stays as it is.
    EXPECT_EQ(Top(1), "4.me 104 ");
}

// A request consists of the scores and then the profiles of their players. This test changes the
// score between the two steps.
TEST_F(LeaderboardsManagerTest, FetchesAScoreAgainThatChangesMeanwhile) {
    Login();
    Score(1);
    Settle();
    // The score changes while the player's profile is requested.
    bool isAsked = false;
    std::function<void()> answer;
    client.Server.Handle(ProfileServiceMethods::Lookup, [&](const auto&, localserver::Call& call) {
        // Only the first lookup is held. The repeated request makes another one, which has to be
        // answered at once.
        if (!answer) {
            answer = call.Hold();
            // The flag is set on the main thread, after the held answer has been stored, so the
            // test can use the answer as soon as it sees the flag.
            base::MainThread::Post([&] { isAsked = true; });
        }
        return LookupResponse();
    });
    std::string score;
    const auto sub = Follow(score);
    WaitFor([&] { return isAsked; });
    bool isPushed = false;
    const auto push = client.Get<platform::NotificationsManager>()
                          .ObserveNotification<ScoreUpdatedNotification>()
                          .ObserveOnMainThread()
                          .Subscribe([&] { isPushed = true; });
    Score(1);
    // The lookup may go on only when the push has arrived. Otherwise the request would finish
    // before it could notice the change.
    WaitFor([&] { return isPushed; });
    answer();
    WaitFor([&] { return score != "?"; });
    // The first value that the observer gets is already 2. The outdated 1 is never published.
    EXPECT_EQ(score, "2");
}

// A milestone can be reached before its table is loaded. It is then kept back until a table has a
// row for its threshold.
TEST_F(LeaderboardsManagerTest, PublishesMilestonesOnceTheirRewardsAreKnown) {
    std::string reached;
    const auto sub =
        boards.MilestonesReachedAsObservable().Subscribe([&](const MilestoneReachedPtr& milestone) {
            reached += std::to_string(milestone->ScoreThreshold) + ":" +
                       milestone->Rewards()->BrokerageEntries().at(0)->ID() + " ";
        });
    const auto push = [&](const char* thresholds) {
        client.Pushes.Push(Parse<MilestonesReachedNotification>(
            "leaderboard_id: 'cup' score_thresholds: " + std::string(thresholds)));
        Settle();
    };
    const std::string coin = "milestones {score_threshold: 5 rewards {entries {i_d: 'coin'}}} ";
    const std::string gem = "milestones {score_threshold: 7 rewards {entries {i_d: 'gem'}}} ";
    Login();
    push("[5, 7]");
    // Nothing is known about 5 or 7 yet, so both wait.
    EXPECT_EQ(reached, "");
    PutPayout(coin);
    // The table has a row for 5 only, so 7 goes on waiting.
    EXPECT_EQ(reached, "5:coin ");
    PutPayout(coin + gem);
    // Only 7 is new. Loading the row for 5 again doesn't repeat a milestone that was already
    // published.
    EXPECT_EQ(reached, "5:coin 7:gem ");
    push("[7, 5, 6]");
    // Known milestones are published at once, in the order of the push. 6 has no row and waits.
    EXPECT_EQ(reached, "5:coin 7:gem 7:gem 5:coin ");
    boards.OnLogout().Get();
    // This row would have released the waiting 6, but the logout has dropped it.
    PutPayout("milestones {score_threshold: 6 rewards {entries {i_d: 'gem'}}}");
    EXPECT_EQ(reached, "5:coin 7:gem 7:gem 5:coin ") << "belongs to the previous player";
}

// Keeps a request of the first player open over a logout and the login of another, and answers it
// only then.
TEST_F(LeaderboardsManagerTest, ALogoutClearsThePlayersScores) {
    Login();
    Score(5);
    std::string score;
    const auto sub = Follow(score);
    WaitFor([&] { return score == "5"; });
    Settle();  // the push about that score can still cause a request
    // Makes the known score too old, so that the next call needs a request that can be held.
    client.Clock.Advance(2min);
    const auto answer = client.Server.HoldNext(LeaderboardsServiceMethods::GetScores);
    const auto mine = boards.GetScores("cup", SCORES_TYPE_ME, 0, 0, 0);
    boards.OnLogout().Get();
    EXPECT_EQ(score, "-");
    client.PlayAs("other");
    boards.OnLogin().Get();
    answer();
    // The caller gets an error instead of scores, although somebody is logged in again by then.
    EXPECT_THROW(mine.Get(), base::CancelledError);
    Settle();
    // The late answer must not reach observers, who would take it for the score of the new player.
    EXPECT_EQ(score, "-");
}

// "lost" was never stored for Ann. It is left out of the result instead of being reported as 0.
TEST_F(LeaderboardsManagerTest, ReturnsOnlyStatisticsThatTheServerKnows) {
    const auto stats = client.Get<GameStatsManager>().GetStatsForPlayer("ann", {"won", "lost"});
    EXPECT_EQ(stats.Get(), (std::map<std::string, double>{{"won", 3}}));
}

}  // namespace
}  // namespace pursuits
