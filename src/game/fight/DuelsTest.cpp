/*
 * Plays duels between the game under test and a second player in the same process. The two share a
 * local server for lobbies, invitations and friendship, and a loopback relay for the fights. The
 * fixture brings the game to its home screen, creates the rival, makes both friends and updates
 * the rival in each frame of the game. The test then goes through the ways to answer an invitation
 * and the ways a duel can end, and checks the screens, the notices and the status that the rival
 * sees.
 */
#include <gtest/gtest.h>

#include "game/client/ZEK.h"
#include "game/fight/MultiplayerManager.h"
#include "game/fight/SimulationContent.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/duels/DuelsManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/relay/FerroxManager.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/TestClient.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/hud/FightOffers.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/social/FriendsScreen.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordManager.h"
#include "toolkit/controls/Label.h"
#include "trov/services/characters/game/v1/characters.client.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "trov/services/duels/game/v1/duels.methods.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace game {
namespace {

using modes::DuoLobbyManager2, modes::InvitePtr, modes::InviteState;
using platform::CreateManager;
using simulation::InputButtons;

/// Another player on the same server, whose device fights by itself and uses all attacks in turn.
class Rival : public platform::TestPlayer {
    using Setup = trov::services::duels::game::v1::DuelSetup;

public:
    // Creates the rival with its own set of managers, separate from those of the game under test.
    Rival(localserver::Server& server, simulation::LoopbackRelay& relay)
        : TestPlayer(
              server, "rival",
              {CreateManager<platform::NotificationsManager>,
               CreateManager<platform::PlayerProfileManager>, CreateManager<modes::FerroxManager>,
               CreateManager<DuoLobbyManager2>, CreateManager<social::DiscordManager>}),
          _relay(relay) {
        // Only players with the same build are matched.
        SetAppVersion(ManagerOf<modes::FerroxManager>().AppVersion());
        for (auto* const manager : Root->GetManagersOfType<platform::LoginCallbacks>()) {
            // The login tasks are kept but not awaited here. The fixture runs frames until
            // `IsReady` instead.
            _logins.push_back(manager->OnLogin());
        }
        _start = Lobbies.CurrentLobbyCustomNotificationsAsObservable().WhereNotNull().Subscribe(
            [this](const modes::AnyPtr& start) {
                // A lobby can send other notifications too, so only those that unpack as a duel
                // setup start a fight. The setup is moved into the coroutine's parameter and thus
                // survives its suspensions.
                if (auto duel = modes::TryUnpack<Setup>(start)) (void)Fight(*std::move(duel));
            });
    }

    bool IsReady() const {
        const auto session = Discord.Session();
        return session && session->IsReady && Discord.IsIdle();
    }

    void SetAppVersion(const std::string& version) {
        Get<modes::FerroxManager>().SetAppVersion(version);
    }

    /// Chooses a hero for the current lobby and signals that the player is ready.
    base::Task<> GetReady() {
        const trov::services::characters::game::v1::CharactersServiceClient characters{
            Root->CallInvoker()};
        const auto heroes = co_await characters.GetCharacters({});
        trov::services::duels::game::v1::PlayerData data;
        auto& hero = *data.mutable_lobby_setup()->mutable_main_character();
        // Takes the first hero that the server returns, so the account must own at least one.
        hero.set_character_i_d(heroes.characters(0).i_d());
        hero.set_character_template_i_d(heroes.characters(0).template_i_d());
        hero.set_level(1);
        // The hero and the ready signal go out in one update, so the lobby never sees the rival
        // ready without a hero.
        data.set_ready(true);
        co_await Lobbies.CurrentLobby()->UpdateLobbyPlayerData(data, nullptr);
    }

    /// Sets the player's activity, so that accepted invitations lead to the lobby.
    void TellOf(const std::string& lobbyID) {
        social::IPresenceManager::Activity activity;
        activity.set_activity_id(lobbyID);
        activity.set_join_id(lobbyID);
        activity.set_current_players(1);
        activity.set_max_players(2);
        Discord.SetActivity(&activity);
    }

    void Update() {
        // The managers are updated even during a suspension. The rival's lobby and status go on
        // working while its relay client and its simulation stand still.
        Root->Update();
        if (IsSuspended) return;
        // There is no client before the first duel. It is serviced before the simulation, which
        // can then use what has just arrived.
        if (_client) _client->Service();
        _device.Update(1.0 / 60);
    }

    // Ends the session and leaves the relay, unlike `IsSuspended`, which keeps the connection
    // open. It needs the client that `Fight` creates.
    void Disappear() {
        _device.ShutdownAll();
        _client->Disconnect();
    }

    /// True while the device sends nothing, although the relay still counts the player as present.
    bool IsSuspended = false;
    // These references are set before the constructor's body runs, which already subscribes
    // through `Lobbies`.
    DuoLobbyManager2& Lobbies = Get<DuoLobbyManager2>();
    social::DiscordManager& Discord = Get<social::DiscordManager>();

private:
    // Joins the room named by the setup and starts the rival's side of the fight. The order
    // matters: the old session ends before its client is replaced, the start is acknowledged after
    // the room has been requested, and the handler for the started session is in place before the
    // session starts.
    base::Task<> Fight(Setup setup) {
        const auto duel = std::make_shared<const Setup>(std::move(setup));
        // The config is built from a part of the setup, and the pointer pair passes the owner
        // along with it.
        const auto config = co_await FightConfigFor({duel, &duel->fight_setup()}, true);
        const auto content = co_await SimulationContent::Load();
        const auto& room = duel->room_setup();
        _device.ShutdownAll();  // the previous session
        _client = _relay.CreateClient();
        _client->Connect({.FixedRegion = room.region()});
        _client->JoinOrCreateRoom(room.room_i_d(), {.MaxPlayers = 2});
        co_await Lobbies.AckStartMatch();

        const bool isHost = room.host_i_d() == Id;
        // The host plays the left team and the guest the right one. Each device adds just its own
        // team to the session.
        const simulation::RuntimePlayer team = isHost ? config->Fight->Left : config->Fight->Right;
        // Assigning replaces the handler of the previous duel, which had captured that duel's
        // team.
        _started = _device.GameStarted().Subscribe([team](simulation::Session* session) {
            session->AddPlayer(0, team);
            session->SendCommand(std::make_shared<simulation::CommandPlayerReady>());
            session->PollInput = [session](simulation::PlayerRef) {
                using enum InputButtons;
                constexpr InputButtons moves[] = {LightAttack, MediumAttack, LightAttack, Launcher};
                // Holds each attack for 11 frames and repeats after 44. Frame 100 gives 100 / 11 =
                // 9 and 9 % 4 = 1, which is the medium attack.
                return moves[session->PredictedFrame()->Number() / 11 % std::size(moves)];
            };
        });
        auto arguments = SimulationContent::ArgumentsFor(content, "rival");
        const auto rules = std::make_shared<simulation::RuntimeConfig>();
        rules->GameMode = simulation::TrovGameMode::PvP;
        // The map is chosen by the scene name in the config, so it follows the environment of the
        // setup.
        rules->Map.Id = content->Assets.IdOf("Lattix/DB/Maps/" + config->Scene);
        rules->SimulationConfig.Id = content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig");
        arguments.Mode = simulation::SessionMode::Multiplayer;
        arguments.RuntimeConfig = rules;
        // Two players take part in the session, although this device adds one. The other comes
        // over the relay.
        arguments.PlayerCount = 2;
        arguments.Relay = _client;
        _device.Start(std::move(arguments));
    }

    simulation::LoopbackRelay& _relay;
    RelayClientPtr _client;
    // A separate object instead of `Runners::Instance()`, which belongs to the game under test.
    // This keeps the two sessions of the process apart.
    simulation::Runners _device;
    std::vector<base::AnyTask> _logins;
    // Declared last and so destroyed first, before the client and the sessions that their
    // callbacks use.
    base::Subscription _start, _started;
};

// Holds the two players and the helpers that run frames until something has happened. `RunWhile`
// drives both sides, since the rival is updated by the game's frame callback.
class Duels : public testing::Test {
protected:
    Duels() {
        Relay.Regions = {{"eu", 24}};
        // Connects the game under test to the same relay object as the rival. This must happen
        // before the first duel creates a client.
        MultiplayerManager::Instance().CreateClient = [this] { return Relay.CreateClient(); };
        EXPECT_TRUE(Game.RunWhile([this] { return States.IsTransitioning(); }));
        Me = ManagerOf<platform::LoginManager>().LocalPlayerID();
        // The rival is created only now because the constructor needs the server of a game that
        // has already started.
        Opponent.emplace(Game.Server, Relay);
        Game.EachFrame = [this] { Opponent->Update(); };
        Time.emplace(Game);
        RunUntil([this] { return Opponent->IsReady(); });
        // Makes the two players friends: the rival asks and the player accepts. The last part of
        // the test ends this friendship again.
        const auto asked = Opponent->Discord.Invite(Me);
        RunUntil([&] { return asked.IsDone(); });
        const auto accepted = ManagerOf<social::ISocialListsManager>().Accept("rival");
        RunUntil([&] { return accepted.IsDone(); });
    }

    void RunUntil(const std::function<bool()>& isDone) {
        // A fatal assertion leaves just this helper, not the calling test, which goes on with its
        // next line. The message names the active screens, because a timeout alone wouldn't tell
        // where the game got stuck.
        ASSERT_TRUE(Game.RunWhile([&] { return !isDone(); }))
            << "active " << Screens().ActiveScreen() << ", top " << Screens().TopOfOverlayStackID();
    }
    void RunUntilActive(const std::string& screen) {
        RunUntil([&] {
            // The name may already match while the screen is still changing, so the state is
            // checked too.
            return Screens().ActiveScreen() == screen &&
                   Screens().CurrentState() == ui::ScreenStates::ShowingScreen;
        });
    }

    static ui::ScreenManager& Screens() { return *ui::ScreenManager::Instance(); }

    static void Tap(const char* button) {
        // Sends the click straight to the button inside the named element, which must exist on the
        // current screens.
        Screens().Root()->Q(button)->Q<ui::StandardButton>()->Send(toolkit::ClickEvent());
    }

    // The ways a duel can end. The first two end before a fight begins, so `Finish` is called for
    // the other three.
    enum class Ends {
        OpponentLeavesLobby,
        RelayIsDown,
        OpponentLeavesFight,
        OpponentIsSuspended,
        FightIsOver
    };

    /// Plays the duel that is about to begin and leaves the result screen. If the fight is over
    /// without the opponent leaving it, the server rejects the report, and the player must still
    /// see a result.
    void Finish(Ends end) {
        using namespace trov::services::duels::game::v1;
        // The state's name can change before the transition is over, so both are awaited.
        RunUntil([this] {
            return States.CurrentStateName() == GameStateGameplay::StateName &&
                   !States.IsTransitioning();
        });
        // Silences the rival's device and waits for the dialog that this causes. There must be no
        // result yet, since the rival might come back.
        const auto suspendOpponent = [this] {
            Opponent->IsSuspended = true;
            RunUntil([] { return Screens().TopOfOverlayStackID() == "ModalConfirmation"; });
            EXPECT_EQ(CompleteResult(), nullptr) << "the player is told why the fight stands still";
        };
        if (end == Ends::OpponentLeavesFight) {
            Opponent->Disappear();
        } else if (end == Ends::OpponentIsSuspended) {
            // The rival stays silent here, and after a while the player wins.
            suspendOpponent();
        } else {
            if (end == Ends::FightIsOver) {
                RunUntil([] { return !ui::FightOffers::Now().Leave; });  // the last knockout
                // The fight is already decided on the player's side, but the rival falls silent
                // before it is wrapped up. After the dialog has appeared, the rival returns and
                // the fight can end normally.
                suspendOpponent();
                Opponent->IsSuspended = false;
            }
            // From here on, the server refuses to resolve the duel, so the result screen must
            // appear without the server's answer.
            Game.Server.Handle(DuelsServiceMethods::ResolveDuel,
                               [](const auto&, localserver::Call&) -> ResolveDuelResponse {
                                   throw localserver::BadRequest("no");
                               });
        }
        EXPECT_NE(Game.ReadNotice(), "");
        RunUntil([] { return CompleteResult() != nullptr; });
        // The player wins if the rival left or stayed silent. After the rejected report, the
        // result must not claim a win. The null check matters because a timeout above doesn't stop
        // the test.
        EXPECT_EQ(CompleteResult() && CompleteResult()->DidWin(), end != Ends::FightIsOver);
        Tap("post-match-screen__continue-button");
        // Wakes the rival's device for the next duel.
        Opponent->IsSuspended = false;
    }

    // Declared before the rival, which keeps a reference to it, and therefore destroyed after it.
    simulation::LoopbackRelay Relay;
    TestGame Game{TestGame::AtHome()};
    GameStateManager& States = *GameStateManager::Instance();
    std::string Me;
    // Optional, because the rival can't be built together with the other members: it needs the
    // game to have reached its home screen.
    std::optional<Rival> Opponent;
    std::optional<FrameClock> Time;
};

// Goes through the life of invitations first and through complete duels afterwards, all in one
// game. Each step must leave both players without a lobby, because the next step begins from
// there.
TEST_F(Duels, CanBeDeclinedLeftAndFoughtOverTheRelay) {
    const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
    // Saves a team for duels in advance, so that the selection screen has a main hero and the
    // ready button can be used later.
    ui::MissionStartHelper::SaveSelectedTeamMembers(
        "duel", {{(*heroes.begin())->ID(), ui::RosterPosition::Main}});
    InvitePtr invite;
    // Follows the invitation as the rival sees it. The variable is declared before the
    // subscription, so it outlives the callback.
    const auto invites = Opponent->Discord.InviteEventAsObservable().Subscribe(
        [&](const InvitePtr& each) { invite = each; });
    const auto challenge = [&] {
        // Forgets the previous invitation. Otherwise, the wait below could be satisfied by an old
        // one.
        invite = nullptr;
        ui::GameUIManager::SendUIMessage(ui::TrovSendDuelInvite("rival", ""));
        RunUntilActive("DuelFighterSelectScreen");
        RunUntil([&] { return invite && invite->State() == InviteState::Pending; });
    };
    // Challenging an unknown player shows a notice and leaves the player on the home screen.
    ui::GameUIManager::SendUIMessage(ui::TrovSendDuelInvite("nobody", ""));
    EXPECT_NE(Game.ReadNotice(), "");
    RunUntilActive("HomeMenuScreen");
    EXPECT_TRUE(ManagerOf<modes::FerroxManager>().Regions()) << "the lobby requests the regions";

    Screens().ShowScreen<ui::PvPHubScreen>(std::make_shared<ui::PvPHubScreenData>());
    RunUntilActive("PvPHubScreen");
    challenge();
    std::string shown;
    // Records the status text that the rival sees for the player. Later waits compare it to check
    // what friends are shown.
    const auto presence = Opponent->Discord.ObservePresence(Me).Subscribe(
        [&](const social::PresencePtr& now) { shown = now->rich_presence().status(); });
    RunUntil([&] { return shown == "Waiting in a lobby"; });
    const auto declined = Opponent->Discord.RejectInvite(invite);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "declined", Game.ReadNotice());
    // After the refusal, the player returns to the screen from which the challenge was sent, and
    // the status follows.
    RunUntilActive("PvPHubScreen");
    RunUntil([&] { return shown == "In menus"; });
    ui::BackButtonManager::Get().TryGoBack();
    RunUntilActive("HomeMenuScreen");

    // The opponent invites the player, who first declines, then accepts and leaves the lobby again,
    // and then challenges the waiting opponent instead of accepting. Finally, the lobby belongs
    // to another version of the game.
    enum class Answer { Decline, Accept, Challenge, AcceptOtherVersion };
    using enum Answer;
    for (const Answer answer : {Decline, Accept, Challenge, AcceptOtherVersion}) {
        SCOPED_TRACE(static_cast<int>(answer));
        // The other version applies just while the lobby is created. It is set back right
        // afterwards, so that later lobbies match again.
        if (answer == AcceptOtherVersion) Opponent->SetAppVersion("0.1");
        const auto lobby = Opponent->Lobbies.CreateOrJoinLobby(Me, "");
        RunUntil([&] { return lobby.IsDone(); });
        Opponent->SetAppVersion(ManagerOf<modes::FerroxManager>().AppVersion());
        // The activity must name the lobby before the invitation is sent, because accepting leads
        // to the lobby named there.
        Opponent->TellOf(lobby.Get()->LobbyID());
        const auto sent = Opponent->Discord.SendInvite(Me, "");
        InvitePtr received;
        const auto receives =
            ManagerOf<modes::IInvitesManager>().InviteEventAsObservable().Subscribe(
                [&](const InvitePtr& each) { received = each; });
        RunUntil([&] { return received && received->State() == InviteState::Pending; });
        // Finds the toast with the invitation by its text, or returns null. It searches anew on
        // each call, so it can also be used to wait for the toast to disappear.
        const auto question = [] {
            const auto toasts = Screens().ToastContainer()->All<ui::TrovToast>();
            const auto found = std::ranges::find_if(toasts, [](ui::TrovToast* toast) {
                return toast->Q<toolkit::Label>("description")->Text().find("challenged you") !=
                       std::string::npos;
            });
            return found == toasts.end() ? nullptr : *found;
        };
        RunUntil([&] { return question() != nullptr; });
        // Challenging a player who is already waiting must lead into that player's lobby, exactly
        // as the accept button does. Both answers therefore share the checks at the end of the
        // loop.
        if (answer == Challenge) {
            ui::GameUIManager::SendUIMessage(ui::TrovSendDuelInvite("rival", ""));
        } else {
            question()
                ->Q(answer == Decline ? "cancel-button" : "accept-button")
                ->Q<ui::ContextMenuButtonItem>()
                ->ButtonCallback();
        }
        if (answer == Decline) {
            // The refusal must reach the sender's copy of the invitation, and the toast must go.
            // The player stays on the home screen.
            RunUntil([&] { return sent.Get()->State() == InviteState::Declined && !question(); });
            EXPECT_EQ(Screens().ActiveScreen(), "HomeMenuScreen");
            continue;
        }
        if (answer == AcceptOtherVersion) {
            EXPECT_PRED_FORMAT2(testing::IsSubstring, "not compatible", Game.ReadNotice());
            // The player never entered this lobby, so the rival has to leave it itself. Otherwise,
            // the next part would begin with the rival still in a lobby.
            base::FireAndForget(lobby.Get()->LeaveLobby());
            RunUntil([&] { return Opponent->Lobbies.CurrentLobby() == nullptr; });
            continue;
        }
        RunUntilActive("DuelFighterSelectScreen");
        // Lets the game run on, so that a toast that lingers or returns is noticed.
        Game.Application->Run(90);
        EXPECT_EQ(question(), nullptr) << "it has been answered";
        ui::BackButtonManager::Get().TryGoBack();
        EXPECT_PRED_FORMAT2(testing::IsSubstring, "ABANDON", Game.ReadNotice());
        RunUntilActive("HomeMenuScreen");
        // The rival does nothing here. Its lobby must end because the player has left.
        RunUntil([&] { return Opponent->Lobbies.CurrentLobby() == nullptr; });
    }

    // Both invite each other at the same time. The player joins the opponent, who has a higher ID.
    const auto crossed = Opponent->Lobbies.CreateOrJoinLobby(Me, "");
    RunUntil([&] { return crossed.IsDone(); });
    Opponent->TellOf(crossed.Get()->LobbyID());
    // Now each player has a lobby of their own and an invitation from the other on the way.
    challenge();
    const auto sent = Opponent->Discord.SendInvite(Me, "");
    // A connected guest in the rival's lobby proves that the player gave up the other lobby and
    // came over.
    RunUntil([&] { return crossed.Get()->Guest()->IsConnected(); });
    RunUntilActive("DuelFighterSelectScreen");
    base::FireAndForget(crossed.Get()->LeaveLobby());
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "left", Game.ReadNotice());
    RunUntilActive("HomeMenuScreen");

    // However a duel ends, the player returns to the screen where it began, and friends see the
    // correct status.
    Screens().ShowScreen<ui::PvPHubScreen>(std::make_shared<ui::PvPHubScreenData>());
    RunUntilActive("PvPHubScreen");
    // The screen and the status change independently, so a duel counts as left once both are
    // right.
    const auto isBack = [&] {
        RunUntilActive("PvPHubScreen");
        RunUntil([&] { return shown == "In menus"; });
    };
    using enum Ends;
    for (const Ends end : {OpponentLeavesLobby, RelayIsDown, OpponentLeavesFight,
                           OpponentIsSuspended, FightIsOver}) {
        SCOPED_TRACE(static_cast<int>(end));
        challenge();
        const auto accepted = Opponent->Discord.AcceptInvite(invite);
        RunUntil([&] { return accepted.IsDone(); });
        // Accepting the invitation merely yields the lobby's ID. Joining the lobby is a step of
        // its own.
        const auto lobby = Opponent->Lobbies.Connect(accepted.Get().LobbyID);
        RunUntil([&] { return lobby.IsDone(); });
        if (end == OpponentLeavesLobby) {
            base::FireAndForget(lobby.Get()->LeaveLobby());
            EXPECT_PRED_FORMAT2(testing::IsSubstring, "left", Game.ReadNotice());
            isBack();
            continue;
        }
        // Sets the region for each duel anew, so the failure in one round doesn't carry over to
        // the next. The change comes after both have joined the lobby but before they are ready,
        // and makes the connection to the relay fail.
        Relay.Regions = {{end == RelayIsDown ? "asia" : "eu", 24}};
        auto& duels = ManagerOf<modes::DuelsManager>();
        // The saved hero arrives in the lobby after a delay, and the player can't get ready
        // without it.
        RunUntil([&] { return duels.SelfMainCharacter() != nullptr; });
        Tap("duel-fighter-select-screen__ready-button");
        if (end == FightIsOver) {
            // Opening a chat withdraws the player's readiness. If the opponent is faster, the duel
            // starts all the same.
            RunUntil([&] { return duels.SelfIsReady(); });
            Screens().ShowScreen<ui::FriendsScreen>(std::make_shared<ui::FriendsScreenData>());
            // Checks that the readiness was really withdrawn before it is given again.
            RunUntil([&] { return !duels.SelfIsReady(); });
            // The selection screen is covered by the chat, so the readiness is set through the
            // manager and not by a tap. The call isn't awaited, so the rival may be ready first.
            base::FireAndForget(duels.SetLobbyPlayerReady(true));
        }
        // The duel starts when both are ready, so the rival follows after the player's own steps
        // are done.
        base::FireAndForget(Opponent->GetReady());
        if (end == RelayIsDown) {
            EXPECT_PRED_FORMAT2(testing::IsSubstring, "Unable to connect", Game.ReadNotice());
        } else {
            // The status must say that the player is in a duel before the fight is played to its
            // end.
            RunUntil([&] { return shown == "In a duel"; });
            Finish(end);
        }
        if (end == FightIsOver) {
            // The duel began while the chat was open, so the player returns there and needs one
            // more step back to the hub.
            RunUntilActive("FriendsScreen");
            ui::BackButtonManager::Get().TryGoBack();
        }
        isBack();
    }

    // The player ends the friendship while the opponent is waiting for an answer.
    const auto last = Opponent->Lobbies.CreateOrJoinLobby(Me, "");
    RunUntil([&] { return last.IsDone(); });
    Opponent->TellOf(last.Get()->LobbyID());
    // Keeps the sender's view of the invitation, in which the outcome must appear.
    const auto unanswered = Opponent->Discord.SendInvite(Me, "");
    modes::Invites received;
    const auto receives =
        ManagerOf<modes::IInvitesManager>().ReceivedInvitesAsObservable().Subscribe(
            [&](const modes::Invites& all) { received = all; });
    // The invitation must have reached the player before the friendship ends. Otherwise, there
    // would be nothing to decline.
    RunUntil([&] { return !received.empty(); });
    ui::GameUIManager::SendUIMessage(
        ui::TrovFriendsListMessage(ui::FriendsListOp::Remove, std::string("rival")));
    // Ending the friendship must answer the open invitation, so the rival doesn't go on waiting.
    RunUntil([&] { return unanswered.Get()->State() == InviteState::Declined; });
}

}  // namespace
}  // namespace game
