#include "game/startup/GameInitialization.h"

#include <gtest/gtest.h>

#include "game/startup/GameTesting.h"
#include "game/states/GameStateManager.h"
#include "platform/localization/ClientStringsManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

TEST(GameInitialization, LeadsFromTheStartToTheLoginAndHome) {
    TestGame game({{"FirstGameState", "GameStateLaunch"}});
    ASSERT_EQ(GameInitialization::State(), GameInitialization::States::Initialized);

    ui::InputScript player(base::ReadFile("content/resources/input/NewPlayer.taps"));
    const auto* const manager = GameStateManager::Instance();
    std::vector<std::string> states;
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        const std::string& state = manager->CurrentStateName();
        if (states.empty() || states.back() != state) states.push_back(state);
        return manager->IsTransitioning();
    }));
    EXPECT_EQ(states,
              (std::vector<std::string>{"GameStateBoot", "GameStateLaunch", "GameStateHome"}));
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
    EXPECT_EQ(game.Application->World().ActiveScene().Name(), "home");
    EXPECT_EQ(platform::ClientStringsManager::Get().GetStringForID("ID_COMMON_BOOT_BASE_LOADING"),
              "Loading");
    EXPECT_NE(ui::ScreenManager::Instance(), nullptr);
}

}  // namespace
}  // namespace game
