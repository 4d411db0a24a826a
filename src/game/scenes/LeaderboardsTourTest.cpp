/*
 * Plays a script of taps that leads to the leaderboards, then checks that the screen shows the
 * rewards for ranks and a milestone bar with a positive threshold.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/fight/MultiplayerManager.h"
#include "game/startup/GameTesting.h"
#include "screens/leaderboards/LeaderboardsScreen.h"
#include "simulation/session/LoopbackRelay.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace game {
namespace {

TEST(Leaderboards, CanBeOpenedByTaps) {
    // The relay must outlive the game, whose client factory holds a reference to it.
    simulation::LoopbackRelay relay;
    relay.Regions = {{"eu", 24}};
    TestGame game(TestGame::AtHome());
    MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };
    ui::InputScript player(base::ReadFile("content/resources/input/Leaderboards.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    // The script's end only means that the last tap was made, so the screen itself is awaited
    // separately.
    ASSERT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& screens = *ui::ScreenManager::Instance();
    ASSERT_TRUE(game.RunWhile([&] { return screens.ActiveScreen() != "LeaderboardsScreen"; }));
    // A screen of another type would throw here.
    auto& screen = dynamic_cast<ui::LeaderboardsScreen&>(*screens.CurrentScreen());
    EXPECT_EQ(screen.Data()->ShownRewards, ui::RewardsMode::Ranks);
    EXPECT_GT(ui::MustQ<ui::TrialMilestoneBar>(screen).DataSourceOfType()->Threshold(), 0);
}

}  // namespace
}  // namespace game
