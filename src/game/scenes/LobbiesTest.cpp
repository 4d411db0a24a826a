#include "game/scenes/Lobbies.h"

#include <gtest/gtest.h>

#include "economy/inventory/InventoryManager.h"
#include "game/fight/MultiplayerManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

/// From home by the finger, with teams chosen before and after the players meet.
TEST(Matches, LeadFromHomeThroughAFightAndBackWithTheRewards) {
    for (const char* const mode : {"quick-match", "open-table"}) {
        SCOPED_TRACE(mode);
        simulation::LoopbackRelay relay;
        relay.Regions = {{"eu", 24}, {"us", 96}};
        TestGame game(
            {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}});
        engine::Preferences::SetString("last_pvp_mode", mode);
        MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };

        ui::InputScript player(base::ReadFile("content/resources/input/Match.taps"));
        const auto& states = *GameStateManager::Instance();
        const auto playUntil = [&](const std::function<bool()>& isDone) {
            return game.RunWhile([&] {
                player.Play(game.Application->World().Input);
                return !isDone();
            });
        };
        ASSERT_TRUE(playUntil([&] {
            return states.CurrentStateName() == GameStateGameplay::StateName &&
                   !states.IsTransitioning();
        }));
        const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_TRUE(fight);
        EXPECT_EQ(fight->VerifiedFrame()->Count<simulation::FighterComponent>(), 4);

        const auto coins = [] {
            return ManagerOf<economy::InventoryManager>().GetResource("currency/sc")->Quantity();
        };
        const double before = coins();
        const auto& screens = *ui::ScreenManager::Instance();
        ASSERT_TRUE(playUntil([&] { return screens.ActiveScreen() == "PvPHubScreen"; }));
        ASSERT_TRUE(playUntil([&] { return screens.ActiveScreen() == "HomeMenuScreen"; }));
        EXPECT_EQ(screens.TopOfOverlayStackID(), "");
        EXPECT_GT(coins(), before);
    }
}

}  // namespace
}  // namespace game
