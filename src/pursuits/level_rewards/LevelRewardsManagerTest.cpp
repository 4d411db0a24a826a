/*
 * Tests the player's level against a local server: how earned XP and granted levels arrive with
 * their rewards, when a new level refreshes the config, and how progress is calculated. The
 * fixture logs in through the economy first and then loads the level. Changes made on the server
 * reach the manager as pushes, so the tests wait for the expected text or let everything settle.
 */
#include "pursuits/level_rewards/LevelRewardsManager.h"

#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/BrokerageService.h"
#include "localserver/LevelRewardsService.h"
#include "player/assets/level_rewards/client/level_rewards.pb.h"
#include "player/services/level_rewards/common/v1/level_rewards.pb.h"
#include "player/services/level_rewards/game/v1/level_rewards.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace pursuits {
namespace {

using platform::Parse;
using player::assets::level_rewards::client::XpToLevel;
using player::services::level_rewards::common::v1::PlayerLevelInfo;

class LevelRewardsManagerTest : public economy::EconomyTest {
protected:
    LevelRewardsManagerTest() : EconomyTest({platform::CreateManager<LevelRewardsManager>}) {
        client.Server.Get<localserver::LevelRewardsService>();
    }
    void Login() {
        EconomyTest::Login();
        levels.OnLogin().Get();
    }
    /// Returns the level and the XP within it.
    std::string Seen() const {
        const auto level = levels.PlayerLevel();
        if (!level) return "none";
        return std::to_string(level->level()) + " " +
               std::to_string(level->x_p() - level->level_start_x_p()) + "/" +
               std::to_string(level->level_end_x_p() - level->level_start_x_p());
    }

    LevelRewardsManager& levels = client.Get<LevelRewardsManager>();
};

// Each new level gives 5 coins, so the number of coins shows how many levels were rewarded.
TEST_F(LevelRewardsManagerTest, LevelingUpGivesRewards) {
    PutResource("coin");
    client.Assets.Put(
        "level_rewards", "player",
        Parse<XpToLevel>("x_p {segments {end: 3 polynomial {d: 100}}} "
                         "rewards {entries {type: 'rss' i_d: 'coin' quantity: '5'}}"));
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "1 0/100");
    // Acts on the server's copy of the player. The rewards that earning returns have to be given
    // separately, or the coins would never arrive.
    const auto earn = [&](int32_t xp) {
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            auto& server = client.Server.Get<localserver::LevelRewardsService>();
            client.Server.Get<localserver::BrokerageService>().Give(player,
                                                                    server.Earn(player, xp));
        });
    };
    earn(60);
    WaitFor([&] { return Seen() == "1 60/100"; });
    earn(50);
    // 60 + 50 = 110 XP. The first level takes 100 of them, and 10 count towards the second, which
    // needs 200.
    WaitFor([&] { return Seen() == "2 10/200" && ResourceQuantity("coin") == 5; });
    Give("plu", "", 4);  // there are only three levels
    // Four more levels are granted, but only one is left. It is rewarded once, which makes 10
    // coins, and the last level has no range, hence 0/0.
    WaitFor([&] { return Seen() == "3 0/0" && ResourceQuantity("coin") == 10; });

    // A level that is a cost isn't taken from the player.
    economy::DebugTake(*client.Root,
                       zek::assets::brokerage::common::NewBrokerageEntry("plu", "", 3))
        .Get();
    // Gives a push that lowers the level time to arrive, so that the check below would notice it.
    Settle();
    EXPECT_EQ(Seen(), "3 0/0");

    const auto canTake = [&](const char* type, double quantity) {
        return levels.CanTake(economy::SimpleBrokerageEntry(type, "", quantity)).CanTake;
    };
    // At level 3 a minimum of 3 is met and 4 is not. Another type is refused whatever the level
    // is.
    EXPECT_TRUE(canTake("plu", 3) && !canTake("plu", 4) && !canTake("itm", 1));
    levels.OnLogout().Get();
    EXPECT_EQ(Seen(), "none");
    // Without a level only a cost of 0 can be met.
    EXPECT_TRUE(canTake("plu", 0) && !canTake("plu", 1));
}

// The config depends on the level with a value of 6, so going from 5 to 7 matters and staying on
// one side doesn't.
TEST_F(LevelRewardsManagerTest, ANewLevelRefreshesTheConfig) {
    WatchConfig("player.level", 6);
    // Fixes the level at login to 5, which gives the pushes a known level to start from.
    client.Server.Handle(
        player::services::level_rewards::game::v1::LevelRewardsServiceMethods::GetPlayerLevelInfo,
        [](const auto&, localserver::Call&) { return Parse<PlayerLevelInfo>("level: 5"); });
    Login();
    // The numbers are totals: the second push causes the only refresh. More XP at the same level
    // causes none, and level 0 is ignored.
    const std::pair<const char*, int> pushes[] = {
        {"level: 5 x_p: 10", 0}, {"level: 7", 1}, {"level: 7 x_p: 10", 1}, {"level: 0", 1}};
    for (const auto& [push, refreshes] : pushes) {
        client.Pushes.Push(Parse<PlayerLevelInfo>(push));
        Settle();
        EXPECT_EQ(ConfigRefreshes(refreshes), refreshes) << push;
    }
    EXPECT_EQ(levels.PlayerLevel()->level(), 7);
}

// Covers the middle of a level, its very end, and a level without a range, which counts as 0.
TEST(PlayerLevelInfo, CalculatesTheProgressOfTheLevel) {
    const std::pair<const char*, float> cases[] = {
        {"x_p: 150 level_start_x_p: 100 level_end_x_p: 200", 0.5F},
        {"x_p: 200 level_start_x_p: 100 level_end_x_p: 200", 1},
        {"x_p: 100 level_start_x_p: 100 level_end_x_p: 100", 0}};
    for (const auto& [level, expected] : cases) {
        EXPECT_EQ(PercentageComplete(Parse<PlayerLevelInfo>(level)), expected) << level;
    }
}

}  // namespace
}  // namespace pursuits
