/*
 * Checks what players see when a fight ends in a victory, a forfeit, a crash or a logout, and when
 * the server refuses the report or doesn't confirm it. Each FightEnds test begins in a standalone
 * fight, provokes the event through messages, keys or clicks, and runs frames until a screen or
 * state appears. RunWhile takes the condition for going on, so the lambdas negate the awaited
 * state. The server's side is changed with a handler or an interceptor, which must be in place
 * before the report is sent.
 */
#include <gtest/gtest.h>

#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/client/ZEK.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightStart.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "localserver/FightingService.h"
#include "localserver/Interceptor.h"
#include "localserver/NotificationsService.h"
#include "modes/fighting/FightingManager.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/Parse.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/hud/FightOffers.h"
#include "screens/hud/Hud.h"
#include "simulation/session/Runners.h"
#include "trov/services/fighting/game/v1/fighting.methods.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/ButtonBase.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace game {
namespace {

using namespace trov::services::fighting::game::v1;

/// A player in one of the server's fights.
class FightEnds : public testing::Test {
protected:
    FightEnds() {
        EXPECT_TRUE(Game.RunWhile([this] { return States.IsTransitioning(); }));
        BeginFight();
        // The fight is ready once its state is entered and it has a verified frame, without which
        // the report throws. The order of the conditions matters: Fight() is dereferenced only
        // after the state has been reached.
        EXPECT_TRUE(Game.RunWhile([this] {
            return States.IsTransitioning() ||
                   States.CurrentStateName() != GameStateGameplay::StateName ||
                   !Fight()->VerifiedFrame();
        }));
    }

    // Returns once the server has answered. StartFight goes on by itself, so the caller must run
    // frames until the fight is there.
    void BeginFight(const std::string& screenOnReturn = {}) {
        const auto setup =
            ManagerOf<modes::FightingManager>().StartStandaloneFight("", "standalonefight/fte", 0);
        EXPECT_TRUE(Game.RunWhile([&] { return !setup.IsDone(); }));
        base::FireAndForget(StartFight(setup.Get(), screenOnReturn));
    }

    void RefuseTheReport() {
        // Each attempt fails, since the handler stays for the rest of the test.
        Game.Server.Handle(FightingServiceMethods::ResolveStandaloneFight,
                           [](const ResolveStandaloneFightRequest&,
                              localserver::Call&) -> ResolveStandaloneFightResponse {
                               throw localserver::Error(grpc::INTERNAL, "out of ink");
                           });
    }
    /// Logs the player out, as if they had logged in on another device.
    static void EndSession() {
        base::FireAndForget(ManagerOf<platform::LoginManager>().OnFatalError(
            std::make_exception_ptr(base::Exception("logged in elsewhere"))));
    }
    static std::shared_ptr<simulation::Session> Fight() {
        return simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    }
    /// Ends the fight with a victory and stops the game's time.
    static void Win() {
        engine::World::Current().Clock.timeScale = 0;
        ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(Fight(), Left(), Left()));
    }
    static uint32_t Left() { return fight::GameBehaviour::GetLeftTeam()->ID(); }
    static ui::ScreenManager& Screens() { return *ui::ScreenManager::Instance(); }

    bool IsHome() const {
        return States.CurrentStateName() == GameStateHome::StateName && !States.IsTransitioning();
    }

    TestGame Game{TestGame::AtHome()};
    GameStateManager& States = *GameStateManager::Instance();
};

TEST_F(FightEnds, AreReportedOnceTheServerAcceptsThem) {
    std::atomic<int> attempts = 0;
    const localserver::Interceptor refusing(
        [&](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            constexpr int attemptsPerCall = 6;
            if (!path.ends_with("/ResolveStandaloneFight")) return std::nullopt;
            const int attempt = ++attempts;
            // The client is expected to make six attempts before it gives up. Attempts 1 to 6 fail
            // plainly and lead to the first notice, attempt 7 names maintenance and leads straight
            // to the second, and attempt 8 reaches the server.
            if (attempt > attemptsPerCall + 1) return std::nullopt;
            localserver::Error refusal(grpc::UNAVAILABLE, "the network is away");
            if (attempt > attemptsPerCall) {
                refusal.With(zek::assets::login::common::LoginErrorMaintenance());
            }
            throw refusal;
        });
    Win();
    for (const char* const title : {"UH OH!", "Server Maintenance In Progress"}) {
        // The result isn't complete while the report is outstanding. Reading a notice also has to
        // confirm it, as only that sends the report again.
        EXPECT_FALSE(CompleteResult());
        EXPECT_TRUE(Game.ReadNotice().starts_with(title));
    }
    EXPECT_TRUE(Game.RunWhile([] { return !CompleteResult(); }));
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "PostMatchScreen");
    // The replay is uploaded only for a fight that counts.
    EXPECT_EQ(Game.Server.Get<localserver::FightingService>().Uploads().size(), 1);
}

TEST_F(FightEnds, ReturnHomeEvenIfTheReportFails) {
    RefuseTheReport();
    Win();
    ASSERT_TRUE(
        Game.RunWhile([] { return Screens().TopOfOverlayStackID() != "ModalConfirmation"; }));
    Game.Application->Run(60);
    // The first button continues without the rewards. The server still refuses, so trying again
    // would only bring back the dialog.
    Screens().OverlayScreens().back()->Q<ui::StandardButtonRow>()->GetButtons().front()->Send(
        toolkit::ClickEvent());
    ASSERT_TRUE(Game.RunWhile([] { return !CompleteResult(); }));
    EXPECT_TRUE(CompleteResult()->DidWin());
    // No response ever arrived, so OnReported had nothing to store.
    EXPECT_FALSE(CompleteResult()->Transaction());

    // Now with rewards for which the inventory has no room. Their button leads to the inbox.
    CompleteResult()->SetTransaction(std::make_shared<const economy::ExchangeResult>(
        platform::Parse<economy::ExchangeResult::Message>(
            R"(ledger {type: 'bul' i_d: 'full' q: 1 op: OP_GIVE
               extra {fields {key: 'rew' value {list_value {values {struct_value {
                   fields {key: 'id' value {string_value: 'currency/sc'}}
                   fields {key: 't' value {string_value: 'rss'}}
                   fields {key: 'q' value {string_value: '2'}}}}}}}}})")));
    auto* const button = Screens().Root()->Q("post-match-screen__continue-button");
    // Keeps the result screen alive, because the clicks may close it while its button is still in
    // use.
    const auto hold = Screens().OverlayScreens().back();
    const auto data = button->Q<ui::StandardButton>()->GetOrCreateData();
    // No frame runs between the clicks, so the second one comes before the game has drawn the
    // effect of the first. Both screens below must still appear in order.
    for (int i = 0; i < 2; ++i) data->OnClick(*data);
    for (const char* const screen : {"BrokerageScreen", "InventoryFullModal"}) {
        // Looks the buttons up anew each time, since the stack changes between frames. The list
        // stays empty until the expected screen is on top.
        const auto buttons = [screen] {
            auto* const top = Screens().TopOfOverlayStackInternal();
            auto* const row =
                top && top->Id() == screen ? top->Q<ui::StandardButtonRow>() : nullptr;
            return row ? row->GetButtons() : std::vector<ui::StandardButton*>();
        };
        ASSERT_TRUE(Game.RunWhile([&] { return buttons().empty(); })) << screen;
        Game.Application->Run(60);
        buttons().back()->Send(toolkit::ClickEvent());
    }
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    EXPECT_TRUE(Game.RunWhile([] { return Screens().ActiveScreen() != "InboxScreen"; }));
}

TEST_F(FightEnds, AreNotAcceptedIfTheServersResponseIsEmpty) {
    // The response lacks the fight's id, so ExpectCounted throws. OnGameOver still shows the
    // result and finalizes the fight before it rethrows, so the notice appears above the result
    // screen.
    const localserver::Interceptor first(
        [](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            if (path.ends_with("/ResolveStandaloneFight")) return "";
            return std::nullopt;
        });
    Win();
    EXPECT_TRUE(Game.ReadNotice().starts_with("UH OH!"));
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "PostMatchScreen");
}

TEST_F(FightEnds, MustBeReportedBeforeAnotherFightStarts) {
    const auto fight = ManagerOf<modes::FightingManager>().ActiveFight();
    ASSERT_TRUE(fight);
    bool isRefused = false;
    ui::GameUIManager::SendUIMessage(
        ui::TrovStartStandaloneFightMessage("", "standalonefight/fte", 0), nullptr,
        [&](const auto&, const std::exception_ptr&) { isRefused = true; });
    EXPECT_TRUE(Game.RunWhile([&] { return !isRefused; }));
    EXPECT_EQ(ManagerOf<modes::FightingManager>().ActiveFight(), fight);
    EXPECT_TRUE(Game.RunWhile([] { return !Screens().TopOfOverlayStackID().empty(); }));
}

TEST_F(FightEnds, AreReportedOnceAfterAForfeit) {
    // Read these before the forfeit, after which the fight may be gone.
    const auto fight = Fight();
    const uint32_t left = Left();
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetGameState("VisualWorldStateFight"));
    FightControls::Forfeit();
    EXPECT_FALSE(ui::FightOffers::Now().Leave || ui::FightOffers::Now().Pause);
    // The fight ends before the server has received the forfeit.
    ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(fight, left, left + 1));
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    EXPECT_TRUE(Game.RunWhile([] { return !Screens().TopOfOverlayStackID().empty(); }));
}

// Keys can't do more than the buttons, and a victory can't be turned into a forfeit.
TEST_F(FightEnds, CannotBeChangedByALateKeyPress) {
    engine::World& world = Game.Application->World();
    // Each key is held for two frames and then released for two. The result names the top overlay,
    // followed by " paused" if time stands still. An empty text means that the key did nothing.
    const auto press = [&](int key) {
        world.Input.Push(engine::Key{.Code = key, .Down = true});
        Game.Application->Run(2);
        world.Input.Push(engine::Key{.Code = key});
        Game.Application->Run(2);
        return Screens().TopOfOverlayStackID() + (world.Clock.timeScale > 0 ? "" : " paused");
    };
    const auto enter = [&](const char* state) {
        ui::GameUIManager::Instance().Store.Dispatch(
            ui::SetGameState(std::string("VisualWorldState") + state));
    };
    constexpr int Escape = 27;
    for (const char* const state : {"Outro", "PostFight"}) {
        enter(state);
        EXPECT_EQ(press('p') + press(Escape), "") << state;
    }
    enter("Intro");
    EXPECT_EQ(press('p'), "");
    enter("Fight");
    EXPECT_EQ(press(Escape), "ForfeitScreen paused");
    // An online fight continues while the dialog is open. The first knockout doesn't decide it.
    enter("Dead");
    Game.Application->Run(60);
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "ForfeitScreen");
    // The decided fight closes the dialog, so a confirmation that arrives afterwards must neither
    // leave the fight nor stop time.
    enter("Outro");
    EXPECT_TRUE(Game.RunWhile([&] { return !Screens().TopOfOverlayStackID().empty(); }));
    ui::GameUIManager::SendUIMessage(
        ui::TrovBasicMessage(ui::TrovBasicMessage::BasicType::ForfeitConfirmed));
    Game.Application->Run(10);
    EXPECT_FALSE(States.IsTransitioning());
    EXPECT_EQ(world.Clock.timeScale, 1);

    // The fight was paused in the frame that decided it.
    enter("Fight");
    EXPECT_EQ(press('p'), "PauseMenu paused");
    // Unlike the dialog before, the pause menu stays open here. Its exit button must now just let
    // time run again.
    enter("Outro");
    Game.Application->Run(60);
    Screens()
        .Root()
        ->Q("pause-menu__exit-button")
        ->Q<ui::StandardButton>()
        ->Send(toolkit::ClickEvent());
    EXPECT_TRUE(Game.RunWhile([&] { return world.Clock.timeScale == 0; }));
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "");
}

// The fight resumes only when all overlays are closed.
TEST_F(FightEnds, ThePauseLastsUntilAllOverlaysAreClosed) {
    engine::World& world = Game.Application->World();
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetGameState("VisualWorldStateFight"));
    Game.Application->Run(2);
    auto& hud = *ui::Hud::Instance()->SceneNode().GetComponentInChildren<ui::UIDocument>();
    hud.Root()->Q("button-pause")->Q<ui::IconButton>()->Send(toolkit::ClickEvent());
    Game.Application->Run(2);
    // Escape must not put a second overlay over the pause menu.
    world.Input.Push(engine::Key{.Code = 27, .Down = true});
    Game.Application->Run(60);
    EXPECT_EQ(Screens().OverlayScreens().size(), 1u);
    Screens().ShowOverlay("PauseMenu", std::make_shared<ui::ScreenData>());
    Game.Application->Run(60);
    while (!Screens().OverlayScreens().empty()) {
        EXPECT_EQ(world.Clock.timeScale, 0);
        // Closing takes some frames, so the loop waits for the count to change. With two overlays,
        // time is checked at 2 and again at 1, and must stand still both times.
        const size_t count = Screens().OverlayScreens().size();
        Screens().CloseOverlay(Screens().TopOfOverlayStackID());
        EXPECT_TRUE(Game.RunWhile([&] { return Screens().OverlayScreens().size() == count; }));
    }
    Game.Application->Run(2);
    EXPECT_EQ(world.Clock.timeScale, 1);

    // A dialog that opens before the pause menu replaces it.
    hud.Root()->Q("button-pause")->Q<ui::IconButton>()->Send(toolkit::ClickEvent());
    Game.Application->Run(2);
    // Opens two frames after the click, before the pause menu is up. Time must stay stopped for
    // the dialog in its place and run again once that closes.
    ui::ModalUtils::InformOfUnexpected();
    Game.Application->Run(60);
    EXPECT_EQ(world.Clock.timeScale, 0);
    Screens().CloseAllOverlays();
    EXPECT_TRUE(Game.RunWhile([&] { return world.Clock.timeScale == 0; }));
}

TEST_F(FightEnds, ShowOneErrorIfTheFightCrashesWhileLoading) {
    FightControls::GoFromGameToUI();
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    // Throws in each tick of the fight, but not in those of other runners. The subscription has to
    // live until the end of the test.
    const auto ticks = simulation::Runners::Instance().Simulated().Subscribe([](const auto& tick) {
        if (tick.Of->Id() == simulation::FIGHT_RUNNER) throw base::Exception("Boom");
    });
    // The snapshot's name is passed to BeginFight as the screen to return to.
    Screens().TakeSnapshot("before");
    BeginFight("before");
    // The game is still at home at first, so it must be seen leaving before its return can be
    // awaited.
    EXPECT_TRUE(Game.RunWhile([&] { return IsHome(); }));
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    Game.Application->Run(60);
    EXPECT_TRUE(Game.ReadNotice().starts_with("UH OH!"));
    Game.Application->Run(60);
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "");
}

TEST_F(FightEnds, HaveNoResultAfterALogout) {
    EndSession();
    // The logout must have happened before the victory: OnGameOver then finds no login and returns
    // without showing the result screen.
    ASSERT_TRUE(Game.RunWhile([] { return !Screens().IsShowing("ModalConfirmation"); }));
    Win();
    Game.Application->Run(60);
    EXPECT_FALSE(Screens().IsShowing("PostMatchScreen"));
    EXPECT_TRUE(Game.ReadNotice().starts_with("LOGGED OUT!"));
}

TEST_F(FightEnds, AskBeforeHomeLogsInAgain) {
    FightControls::GoFromGameToUI();
    // The session ends while the loading screen covers the way home.
    ASSERT_TRUE(Game.RunWhile([] { return !Screens().IsShowing("GameLoadingScreen"); }));
    EndSession();
    EXPECT_TRUE(Game.ReadNotice().starts_with("LOGGED OUT!"));
    ASSERT_TRUE(Game.RunWhile([this] { return !IsHome(); }));
    Game.Application->Run(60);
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "");
}

TEST_F(FightEnds, ReturnHomeAfterAForfeitEvenIfTheReportFails) {
    RefuseTheReport();
    bool left = false;
    // The callback runs even though the report throws, because OnGameForfeited calls it before it
    // rethrows the error.
    ui::GameUIManager::SendUIMessage(
        ui::TrovFightForfeitedMessage(Fight(), Left(), [&] { left = true; }));
    EXPECT_TRUE(Game.RunWhile([&] { return !left; }));
}

/// The server ends the session at different times while a fight is starting.
TEST(FightStarts, ReportALostSession) {
    // In the first round the session ends while the server holds back the answer, in the second
    // after the fight has been entered.
    for (const bool isAnswered : {false, true}) {
        TestGame game{TestGame::AtHome()};
        const auto& states = *GameStateManager::Instance();
        ASSERT_TRUE(game.RunWhile([&] { return states.IsTransitioning(); }));
        const auto release = game.Server.HoldNext(FightingServiceMethods::StartStandaloneFight);
        ui::GameUIManager::SendUIMessage(
            ui::TrovStartStandaloneFightMessage("", "standalonefight/fte", 0));
        game.Application->Run(30);
        if (isAnswered) {
            release();
            ASSERT_TRUE(game.RunWhile(
                [&] { return states.CurrentStateName() != GameStateGameplay::StateName; }));
        }
        game.Server.Get<localserver::NotificationsService>().Push(
            zek::assets::login::common::LoggedOutNotification());
        ASSERT_TRUE(game.RunWhile([] { return ZEKUtils::IsLoggedIn(); }));
        // In the first round the answer arrives only now, after the logout, and must not start a
        // fight, so the state stays home.
        release();
        game.Application->Run(60);
        EXPECT_EQ(states.CurrentStateName(),
                  isAnswered ? GameStateGameplay::StateName : GameStateHome::StateName);
        EXPECT_TRUE(game.ReadNotice().starts_with("LOGGED OUT!"));
    }
}

}  // namespace
}  // namespace game
