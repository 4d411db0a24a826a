/*
 * Checks that the summary of a game mode pops up milestones one at a time, shows the right parts
 * for each availability, and shrinks the rewards to fit. Each test instantiates the GameInfo
 * document under the root of the screens, changes the mode or the sizes, and lets some time run
 * before it reads the result from the overlays or the resolved styles.
 */
#include "screens/pvp/GameInfo.h"

#include <gtest/gtest.h>

#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/testing/Parse.h"
#include "pursuits/leaderboards/LeaderboardPayouts.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

TEST(GameInfo, CyclesThroughTheMilestones) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    auto& store = GameUIManager::Instance().Store;
    const auto rewards =
        std::make_shared<const events::assets::leaderboards::common::RewardTableMilestone>(
            platform::Parse<events::assets::leaderboards::common::RewardTableMilestone>(
                "rewards {entries {type: 'itm' i_d: 'icon-chest' quantity: '1'}}"));
    // The milestone of another leaderboard stands between two of the followed one. It must neither
    // be shown nor keep the last one from being found.
    for (const char* const board : {"ladder", "another", "ladder"}) {
        store.Dispatch(EnqueueMilestoneReward(std::make_shared<const pursuits::MilestoneReached>(
            pursuits::MilestoneReached{board, 1, rewards})));
    }

    const auto info = test.Interface.Documents().Instantiate("GameInfo");
    screens.Root()->Add(info);
    const auto show = [&] {
        const auto mode =
            GameModeData::CreateFrom(std::make_shared<const GameModeData::GameMode>(), {});
        // Set before SetDataSource, because GameInfo starts to follow the leaderboard when it
        // receives the mode.
        mode->LeaderboardId = "ladder";
        info->Q<GameInfo>()->SetDataSource(mode);
        test.RunSeconds(1);
    };
    show();
    for (int shown = 0; shown < 2; ++shown) {
        test.RunSeconds(1);
        show();  // as if the modes had been fetched again
        // The end of another reward shows the same milestone.
        ShowMilestone(*std::ranges::find(store.State()->PendingMilestoneRewards, "ladder",
                                         &pursuits::MilestoneReached::LeaderboardId));
        EXPECT_EQ(screens.TopOfOverlayStackID(), "BrokerageScreen");
        // Still a single overlay, although the open milestone was passed to ShowMilestone a second
        // time.
        EXPECT_EQ(screens.OverlayScreens().size(), 1u);
        // Closing runs the callback that dequeues the milestone, which brings up the next one of
        // this leaderboard.
        screens.CloseAllOverlays();
    }
    test.RunSeconds(1);
    EXPECT_EQ(screens.TopOfOverlayStackID(), "");
    // The milestone of the other leaderboard is still waiting.
    EXPECT_EQ(store.State()->PendingMilestoneRewards.size(), 1u);
    GameUIManager::Destroy();
}

TEST(GameInfo, ShowsRulesAndRewardsUntilThereAreScores) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    const auto info = test.Interface.Documents().Instantiate("GameInfo");
    screens.Root()->Add(info);
    const std::tuple<const char*, AvailabilityState, const char*> cases[] = {
        {"", AvailabilityState::Live, "plain "},
        {"", AvailabilityState::Upcoming, "plain "},
        {"ladder", AvailabilityState::Live, "board "},
        {"ladder", AvailabilityState::Ended, "board "},
        {"ladder", AvailabilityState::Upcoming, "plain upcoming-rewards-button "}};
    for (const auto& [leaderboard, availability, expected] : cases) {
        const auto mode =
            GameModeData::CreateFrom(std::make_shared<const GameModeData::GameMode>(), {});
        mode->LeaderboardId = leaderboard;
        mode->SetAvailability(availability);
        info->Q<GameInfo>()->SetDataSource(mode);
        test.RunSeconds(0.1f);
        std::string shown;
        for (const std::string part : {"plain", "board", "upcoming-rewards-button"}) {
            const auto& style = info->Q("game-info__" + part)->ResolvedStyle();
            // Visible parts are joined in the order of the list, each followed by a space, which
            // is why the expected strings end in one.
            if (style.Display == toolkit::Display::Flex) shown += part + " ";
        }
        EXPECT_EQ(shown, expected) << leaderboard;
    }
    GameUIManager::Destroy();
}

TEST(GameInfo, MakesRewardsSmallerOrHidesThemIfThereIsLittleRoom) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    const auto info = test.Interface.Documents().Instantiate("GameInfo");
    screens.Root()->Add(info);
    const auto card = std::make_shared<toolkit::Element>();
    card->InlineStyle().SetHeight(50);
    info->Q("game-info__rewards")->Add(card);
    // Room, expected height of the card, and visibility. The expected heights imply rewards that
    // are 56 high, 6 more than the card: 42 / 56 = 0.75 shrinks the card to 37.5, and 14 / 56 =
    // 0.25 to 12.5. The latter is below the limit of 0.6, so the box becomes transparent.
    const std::tuple<float, float, bool> cases[] = {
        {60, 50, true}, {42, 37.5f, true}, {14, 12.5f, false}};
    for (const auto& [room, height, isVisible] : cases) {
        toolkit::Element& win = *info->Q("game-info__win");
        // Equal minimum and maximum heights fix the room, whatever the contents need.
        win.InlineStyle().SetMinHeight(room);
        win.InlineStyle().SetMaxHeight(room);
        test.RunSeconds(0.1f);
        EXPECT_FLOAT_EQ(card->WorldBound().height, height);
        EXPECT_EQ(win.ResolvedStyle().Opacity > 0, isVisible);
    }
    GameUIManager::Destroy();
}

}  // namespace
}  // namespace ui
