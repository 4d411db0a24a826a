/*
 * Checks that what one player leaves behind doesn't reach the next one who logs in while the game
 * keeps running. The fixture brings a game to the home screen and then replaces the server's login
 * handler, so that later logins get new player IDs. A script of taps, played on each frame,
 * presses the play button when the start screen asks for it. The tests log out, switch the
 * account, wait for the home screen, and then look for toasts, sales or overlays that belong to
 * the earlier player.
 */
#include <gtest/gtest.h>

#include "economy/inventory/InventoryManager.h"
#include "economy/services/gamestore/game/v1/gamestore.methods.h"
#include "economy/services/inventory/game/v1/inventory.methods.h"
#include "engine/services/NotificationCenter.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/login/TrovLoginListener.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateSwitchAccount.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "social/discord/DiscordChat.h"
#include "social/discord/DiscordMember.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/InventoryUnits.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/widgets/toasts/TrovToast.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/login/game/v1/login.methods.h"

namespace game {
namespace {

/// Starts with a player on the home screen, and lets another one log in afterwards.
class AnotherPlayer : public testing::Test {
protected:
    AnotherPlayer() {
        using namespace zek::services::login::game::v1;
        // Set before the first wait, since the taps are played only while frames run.
        Game.EachFrame = [this] { _taps.Play(Game.Application->World().Input); };
        EXPECT_TRUE(ComesHome());
        // Replaced after the first player has come home, so this handler counts later logins only:
        // they become "another 1", "another 2" and so on.
        Game.Server.Handle(GameLoginServiceMethods::Login,
                           [this](const LoginRequest&, localserver::Call&) {
                               const std::string id = "another " + std::to_string(++_others);
                               LoginResponse response;
                               response.set_player_i_d(id);
                               response.set_session_id(id);
                               response.set_token(Game.Server.Players.Admit(id));
                               return response;
                           });
    }

    static std::string Who() { return ManagerOf<platform::LoginManager>().LocalPlayerID(); }

    // Returns whether the home screen was reached. The transition is checked first, so the screen
    // manager isn't dereferenced before it is over. The screen must also be in the state
    // `ShowingScreen`; being the active one isn't enough.
    bool ComesHome() {
        return Game.RunWhile([this] {
            if (_states.IsTransitioning()) return true;
            const auto& screens = *ui::ScreenManager::Instance();
            return screens.ActiveScreen() != "HomeMenuScreen" ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        });
    }

    void LogOut() {
        // Runs frames until the logout is done instead of blocking on the task, so the game goes
        // on updating meanwhile.
        const auto logout = ManagerOf<platform::LoginManager>().Logout();
        ASSERT_TRUE(Game.RunWhile([&] { return !logout.IsDone(); }));
    }
    // Call this only after the home state has been entered, because the configs for the next login
    // are taken from its last one. It doesn't wait for the login; the tests do that themselves.
    void LogInAnother() {
        TrovLoginListener::ClearNextAuthSelection();
        const auto home = std::dynamic_pointer_cast<const LoginGameStateConfig>(
            _states.GetLastConfigForState<GameStateHome>());
        _states.SwitchState<GameStateSwitchAccount>(
            std::make_shared<GameStateSwitchAccount::GameStateSwitchAccountConfig>(
                home->ZekConfig, "guest", home->TutorialConfig));
    }

    /// Waits for as long as a toast would take to appear.
    void ExpectNoToast() {
        // A toast that should not come gives no condition to wait for, so this runs for a fixed
        // time instead.
        Game.Application->Run(120);
        const auto& screens = *ui::ScreenManager::Instance();
        EXPECT_TRUE(screens.ToastContainer()->All<ui::TrovToast>().empty());
    }

    // Declared before `_states`, which is bound to the state manager's instance during
    // construction and so needs the game to exist.
    TestGame Game{TestGame::AtHome()};

private:
    GameStateManager& _states = *GameStateManager::Instance();
    // Two presses, because the login in one of the tests fails and a second one has to follow.
    ui::InputScript _taps{"StartScreen play-button\nStartScreen play-button"};
    std::atomic<int> _others = 0;
};

// Leaves several things unfinished for the first player: a sale held by the server, another in the
// queue, a toast waiting for a profile, and one produced in silence. They are let loose only when
// the next player is home.
TEST_F(AnotherPlayer, SeesNoResultsOfThePreviousPlayersActions) {
    using namespace economy::services::gamestore::game::v1;
    std::atomic<int> sales = 0;
    const base::TaskCompletionSource<std::function<void()>> held;
    Game.Server.Handle(GamestoreServiceMethods::Sell,
                       [&](const SellRequest&, localserver::Call& call) {
                           // `Hold` returns the function that lets the reply go. `held` hands it
                           // to the test, which calls it after the other player has come home.
                           if (++sales == 1) held.SetResult(call.Hold());
                           return zek::services::brokerage::common::ExchangeResult();
                       });
    // The server holds back the first sale. The second one waits in the queue behind it.
    for (const char* const item : {"consumable/healing", "cxp/small"}) {
        ui::GameUIManager::SendUIMessage(ui::TrovSellInventoryItemsMessage(
            {{ui::UnitOf({}, *ManagerOf<economy::InventoryManager>().GetItem(item)), 1}}));
    }
    // Goes on only when the first sale has reached the server, so the logout happens in the middle
    // of it.
    ASSERT_TRUE(Game.RunWhile([&] { return !held.Task().IsDone(); }));
    // The sender's profile hasn't been loaded yet, so the toast for this message must wait.
    const base::Subject<social::ProfilePtr> writer;
    const auto message = std::make_shared<social::DiscordChatMessage>();
    message->From =
        std::make_shared<social::DiscordMember>(1, "writer", [&](const auto&) { return writer; });
    auto& toasts = ui::ToastService::Instance();
    toasts.ProduceToast(social::ChatMessagePtr(message));
    toasts.SetSilent(true);
    toasts.ProduceToast(ui::TrovUIToastData{.Title = "For the first one"});

    LogOut();
    // Scheduled when the first player's session is already over, but before the next login.
    engine::NotificationCenter::Current().Schedule({.Title = "For the first one"}, "", {});
    LogInAnother();
    ASSERT_TRUE(ComesHome());
    ASSERT_EQ(Who(), "another 1");
    // Gets the function that releases the first sale and calls it. The sale's result and, after
    // it, the sender's profile now arrive while the wrong player is logged in.
    held.Task().Get()();
    writer.OnNext(std::make_shared<const zek::assets::profile::common::PlayerProfile>());
    ExpectNoToast();
    // A count of 2 would mean that the queued sale was still sent after the change of player.
    EXPECT_EQ(sales, 1);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
}

// Lets a login fail after the player ID has been given out: the server accepts "another 1" but
// refuses to return the inventory. The next login, as "another 2", must not see the toast produced
// in between.
TEST_F(AnotherPlayer, SeesNoDataOfALoginThatFailed) {
    using namespace economy::services::inventory::game::v1;
    Game.Server.Handle(InventoryServiceMethods::QueryInventory,
                       [](const InventoryQueryRequest&, localserver::Player& player) {
                           if (player.Id() == "another 1") throw localserver::BadRequest("no");
                           return economy::services::inventory::common::v1::InventoryResult();
                       });
    LogOut();
    LogInAnother();
    // Waits for a player ID to be set, so that the toast is produced while the failing login's
    // player is the local one.
    ASSERT_TRUE(Game.RunWhile([] { return Who().empty(); }));
    ui::ToastService::Instance().ProduceToast(ui::TrovUIToastData{.Title = "For the first one"});
    Game.ReadNotice();
    ASSERT_TRUE(ComesHome());
    // The failed attempt has used up the first number, so the second login gets 2.
    ASSERT_EQ(Who(), "another 2");
    ExpectNoToast();
}

}  // namespace
}  // namespace game
