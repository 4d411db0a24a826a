#include "game/scenes/Lobbies.h"

#include <gtest/gtest.h>

#include "game/fight/MultiplayerManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

/// From home by the finger, with teams chosen before and after the players meet.
TEST(Matches, BeginAtHomeWithTwoHeroes) {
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
        ASSERT_TRUE(game.RunWhile([&] {
            player.Play(game.Application->World().Input);
            return states.CurrentStateName() != GameStateGameplay::StateName ||
                   states.IsTransitioning();
        }));
        const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_TRUE(fight);
        EXPECT_EQ(fight->VerifiedFrame()->Count<simulation::FighterComponent>(), 4);
    }
}

}  // namespace
}  // namespace game
