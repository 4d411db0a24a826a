#include "screens/leaderboards/LeaderboardsScreen.h"

#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "events/services/leaderboards/game/v1/leaderboards.methods.h"
#include "localserver/LeaderboardsService.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

using platform::PlayerProfileManager;
using pursuits::LeaderboardsManager;

/// The program's own leaderboards, on which the player has 700 points.
class LeaderboardsScreenTest : public HeroCatalogTest {
protected:
    LeaderboardsScreenTest()
        : HeroCatalogTest({platform::CreateManager<PlayerProfileManager>,
                           platform::CreateManager<LeaderboardsManager>},
                          {"leaderboards", "server-players"}) {
        client.Server.Get<localserver::LeaderboardsService>();
        Login();
        client.Get<PlayerProfileManager>().OnLogin().Get();
        client.Get<LeaderboardsManager>().OnLogin().Get();
        Give("score", "harbour-cup", 700);
        Settle();
    }

    /// Each player has an interface of his own.
    LeaderboardsScreen& Open(TestScreens& player, std::optional<RewardsMode> rewards = {}) {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        auto& screen = player.Show<LeaderboardsScreen>(
            std::make_shared<LeaderboardsScreenData>("harbour-cup", rewards));
        Settle();
        player.Run(1);
        return screen;
    }
};

TEST_F(LeaderboardsScreenTest, LooksAsItShould) {
    const std::pair<const char*, std::optional<RewardsMode>> cases[] = {
        {"Scores", {}}, {"Ranks", RewardsMode::Ranks}, {"Milestones", RewardsMode::Milestones}};
    for (const auto& [name, rewards] : cases) {
        EXPECT_TRUE(
            LooksInEachShape(std::string("screens/leaderboards/testing/") + name, [&](float width) {
                TestScreens player({}, TestScreens::Outputs::Offscreen, width);
                const auto ground = std::make_shared<AsyncImage>();
                ground->AddClass("layer");
                ground->AddClass("background");
                ground->SetImageKey("screen_bg_01");
                player.Screens->Root()->Insert(0, ground);
                Open(player, rewards);
                return player.Test.Application.ReadScreen();
            }));
    }
}

}  // namespace
}  // namespace ui
