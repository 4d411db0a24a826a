/*
 * Runs the screen against a local server and checks the requests it sends, the pinned row, changes
 * of configuration, the reward labels and its pictures. `LeaderboardsScreenTest` logs in and
 * provides the score, and its `Open` shows the screen with this client in the store.
 * `ThirtyPlayersTest` replaces the server's answer to `GetScores` with its own, which logs
 * requests in `Asked` and can refuse or return no neighbours. After each action, tests let
 * requests settle and the screen run before they look at the result.
 */
#include "screens/leaderboards/LeaderboardsScreen.h"

#include <atomic>

#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "events/services/leaderboards/game/v1/leaderboards.methods.h"
#include "localserver/LeaderboardsService.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace ui {
namespace {

using events::assets::leaderboards::common::RewardTable;
using namespace events::services::leaderboards::game::v1;
using platform::PlayerProfileManager;
using pursuits::LeaderboardsManager;

/// Uses the game's own leaderboards. The player has a score of 700 in "harbour-cup".
class LeaderboardsScreenTest : public HeroCatalogTest {
protected:
    LeaderboardsScreenTest()
        : HeroCatalogTest({platform::CreateManager<PlayerProfileManager>,
                           platform::CreateManager<LeaderboardsManager>},
                          {"leaderboards", "server-players"}) {
        client.Server.Get<localserver::LeaderboardsService>();
        Login();
        // Both managers complete their login before the score is given and before a test opens the
        // screen.
        client.Get<PlayerProfileManager>().OnLogin().Get();
        client.Get<LeaderboardsManager>().OnLogin().Get();
        Give("score", "harbour-cup", 700);
        Settle();
    }

    /// Each `TestScreens` has its own store, which needs the client.
    LeaderboardsScreen& Open(TestScreens& player, std::optional<RewardsMode> rewards = {}) {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        auto& screen = player.Show<LeaderboardsScreen>(
            std::make_shared<LeaderboardsScreenData>("harbour-cup", rewards));
        // The answers have to be in first. The time that runs afterwards lets the list lay out its
        // rows, scroll and slide them in.
        Settle();
        player.Run(1);
        return screen;
    }
};

TEST(LeaderboardEntryData, ShowsTheDisplayNameIfThePlayerHasOne) {
    using zek::assets::profile::common::PlayerProfile;
    PlayerProfile profile;
    auto& details = *profile.mutable_details()->mutable_fields();
    // Each call copies the profile as it is at that moment, so changes made through `details`
    // between calls show in the next name.
    const auto name = [&profile] {
        const pursuits::ScoreWithPlayer line{
            "ann", std::make_shared<const events::assets::leaderboards::common::Score>(),
            base::Constant(std::make_shared<const PlayerProfile>(profile))};
        // The leaderboard can stay empty, since the name depends on the profile alone. Reading the
        // name right after construction works because the constant profile is delivered during the
        // subscription.
        return LeaderboardEntryData(line, {}, false).DisplayName();
    };
    details["name"].set_string_value("Ann");
    details["tag"].set_string_value("#0042");
    // The tag is set as well but doesn't appear in the name.
    EXPECT_EQ(name(), "Ann");
    details["displayName"].set_string_value("Annie");
    // "name" is still "Ann" here, so this shows that "displayName" takes precedence.
    EXPECT_EQ(name(), "Annie");
}

/// A server with thirty players, of whom "me" ranks twentieth. It never sends the player's own
/// score separately.
class ThirtyPlayersTest : public LeaderboardsScreenTest {
protected:
    ThirtyPlayersTest() {
        client.Server.Handle(LeaderboardsServiceMethods::GetScores,
                             [this](const GetScoresRequest& request, localserver::Player&) {
                                 return GetScores(request);
                             });
    }
    GetScoresResponse GetScores(const GetScoresRequest& request) {
        // Refused before it is logged, so `Asked` holds only requests for lists, and a row is
        // pinned only if a test sets one itself.
        if (request.type() == SCORES_TYPE_ME) throw localserver::BadRequest("not now");
        // Logged before the refusal below, so failed attempts count as well. A line consists of
        // the type and the limit, as in "SCORES_TYPE_TOP_N 100".
        Asked += ScoresType_Name(request.type()) + " " + std::to_string(request.limit()) + "\n";
        if (Refuses) throw localserver::BadRequest("not now");
        GetScoresResponse response;
        // Leaves the neighbours empty while other types still get their thirty scores, which is
        // the case that the fallback needs.
        if (IsAloneThere && request.type() == SCORES_TYPE_RANK_NEIGHBORS) return response;
        // Sends all thirty whatever the limit or type. Scores fall as ranks rise: the first has
        // 999 and "me", in twentieth place, has 980 at index 19.
        for (int rank = 1; rank <= 30; ++rank) {
            auto& score = *response.add_scores();
            score.set_entity_id(rank == 20 ? "me" : "player" + std::to_string(rank));
            score.set_rank(rank);
            score.set_score(1000 - rank);
        }
        return response;
    }
    // Taps a menu item by the name that `BuildSideMenu` gave it: "friends" finds
    // "leaderboards-screen__view-friends".
    void Choose(TestScreens& player, const std::string& view) {
        player.Tap(MustQ(*player.Screens->Root(), "leaderboards-screen__view-" + view));
        Settle();
        player.Run(0.5f);
    }

    std::atomic<bool> Refuses = false, IsAloneThere = false;
    std::string Asked;  ///< the requests that the screen has sent
};

TEST_F(ThirtyPlayersTest, SwitchingViewsLoadsTheirScoresAndRetriesAfterAFailure) {
    TestScreens player;
    auto& screen = Open(player);
    const auto& content = MustQ<FetchedContent>(screen);
    // The exchange also empties the log, so the next check sees only what was sent after opening.
    // The 100 is `TopNLimit`, the default of the view's data.
    EXPECT_EQ(std::exchange(Asked, ""), "SCORES_TYPE_TOP_N 100\n");
    EXPECT_EQ(content.State(), ContentState::Ready);
    // The view doesn't change, so this ends in `Retry`, which sends nothing because the content is
    // ready.
    Choose(player, "topn");
    EXPECT_EQ(Asked, "") << "the scores are already loaded";
    Refuses = true;
    Choose(player, "friends");
    EXPECT_EQ(content.State(), ContentState::Failed);
    Refuses = false;
    // The friends' view is active already, so this second request can only come from `Retry`. Both
    // requests have the limit 0, which `FetchScores` uses for friends.
    Choose(player, "friends");
    EXPECT_EQ(Asked, "SCORES_TYPE_FRIENDS 0\nSCORES_TYPE_FRIENDS 0\n");
    EXPECT_EQ(content.State(), ContentState::Ready);
}

TEST_F(ThirtyPlayersTest, FallsBackToTheTopPlayers) {
    TestScreens player;
    auto& view = MustQ<LeaderboardView>(Open(player));
    const auto data = std::make_shared<LeaderboardViewData>("harbour-cup", 0, 10);
    data->FallbackToTopNWithNoData = true;
    // Set before the data reaches the view, so the first request is for neighbours and not for the
    // top players.
    data->SetActiveView(LeaderboardViewType::AroundYou);
    IsAloneThere = true;
    // Discards the request that opening the screen has sent.
    Asked.clear();
    view.SetDataSource(data);
    player.Run(0.1f);
    Settle();
    // The fallback asks for 2 * 10 players after the neighbours came back empty.
    EXPECT_EQ(Asked, "SCORES_TYPE_RANK_NEIGHBORS 10\nSCORES_TYPE_TOP_N 20\n");
}

TEST_F(ThirtyPlayersTest, ThePlayersOwnEntryStaysVisible) {
    TestScreens player;
    auto& list = MustQ<LeaderboardList>(Open(player));
    events::assets::leaderboards::common::Score score;
    // The server refuses to send the player's own score, so the entry is set by hand. Its score is
    // a default one, as only its presence matters: the position comes from the row of "me" in the
    // list.
    list.SetSelfEntry(std::make_shared<LeaderboardEntryData>(
        pursuits::ScoreWithPlayer{"me", std::make_shared<const decltype(score)>(score), {}},
        client.Get<LeaderboardsManager>().ObserveLeaderboard("harbour-cup"), true));
    auto& lines = MustQ<toolkit::ScrollView>(list);
    // Runs the screen briefly, so that changes of scrolling and layout have reached
    // `PinSelfEntry`, and then returns whether the top and the bottom place are shown.
    const auto pinned = [&] {
        player.Run(0.2f);
        const auto isShown = [&](const char* name) {
            return MustQ(list, name).ResolvedStyle().Display == toolkit::Display::Flex;
        };
        return std::pair(isShown("leaderboard-list__self-top"),
                         isShown("leaderboard-list__self-bottom"));
    };
    // The list starts at its first row, and the twentieth lies below the visible ones.
    EXPECT_EQ(pinned(), std::pair(false, true));
    // Far enough down for the player's row to end above the visible range.
    lines.SetScrollOffset({0, 10000});
    EXPECT_EQ(pinned(), std::pair(true, false));
    // This view centres on the player, so the row itself is visible and neither copy is needed.
    Choose(player, "aroundyou");
    EXPECT_EQ(pinned(), std::pair(false, false));
    const float height = MustQ<ItemListView>(list).FixedItemHeight();
    // The row at index 19 spans 19 to 20 row heights, so its middle, at 19.5, must be in the
    // middle of the viewport.
    EXPECT_NEAR(lines.ScrollOffset().y + lines.Viewport().Layout().height / 2, 19.5f * height, 1);
}

TEST_F(LeaderboardsScreenTest, EntriesFollowTheLeaderboardsConfig) {
    TestScreens player;
    // The row is found once and kept. The changes below must therefore reach the existing entry
    // through its subscription, without the scores being fetched again.
    auto& line = MustQ<LeaderboardEntry>(MustQ<ItemListView>(Open(player)));
    const auto icon = [&] {
        return MustQ<AsyncImage>(line, "leaderboard-entry__score-icon").ImageKey();
    };
    EXPECT_EQ(icon(), "icon-crown");
    EXPECT_TRUE(line.DataSourceOfType()->HasSecondary());
    // The new configuration names an icon but no secondary value, so the icon must change and
    // `HasSecondary` must become false.
    client.Assets.Put("leaderboards", "harbour-cup",
                      platform::Parse<LeaderboardsManager::Leaderboard>(
                          "id: 'harbour-cup' presentable {icon: 'icon-skull'}"));
    client.LoadAssets();
    player.Run(0.1f);
    EXPECT_EQ(icon(), "icon-skull");
    EXPECT_FALSE(line.DataSourceOfType()->HasSecondary());
}

TEST_F(LeaderboardsScreenTest, RewardsShowTheirConditionAndWhetherItIsMet) {
    // The percentiles and milestones are out of order in this table. The labels expected below are
    // in ascending order, so they also check that `BuildCards` sorts them.
    const auto table = std::make_shared<const RewardTable>(platform::Parse<RewardTable>(
        "entries {from_rank: 1 to_rank: 1} entries {from_rank: 2 to_rank: 1000} "
        "percentiles {top_percent: 10} percentiles {top_percent: 0.5} "
        "milestones {score_threshold: 5000} milestones {score_threshold: 1000} "
        "milestones {score_threshold: 2000}"));
    const auto text = [&](RewardsMode mode, double score) {
        std::string labels;
        for (const auto& card : RankedRewardsView::BuildCards(table, mode, score)) {
            labels += card->RankLabel() + (card->IsReached() ? " reached, " : ", ");
        }
        return labels;
    };
    // Cards for ranks and percentiles never count as reached here, although a score is passed.
    // Percentiles follow the ranks.
    EXPECT_EQ(text(RewardsMode::Ranks, 2000), "RANK 1, RANKS 2-1,000, TOP 0.5%, TOP 10%, ");
    // A score equal to the threshold counts: 2,000 is reached with exactly 2000.
    EXPECT_EQ(text(RewardsMode::Milestones, 2000),
              "1,000 PTS reached, 2,000 PTS reached, 5,000 PTS, ");

    LeaderboardMilestonesPanelData panel("", 0, {});
    // The panel names the next milestone that isn't reached yet. 1500.9 is cut to 1,500 and not
    // rounded up, 2000 already aims at 5,000, and at 5000 no target is left, so a single number
    // remains.
    const std::pair<double, const char*> cases[] = {
        {0, "0 / 1,000"}, {1500.9, "1,500 / 2,000"}, {2000, "2,000 / 5,000"}, {5000, "5,000"}};
    for (const auto& [score, expected] : cases) {
        // The same panel takes all the cases in turn, so each call must replace what the one
        // before has set.
        panel.Apply(table, score);
        EXPECT_EQ(panel.Milestone->ProgressText(), expected);
    }
    // Without a table, the milestones of the previous calls must be gone.
    panel.Apply(nullptr, 0);
    EXPECT_FALSE(panel.HasMilestones());
}

// Opens the screen once for each area of content: scores, ranks and milestones. The name of the
// case is also the last part of the picture's path.
TEST_F(LeaderboardsScreenTest, MatchesItsPictures) {
    const std::pair<const char*, std::optional<RewardsMode>> cases[] = {
        {"Scores", {}}, {"Ranks", RewardsMode::Ranks}, {"Milestones", RewardsMode::Milestones}};
    for (const auto& [name, rewards] : cases) {
        EXPECT_TRUE(
            LooksInEachShape(std::string("screens/leaderboards/testing/") + name, [&](float width) {
                // Each width gets its own `TestScreens`, so no state carries over from one picture
                // to the next. The output is offscreen, from where `ReadScreen` takes the picture.
                TestScreens player({}, TestScreens::Outputs::Offscreen, width);
                const auto ground = std::make_shared<AsyncImage>();
                ground->AddClass("layer");
                ground->AddClass("background");
                ground->SetImageKey("screen_bg_01");
                // Inserted as the first child, so the screen is drawn over the background.
                player.Screens->Root()->Insert(0, ground);
                Open(player, rewards);
                return player.Test.Application.ReadScreen();
            }));
    }
}

}  // namespace
}  // namespace ui
