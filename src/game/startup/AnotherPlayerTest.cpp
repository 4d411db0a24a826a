#include <gtest/gtest.h>

#include "economy/inventory/InventoryManager.h"
#include "economy/services/gamestore/game/v1/gamestore.methods.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/login/TrovLoginListener.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateSwitchAccount.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/InventoryUnits.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/widgets/toasts/TrovToast.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/login/game/v1/login.methods.h"

namespace game {
namespace {

TEST(AnotherPlayer, GetsNothingOfWhatTheFirstOneHasBegun) {
    using namespace economy::services::gamestore::game::v1;
    using namespace zek::services::login::game::v1;
    TestGame game(
        {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}});
    auto& states = *GameStateManager::Instance();
    ui::InputScript player("StartScreen play-button");
    const auto comesHome = [&] {
        return game.RunWhile([&] {
            player.Play(game.Application->World().Input);
            if (states.IsTransitioning()) return true;
            const auto& screens = *ui::ScreenManager::Instance();
            return screens.ActiveScreen() != "HomeMenuScreen" ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        });
    };
    ASSERT_TRUE(comesHome());
    std::atomic<int> sales = 0;
    const base::TaskCompletionSource<std::function<void()>> held;
    game.Server.Handle(GamestoreServiceMethods::Sell,
                       [&](const SellRequest&, localserver::Call& call) {
                           if (++sales == 1) held.SetResult(call.Hold());
                           return zek::services::brokerage::common::ExchangeResult();
                       });
    // The second sale waits for the first one, and the toast for home.
    for (const char* const item : {"consumable/healing", "cxp/small"}) {
        ui::GameUIManager::SendUIMessage(ui::TrovSellInventoryItemsMessage(
            {{ui::UnitOf({}, *ManagerOf<economy::InventoryManager>().GetItem(item)), 1}}));
    }
    ASSERT_TRUE(game.RunWhile([&] { return !held.Task().IsDone(); }));
    ui::ToastService::Instance().SetSilent(true);
    ui::ToastService::Instance().ProduceToast(ui::TrovUIToastData{.Title = "For the first one"});

    game.Server.Handle(GameLoginServiceMethods::Login,
                       [&](const LoginRequest&, localserver::Call&) {
                           LoginResponse response;
                           response.set_player_i_d("second");
                           response.set_session_id("second");
                           response.set_token(game.Server.Players.Admit("second"));
                           return response;
                       });
    const auto logout = ManagerOf<platform::LoginManager>().Logout();
    ASSERT_TRUE(game.RunWhile([&] { return !logout.IsDone(); }));
    TrovLoginListener::ClearNextAuthSelection();
    const auto home = std::dynamic_pointer_cast<const LoginGameStateConfig>(
        states.GetLastConfigForState<GameStateHome>());
    states.SwitchState<GameStateSwitchAccount>(
        std::make_shared<GameStateSwitchAccount::GameStateSwitchAccountConfig>(
            home->ZekConfig, "guest", home->TutorialConfig));
    ASSERT_TRUE(comesHome());
    ASSERT_EQ(ManagerOf<platform::LoginManager>().LocalPlayerID(), "second");
    held.Task().Get()();
    game.Application->Run(120);
    const auto& screens = *ui::ScreenManager::Instance();
    EXPECT_EQ(sales, 1);
    EXPECT_EQ(screens.TopOfOverlayStackID(), "");
    EXPECT_TRUE(screens.ToastContainer()->All<ui::TrovToast>().empty());
}

}  // namespace
}  // namespace game
