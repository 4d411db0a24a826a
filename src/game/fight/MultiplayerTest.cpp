/*
 * Runs relay jobs in a complete test game, with a loopback relay in place of the real one and a
 * local server that answers requests. The fixture waits for the home state and makes the manager
 * take its clients from the loopback relay. The tests then let frames pass with RunWhile, whose
 * condition says what is still pending, and check the queue, timeouts, logout, the end of a lobby
 * and a lost connection. Where an opponent is needed, a second client plays him, and in the last
 * test a second set of runners as well.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <optional>

#include "base/Clock.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/fight/SimulationContent.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "modes/fighting/FightingManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/services/ferrox/game/v1/services.methods.h"
#include "multiplayer/services/matchmaking/game/matchmaking.methods.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using simulation::Runners;

class Multiplayer : public testing::Test {
protected:
    Multiplayer() {
        // Tests start from a settled home state, since a transition still under way would blur
        // their own checks.
        EXPECT_TRUE(Game.RunWhile([this] { return States.IsTransitioning(); }));
        Manager.CreateClient = [this]() -> RelayClientPtr { return Relay.CreateClient(); };
    }

    static bool HasNotice() {
        return ui::ScreenManager::Instance()->IsShowing("ModalConfirmation");
    }

    // The order of these members matters. The relay comes first and is destroyed last, because the
    // manager's CreateClient refers to it. The references at the end need the game to exist.
    simulation::LoopbackRelay Relay;
    TestGame Game{{{"FirstGameState", GameStateHome::StateName}}};
    GameStateManager& States = *GameStateManager::Instance();
    MultiplayerManager& Manager = MultiplayerManager::Instance();
};

TEST_F(Multiplayer, RunsJobsInSequenceEvenAfterOneFails) {
    using namespace multiplayer::services::ferrox::game::v1;
    Game.Server.Handle(FerroxServiceMethods::GetMultiplayerToken,
                       [calls = std::make_shared<int>()](const auto&, localserver::Player&) {
                           // The first request for a token fails, so the first job ends before it
                           // has a client.
                           if (++*calls == 1) throw localserver::BadRequest("not now");
                           return GetMultiplayerTokenResponse();
                       });
    std::string told;
    const auto ping = [&](const char* name) {
        Manager.Connect(std::make_shared<PingMultiplayerHandler>([&told, name] {
            // The regions are read inside the callback, so the text records both the order of the
            // jobs and what was known when each one completed.
            const auto regions =
                ZEK::CurrentRoot()->MustGetManagerOfType<modes::FerroxManager>().Regions();
            told += name + std::to_string(regions ? regions->size() : 0) + " ";
        }));
    };
    // The first job starts at once, and the other two wait in the queue.
    for (const char* const name : {"a", "b", "c"}) ping(name);
    // EndJob starts the next job before it returns, so an empty handler means that the queue has
    // run dry.
    EXPECT_TRUE(Game.RunWhile([&] { return Manager.CurrentHandler() != nullptr; }));
    // Job a fails and sees no regions, b measures the relay's single region, and c completes with
    // the one that b has stored.
    EXPECT_EQ(told, "a0 b1 c1 ");
}

TEST_F(Multiplayer, TimesOutIfTheRelayDoesNotRespond) {
    // An answer would take ten hours, far longer than the 30 seconds after which the measurement
    // gives up.
    Relay.SetNetwork({.Delay = std::chrono::hours(10)});
    base::TestClock clock(base::Clock::Now());
    std::optional<bool> measured;
    ui::GameUIManager::SendUIMessage(
        ui::MultiplayerMeasurePingMessage([&](bool succeeded) { measured = succeeded; }));
    bool wasNoticed = false;
    ASSERT_TRUE(Game.RunWhile([&] {
        // One frame counts as one second, so the timeout passes after some thirty frames.
        clock.Advance(std::chrono::seconds(1));
        // Sampled only during the measurement, so that the error shown afterwards doesn't count as
        // the notice of progress.
        if (!measured) wasNoticed |= HasNotice();
        return !measured;
    }));
    EXPECT_FALSE(*measured);
    EXPECT_TRUE(wasNoticed);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "measure the connection", Game.ReadNotice());

    // The next player who logs in mustn't see the error.
    bool isOver = false;
    ui::GameUIManager::SendUIMessage(ui::MultiplayerMeasurePingMessage({}), nullptr,
                                     [&](const auto&, const auto&) { isOver = true; });
    // The logout must come in the middle of the second measurement, so the test first waits for
    // its job to become current.
    ASSERT_TRUE(Game.RunWhile([&] { return !Manager.CurrentHandler(); }));
    base::FireAndForget(ManagerOf<platform::LoginManager>().Logout());
    ASSERT_TRUE(Game.RunWhile([&] {
        clock.Advance(std::chrono::seconds(1));
        return !isOver;
    }));
    // Gives an error that is shown late sixty frames to appear before the overlay is checked.
    Game.Application->Run(60);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
}

TEST_F(Multiplayer, MeasuresThePingBeforeStartingASearch) {
    using namespace multiplayer::services::matchmaking::game;
    // Set by the server's handler and read by the game's callback, which may run on different
    // threads.
    std::atomic<bool> isSearching = false;
    Game.Server.Handle(MatchMakingServiceMethods::Start, [&](const auto&, localserver::Player&) {
        isSearching = true;
        StartMatchMakingResponse response;
        response.set_ticket_id("ticket");
        return response;
    });
    // The clock isn't advanced in this test, so a notice that waits for some time to pass can't
    // appear, however slow the machine is.
    const base::TestClock clock(base::Clock::Now());
    std::optional<bool> hasBegun;
    bool wasNoticed = false;
    ui::GameUIManager::SendUIMessage(
        ui::StartMatchMakingMessage(modes::MatchMakingManager::DefaultGameMode),
        [&](const auto&) { hasBegun = isSearching; });
    ASSERT_TRUE(Game.RunWhile([&] {
        // Checked in each frame, because a notice that flashes could be gone by the end.
        wasNoticed |= HasNotice();
        return !hasBegun;
    }));
    EXPECT_TRUE(*hasBegun) << "the message must not complete before the search has started";
    EXPECT_FALSE(wasNoticed) << "a notice would only flash";
}

TEST_F(Multiplayer, DropsADuelWhenThePlayerLogsOut) {
    RelayClientPtr client;
    // Keeps the manager's client at hand, so that the test can see when it has entered the room.
    Manager.CreateClient = [&] { return client = Relay.CreateClient(); };
    auto& login = ZEK::CurrentRoot()->MustGetManagerOfType<platform::LoginManager>();
    const auto duel = std::make_shared<DuelMultiplayerHandler>(
        DuelSetup{"duel", "local", "host", login.LocalPlayerID(), {}, nullptr});
    Manager.Connect(duel);
    bool isNextTried = false;
    // This duel has no region, so it would fail and set the flag as soon as its turn came. The
    // flag thus shows whether the queue moved on after the logout.
    Manager.Connect(
        std::make_shared<DuelMultiplayerHandler>(DuelSetup(), [&] { isNextTried = true; }));
    // The player is now alone in the room and waiting, which is the state that the logout has to
    // end.
    ASSERT_TRUE(Game.RunWhile([&] { return !client || !client->CurrentRoom(); }));
    const auto logout = login.Logout();
    ASSERT_TRUE(Game.RunWhile([&] { return !logout.IsDone(); }));

    // The host arrives after the logout. If the duel were still waiting, his arrival would start
    // it.
    const RelayClientPtr host = Relay.CreateClient();
    host->Connect({});
    host->JoinOrCreateRoom("duel", {.MaxPlayers = 2});
    int frames = 0;
    Game.RunWhile([&] {
        host->Service();
        return ++frames < 60;
    });
    // Without the host in the room, the checks below would prove nothing.
    ASSERT_TRUE(host->CurrentRoom());
    EXPECT_FALSE(duel->HasStartedGameplay());
    // The queued duel must be dropped and not merely get its turn.
    EXPECT_FALSE(isNextTried);
    EXPECT_EQ(Manager.CurrentHandler(), nullptr);
}

TEST_F(Multiplayer, StopsWaitingForTheOpponentWhenTheLobbyEnds) {
    auto& lobbies = ManagerOf<modes::DuoLobbyManager2>();
    const auto lobby = lobbies.CreateOrJoinLobby("opponent", "");
    ASSERT_TRUE(Game.RunWhile([&] { return !lobby.IsDone(); }));
    RelayClientPtr client;
    Manager.CreateClient = [&] { return client = Relay.CreateClient(); };
    bool hasFailed = false;
    Manager.Connect(std::make_shared<DuelMultiplayerHandler>(
        DuelSetup{"duel", "local", "host", "guest", {}, nullptr}, [&] { hasFailed = true; }));
    // The duel has to be waiting in its room before the lobby ends, so that there is something to
    // cancel.
    ASSERT_TRUE(Game.RunWhile([&] { return !client || !client->CurrentRoom(); }));
    const auto end = lobbies.DestroyLobby(lobby.Get()->LobbyID());
    // The test never disconnects by itself. Destroying the lobby has to end the job.
    EXPECT_TRUE(Game.RunWhile([&] { return Manager.CurrentHandler() != nullptr; }));
    EXPECT_FALSE(hasFailed) << "the lobby's screen already tells the player";
}

TEST_F(Multiplayer, EntersADuelOnceAndReturnsHomeIfTheRelayIsLost) {
    using namespace std::chrono_literals;
    const FrameClock time(Game);
    // Messages arrive late and unevenly, and a tenth of them is lost, so the duel has to start
    // over a poor connection.
    Relay.SetNetwork({.Delay = 20ms, .Jitter = 10ms, .Loss = 0.1});
    const auto loading = SimulationContent::Load();
    EXPECT_TRUE(Game.RunWhile([&] { return !loading.IsDone(); }));
    const auto content = loading.Get();
    DuelSetup setup{.RoomID = "duel", .Region = "local", .HostID = "host"};
    // The local player is the guest, so his game has to swap the two teams.
    setup.GuestID =
        ZEK::CurrentRoot()->MustGetManagerOfType<platform::LoginManager>().LocalPlayerID();
    setup.Fight = *content->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/FirstFight");
    setup.Fight.FightID = "duel";

    // The opponent's simulation runs in the same process but on runners of its own, apart from the
    // shared instance that the game uses.
    Runners host;
    const RelayClientPtr hostsClient = Relay.CreateClient();
    hostsClient->Connect({});
    hostsClient->JoinOrCreateRoom("duel", {.MaxPlayers = 2});
    // Once his game has started, the host adds his own team, the left one in the setup, and
    // reports that he is ready.
    const auto started = host.GameStarted().Subscribe([&](simulation::Session* session) {
        session->AddPlayer(0, setup.Fight.Left);
        session->SendCommand(std::make_shared<simulation::CommandPlayerReady>());
    });
    const auto handler = std::make_shared<DuelMultiplayerHandler>(setup);
    Manager.Connect(handler);
    // The game's frames don't drive the opponent, so the waits below have to move him along too.
    const auto step = [&] {
        hostsClient->Service();
        host.Update(1.0 / 60);
    };
    EXPECT_TRUE(Game.RunWhile([&] {
        step();
        return !handler->HasStartedGameplay();
    }));
    // The host's side is started by hand with the same content, relay room and number of players,
    // because no game state does it for him.
    auto arguments = SimulationContent::ArgumentsFor(content, "host");
    arguments.Mode = simulation::SessionMode::Multiplayer;
    auto rules = std::make_shared<simulation::RuntimeConfig>();
    rules->GameMode = simulation::TrovGameMode::PvP;
    rules->Map.Id = content->Assets.IdOf("Lattix/DB/Maps/Courtyard");
    rules->SimulationConfig.Id = content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig");
    arguments.RuntimeConfig = rules;
    arguments.PlayerCount = 2;
    arguments.Relay = hostsClient;
    host.Start(std::move(arguments));
    EXPECT_TRUE(Game.RunWhile([&] {
        step();
        return States.IsTransitioning();
    }));
    ASSERT_EQ(States.CurrentStateName(), GameStateGameplay::StateName);
    const auto config = std::dynamic_pointer_cast<const GameStateGameplay::GameplayGameStateConfig>(
        States.CurrentState().Config());
    // The local player is the guest, so the right team of the setup must now be on the left.
    EXPECT_EQ(config->Fight->Left.NickName, setup.Fight.Right.NickName);

    // The room holds two players again, and only the flag for started gameplay keeps the fight
    // from being entered a second time.
    handler->OnPlayerEnteredRoom();  // the opponent rejoins
    EXPECT_FALSE(States.IsTransitioning());

    // Another device has logged in. Returning home would end its session.
    auto& login = ManagerOf<platform::LoginManager>();
    base::FireAndForget(login.Logout());
    // Calls the handler directly and not through the manager, so the job and its connection remain
    // for the real loss below.
    handler->OnDisconnected(simulation::DisconnectCause::ClientTimeout);
    EXPECT_FALSE(States.IsTransitioning());
    const auto loggedIn = login.Login();
    EXPECT_TRUE(Game.RunWhile([&] {
        step();
        return !loggedIn.IsDone();
    }));

    auto& fighting = ManagerOf<modes::FightingManager>();
    // The duel has no setup from the server, so EnterGameplay hasn't registered the fight. It is
    // registered here to show at the end that losing the connection drops it.
    fighting.OnDuelStarted(setup.Fight.FightID);
    // Removes the game's own client from the room, so that this time the loss comes from the relay
    // and passes through the manager.
    Relay.Kick("duel", config->Client->ActorNumber(), "");
    EXPECT_TRUE(Game.RunWhile([&] {
        step();
        // Waits until the home state is both current and settled, since either alone could hold
        // too early.
        return States.CurrentStateName() != GameStateHome::StateName || States.IsTransitioning();
    }));
    // The player was in a fight, so a dialog must tell him that the connection is lost.
    EXPECT_FALSE(ui::ScreenManager::Instance()->TopOfOverlayStackID().empty());
    EXPECT_FALSE(ui::GameUIManager::Instance().Store.State()->HudVisibility)
        << "the HUD covered the loading screen";
    EXPECT_EQ(Manager.CurrentHandler(), nullptr);
    EXPECT_FALSE(fighting.ActiveFight());
}

}  // namespace
}  // namespace game
