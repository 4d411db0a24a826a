/*
 * Plays matchmaking, lobbies, invites and bot matches through real client managers against a local
 * server in the same process. The fixture puts the assets on the server and then logs in two
 * players, `me` and `you`, whose heroes come from these assets. Most tests bring both into one
 * lobby, mark them as ready and look at the duel setup or at the reason why the lobby ended.
 * Waiting periods pass when a test advances the clock, whereas messages are awaited by running the
 * main thread.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "localserver/AssetsService.h"
#include "localserver/CharactersService.h"
#include "localserver/DuelSetups.h"
#include "localserver/InvitesService.h"
#include "localserver/ListsService.h"
#include "localserver/MatchMakingService.h"
#include "modes/invites/InvitesManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakerDiagnosticManager.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "social/assets/lists/common/lists.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/characters/game/v1/characters.client.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace trov::services::duels::game::v1;
using multiplayer::services::duo_lobbies::game::v2::CreateOrJoinRequest;
using platform::CreateManager;
using platform::Parse;

const platform::TestPlayer::ManagerTypes managers = {CreateManager<platform::NotificationsManager>,
                                                     CreateManager<platform::PlayerProfileManager>,
                                                     CreateManager<FerroxManager>,
                                                     CreateManager<DuoLobbyManager2>,
                                                     CreateManager<MatchMakingManager>,
                                                     CreateManager<InvitesManager>,
                                                     CreateManager<MatchMakerDiagnosticManager>};

/// A logged-in player with a hero for the duel.
struct Duelist {
    // Needs a client whose managers exist and a server that already has the new player's assets,
    // because the first owned character is read here.
    Duelist(platform::TestPlayer& client, localserver::NotificationsService& pushes)
        : Client(client), Pushes(pushes) {
        // Both players get the same version, as an invite to a client with another version is
        // declined.
        Client.Get<FerroxManager>().SetAppVersion("1");
        LogIn();
        const trov::services::characters::game::v1::CharactersServiceClient characters{
            Client.Root->CallInvoker()};
        const auto heroes = characters.GetCharacters({}).Response().Get();
        // Refers into `Data`, so the setters below complete the setup that is later sent to the
        // server.
        auto& hero = *Data.mutable_lobby_setup()->mutable_main_character();
        hero.set_character_i_d(heroes.characters(0).i_d());
        // Template and level repeat the fixture's `new-player` entry, which grants `aska` at level
        // 7. Only the character ID has to be asked for.
        hero.set_character_template_i_d("aska");
        hero.set_level(7);
    }

    /// Logs in and waits until push notifications can be received.
    void LogIn() {
        Pushes.Forget(Client.Id);
        // Each manager's login is completed before the next one starts.
        for (auto* const manager : Client.Root->GetManagersOfType<platform::LoginCallbacks>()) {
            manager->OnLogin().Get();
        }
        // The logins can be done before the push connection stands, and the tests depend on pushes
        // from their first step.
        base::RunFramesUntil([this] { return Pushes.IsConnected(Client.Id); });
    }
    // The task yields the ticket ID, which tests compare with the ticket in later notifications to
    // tell one search from another.
    base::Task<std::string> Search(const std::string& mode = "open") {
        return Client.Get<MatchMakingManager>().Start(mode, &Data, nullptr, nullptr);
    }
    /// Marks the player as ready in the lobby.
    void GetReady() {
        // The flag stays in `Data`, so a later search sends it too unless the test resets `Data`.
        Data.set_ready(true);
        Lobbies.CurrentLobby()->UpdateLobbyPlayerData(Data, nullptr).Get();
    }
    DuelSetup Start() {
        // Skips the null that stands for no notification. The notification must hold a
        // `DuelSetup`, as the result is dereferenced.
        const auto start =
            base::FirstAsync(Lobbies.CurrentLobbyCustomNotificationsAsObservable().WhereNotNull());
        return *TryUnpack<DuelSetup>(start.Get());
    }
    /// Waits for the invite with this ID and returns it.
    InvitePtr Receive(const std::string& id) {
        // The invite arrives by push, so the list is read again on each pass. Comparing IDs keeps
        // other invites in the list from being taken for it.
        InvitePtr found;
        base::MainThread::PumpUntil([&] {
            for (const auto& invite :
                 base::FirstAsync(Invites.ReceivedInvitesAsObservable()).Get()) {
                if (invite->ID() == id) found = invite;
            }
            return found != nullptr;
        });
        return found;
    }

    platform::TestPlayer& Client;
    localserver::NotificationsService& Pushes;
    // This and the next member are initialised from `Client`, which must therefore stay declared
    // above them.
    DuoLobbyManager2& Lobbies = Client.Get<DuoLobbyManager2>();
    InvitesManager& Invites = Client.Get<InvitesManager>();
    PlayerData Data;
};

// GoogleTest builds a new fixture for each test, so lobbies, tickets and changed assets don't
// carry over.
class MeetingTest : public testing::Test {
protected:
    MeetingTest() {
        using trov::assets::characters::common::Template;
        // The services are requested just for the effect of the call; the results aren't used.
        client.Server.Get<localserver::MatchMakingService>();
        client.Server.Get<localserver::InvitesService>();
        for (const std::string id : {"aska", "torv"}) {
            client.Assets.Put("characters", id, Parse<Template>("ownable: true"));
        }
        // Has to be in place before the duelists are created below, since their constructor reads
        // the character that this entry grants.
        client.Assets.Put("server-economy", "new-player",
                          Parse<zek::assets::brokerage::common::BrokerageListAsset>(
                              "entries {type: 'chr' i_d: 'aska' quantity: '1' "
                              "extras {key: 'lvl' value {number_value: 7}}}"));
        // `open` sets no level, so heroes fight at their own level 7. `even` fixes it at 20, which
        // lets tests see from the level which rules applied.
        client.Assets.Put("matchmaking", "open", Parse<MatchMakingManager::GameMode>("id: 'open'"));
        client.Assets.Put("matchmaking", "even",
                          Parse<MatchMakingManager::GameMode>("id: 'even' fixed_level: 20"));
        me.emplace(client, client.Pushes);
        you.emplace(other, client.Pushes);
    }

    /// Lets both players search for an opponent and join the same lobby. If `isJoinedByBoth` is
    /// false, only `me` joins it.
    void Meet(const std::string& mode, bool isJoinedByBoth = true) {
        // Holds the pending notifications, `me` first and `you` second. Each is subscribed to
        // before that player's search starts, so it can't be missed.
        std::vector<base::Task<MatchMakingManager::JoinLobbyNotification>> found;
        for (Duelist* const player : {&*me, &*you}) {
            found.push_back(base::FirstAsync(
                player->Client.Get<MatchMakingManager>().OnJoinLobbyNotification()));
            EXPECT_NE(player->Search(mode).Get(), "");
        }
        // Enough to pair two searching players, and far less than the 18 seconds after which tests
        // with a lone player expect a bot.
        client.Clock.Advance(3s);
        me->Lobbies.Connect(found[0].Get().lobby_id()).Get();
        // Without this call the second player has been matched but never connects to the lobby.
        if (isJoinedByBoth) you->Lobbies.Connect(found[1].Get().lobby_id()).Get();
    }

    /// Advances the clock as long as `goesOn` returns true, giving messages between client and
    /// server time to arrive.
    void PassTimeWhile(const std::function<bool()>& goesOn) {
        // The condition is checked before each step, so no time passes if it is false at the
        // start. It must become false at some point, as there is no other limit.
        while (goesOn()) {
            client.Clock.Advance(1s);
            client.Get<platform::ClockManager>().Sync().Get();
        }
    }

    // The order matters: `other` uses this client's server, and the duelists refer to both
    // clients. Members are destroyed in reverse, so the duelists go first.
    platform::TestClient client{managers};
    platform::TestPlayer other{client.Server, "you", managers};
    // Optional, because they can only be created once the constructor has put the assets on the
    // server.
    std::optional<Duelist> me, you;
};

// Both heroes are sent with level 7, so a level of 20 in the setup shows that the mode's fixed
// level was applied.
TEST_F(MeetingTest, TwoSearchingPlayersMeetInALobbyAndGetTheSameSetup) {
    Meet("even");
    for (const Duelist* const player : {&*me, &*you}) {
        const DuoLobbyPtr met = player->Lobbies.CurrentLobby();
        EXPECT_EQ(met->TryGetGameModeData<MatchMakingManager::GameMode>()->id(), "even");
        EXPECT_TRUE(met->Self()->TryGetPlayerData<PlayerData>()->has_lobby_setup());
    }
    // Kept, because `CurrentLobby()` becomes null when the lobby ends, while this object still
    // tells the reason.
    const auto mine = me->Lobbies.CurrentLobby();
    EXPECT_EQ(mine->Opponent()->PlayerID(), "you");

    me->GetReady();
    you->GetReady();
    const DuelSetup start = me->Start();
    // Protobuf messages have no `==`, so the serialized bytes are compared.
    EXPECT_EQ(start.SerializeAsString(), you->Start().SerializeAsString());
    EXPECT_EQ(start.fight_setup().left().main().level(), 20);
    EXPECT_EQ(start.fight_setup().right().main().template_i_d(), "aska");
    EXPECT_FALSE(start.room_setup().is_bot_match());

    // Both clients confirm the start. The lobby then has to close by itself with success as its
    // reason.
    me->Lobbies.AckStartMatch().Get();
    you->Lobbies.AckStartMatch().Get();
    PassTimeWhile([&] { return me->Lobbies.CurrentLobby() != nullptr; });
    const auto reason = base::FirstAsync(mine->DestroyReasonAsObservable()).Get();
    EXPECT_EQ(reason->Reason,
              multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_SUCCESS);
}

TEST_F(MeetingTest, OpponentsAreAmongEachOthersRecentPlayers) {
    // Friends can also find the lobby through an invite on Discord, which this server doesn't see.
    you->Lobbies.Connect(me->Lobbies.CreateOrJoinLobby("you", "").Get()->LobbyID()).Get();
    // Reads the list on the server, inside `Run` for the given player, and not through a client.
    const auto recent = [this](const std::string& id) {
        return client.Server.Players.Run(id, [this](localserver::Player& player) {
            return client.Server.Get<localserver::ListsService>().Members(
                player, social::assets::lists::common::LIST_TYPE_RECENT_PLAYERS);
        });
    };
    EXPECT_EQ(recent("me"), std::vector<std::string>{"you"});
    EXPECT_EQ(recent("you"), std::vector<std::string>{"me"});
}

// Each round meets with a valid hero and spoils it only afterwards, so the bad data reaches the
// server through the lobby update.
TEST_F(MeetingTest, AnInvalidHeroIsBlamedOnThePlayerWhoSentIt) {
    // Copied before the first change. Restoring it removes the spoiled field and also the `ready`
    // flag from the round before.
    const PlayerData valid = you->Data;
    for (const char* const change : {"character_i_d: 'mine'", "power_level: 2147483647"}) {
        you->Data = valid;
        Meet("open");
        const auto lobby = me->Lobbies.CurrentLobby();
        // Merging replaces only the field named in `change`. With the first one, the character ID
        // becomes `mine`, while template `aska` and level 7 stay.
        you->Data.mutable_lobby_setup()->mutable_main_character()->MergeFrom(
            Parse<LobbyCharacter>(change));
        you->GetReady();
        me->GetReady();
        PassTimeWhile([&] { return me->Lobbies.CurrentLobby() != nullptr; });
        // `me` is the one who asks, so the reason must name the other player and not just the
        // local one.
        EXPECT_EQ(base::FirstAsync(lobby->DestroyReasonAsObservable()).Get()->PlayerID, "you")
            << change;
    }
}

TEST_F(MeetingTest, APlayerCannotChangeTheRules) {
    // Lets `you` send other rules, makes both players ready and returns the level that the duel
    // really uses.
    const auto levelAfter = [this](const char* change) {
        const auto mode = Parse<MatchMakingManager::GameMode>(change);
        you->Lobbies.CurrentLobby()->UpdateLobbyGameModeData(mode).Get();
        you->GetReady();
        me->GetReady();
        return me->Start().fight_setup().left().main().level();
    };
    Meet("even");
    // `open` has no fixed level, so 7 would come out if the change were accepted. The level stays
    // at 20.
    EXPECT_EQ(levelAfter("id: 'open'"), 20);
    you->Lobbies.Connect(me->Lobbies.CreateOrJoinLobby("you", "").Get()->LobbyID()).Get();
    // This lobby comes from a direct invitation instead of a search. A fixed level of 1 is sent,
    // but the hero keeps its own 7.
    EXPECT_EQ(levelAfter("id: 'open' fixed_level: 1"), 7);
}

// Here the matchmaking manager is logged out as well. The next test ends just the connection, and
// there the search has to survive.
TEST_F(MeetingTest, ASearchEndsWithTheLogout) {
    me->Search().Get();
    client.Get<platform::NotificationsManager>().OnLogout().Get();
    client.Get<MatchMakingManager>().OnLogout().Get();
    base::RunFramesUntil([&] { return !client.Pushes.IsConnected("me"); });
    // Long enough for the first search to end in a bot match if it were still running.
    client.Clock.Advance(18s);  // no other player searches in this time

    // Subscribed after that wait and before the new login. A leftover match from the first search
    // would arrive here with the old ticket and fail the comparison below.
    const auto found = base::FirstAsync(client.Get<MatchMakingManager>().OnBotMatchNotification());
    me->LogIn();
    const std::string ticket = me->Search().Get();
    client.Clock.Advance(18s);  // no other player searches in this time
    EXPECT_EQ(found.Get().ticket_id(), ticket);
}

TEST_F(MeetingTest, ASearchContinuesAfterALostConnection) {
    auto& connection = client.Get<platform::NotificationsManager>();
    // Subscribed before the search, because the result may arrive as soon as the connection is
    // back.
    const auto found = base::FirstAsync(client.Get<MatchMakingManager>().OnBotMatchNotification());
    const std::string ticket = me->Search().Get();
    connection.OnLogout().Get();
    base::RunFramesUntil([&] { return !client.Pushes.IsConnected("me"); });
    // The match falls due while the player can't receive pushes, so it has to be delivered after
    // the login below.
    client.Clock.Advance(18s);  // no other player searches in this time
    connection.OnLogin().Get();
    EXPECT_EQ(found.Get().ticket_id(), ticket);
}

// Servers that open the same folder one after another stand for restarts. After no pause, the
// second server must finish the search with its ticket and the third must find nothing. After 24
// hours, neither may continue it.
TEST_F(MeetingTest, ASearchContinuesAfterARestartOfTheServer) {
    const base::TestFolder folder;
    client.Server.Players.Open(folder.Path());
    const auto mode =
        Parse<MatchMakingManager::GameMode>("id: 'free' team_select_mode: TEAM_SELECT_MODE_FREE");
    client.Assets.Put("matchmaking", "free", mode);
    for (const base::Ticks pause : {base::Ticks(0s), base::Ticks(24h)}) {
        const std::string ticket = me->Search("free").Get();
        // The first server object stays alive, so its timers are stopped to leave the search to
        // the next one.
        client.Server.Players.EndTimers();
        client.Clock.Advance(pause);
        // The search ends on the second server, so the third one doesn't continue it again.
        for (const std::string& expected : {pause == 0s ? ticket : "", std::string()}) {
            // Created anew in each round and destroyed at its end, so only one of these servers
            // has the folder open at a time.
            localserver::Server next;
            next.Players.Open(folder.Path());
            // The new server doesn't have the assets given to the first one, so the mode is put
            // there again.
            next.Get<localserver::AssetsService>().Put("matchmaking", "free", mode);
            next.Get<localserver::MatchMakingService>();
            std::string found;
            // No client is connected to this server, so its pushes are caught here. In this mode
            // even a lone player's search ends with a lobby notification and not with a bot match.
            next.Players.SetPushes([&](const std::string&, const google::protobuf::Message& push) {
                using Match = MatchMakingManager::JoinLobbyNotification;
                if (const auto* const match = dynamic_cast<const Match*>(&push)) {
                    found = match->ticket_id();
                }
            });
            client.Clock.Advance(15s);
            // `found` stays empty if no match was pushed, which is what the empty expectation
            // checks.
            EXPECT_EQ(found, expected);
        }
    }
}

// The bot's hero must follow the same rules as the player's: both have level 7 in `open` and 20 in
// `even`.
TEST_F(MeetingTest, ALoneSearchingPlayerGetsABot) {
    auto& matches = client.Get<MatchMakingManager>();
    for (const auto& [mode, level] : {std::pair("open", 7), std::pair("even", 20)}) {
        const auto found = base::FirstAsync(matches.OnBotMatchNotification());
        EXPECT_NE(me->Search(mode).Get(), "");
        EXPECT_EQ(client.Get<MatchMakerDiagnosticManager>().InvokeMatchMaker(mode).Get(), 0);
        client.Clock.Advance(18s);  // no other player searches in this time
        const auto setup =
            zek::assets::proto2any::common::Unpack<BotSetup>(found.Get().game_setup());
        EXPECT_TRUE(setup.duel_setup().room_setup().is_bot_match());
        const auto& fight = setup.duel_setup().fight_setup();
        EXPECT_EQ(fight.left().main().level(), level);
        EXPECT_EQ(fight.right().main().level(), level);
        // The setup describes the bot twice, as a fighter and as a lobby setup, and both must name
        // the same hero.
        EXPECT_EQ(fight.right().main().template_i_d(),
                  setup.bot_setup().main_character().character_template_i_d());
        EXPECT_TRUE(fight.right().has_ai_profile());
        // An empty ticket shows that the search is over, so the next round can start another.
        EXPECT_EQ(base::FirstAsync(matches.CurrentTicketId()).Get(), "");
    }
}

TEST_F(MeetingTest, TheBotChoosesAllowedHeroesWithoutDuplicates) {
    using trov::assets::characters::common::Template;
    // `aska` and `deep` share a name key and count as the same hero. `hedda` has rarity 5, above
    // the mode's limit of 3. The only possible team is therefore `torv` with one of the first two.
    client.Assets.Put("characters", "aska", Parse<Template>("ownable: true name_key: 'aska'"));
    client.Assets.Put("characters", "deep", Parse<Template>("ownable: true name_key: 'aska'"));
    client.Assets.Put("characters", "hedda", Parse<Template>("ownable: true rarity: 5"));
    client.Assets.Put("characters", "torv",
                      Parse<Template>("ownable: true special_moves {special_move_i_d: 'furnace'}"));
    const auto mode =
        Parse<MatchMakingManager::GameMode>("fixed_stats {stat_id: 'max_rarity' value: 3}");
    // The bot takes over levels from this team. The power level is set so that the comparison
    // below would show it if it were copied, too.
    const auto mine = Parse<LobbySetup>(
        "main_character {level: 7 oversurge_level: 2 power_level: 900 special_move_1 {level: 4}} "
        "bench_character {level: 7 oversurge_level: 2 power_level: 900 special_move_1 {level: 4}}");
    // The choice varies from call to call, so a single team could be right by luck.
    for (int i = 0; i < 30; ++i) {
        const LobbySetup team =
            client.Server.Get<localserver::DuelSetups>().HeroesAgainst(mine, &mode);
        // `torv` may be the main or the bench hero, so the two are sorted before they are checked.
        const bool isTorvFirst = team.main_character().character_template_i_d() == "torv";
        const LobbyCharacter& torv = isTorvFirst ? team.main_character() : team.bench_character();
        const LobbyCharacter& aska = isTorvFirst ? team.bench_character() : team.main_character();
        // Comparing the whole text also rules out extra fields. Level 7, oversurge level 2 and
        // move level 4 come from `mine`, and the move's ID `furnace` comes from the template.
        EXPECT_EQ(torv.ShortDebugString(),
                  "character_template_i_d: \"torv\" level: 7 oversurge_level: 2 "
                  "special_move_1 { special_move_i_d: \"furnace\" level: 4 }");
        EXPECT_TRUE(aska.character_template_i_d() == "aska" ||
                    aska.character_template_i_d() == "deep");
    }
}

TEST_F(MeetingTest, InvitesCanBeAcceptedDeclinedWithdrawnOrExpire) {
    // A client whose requests were never answered may have created lobbies that it doesn't know.
    const multiplayer::services::duo_lobbies::game::v2::DuoLobbyServiceClient lobbies{
        client.Root->CallInvoker()};
    // Sent around the manager, so the client has no record of these lobbies. Creating one through
    // the manager must still work afterwards.
    for (int i = 0; i < 5; ++i) {
        lobbies.CreateOrJoin(Parse<CreateOrJoinRequest>("guest_i_d: 'you' app_version: '1'"))
            .Response()
            .Get();
    }
    me->Lobbies.CreateOrJoinLobby("you", "").Get();
    // Returns the same invite as seen by the sender and by the receiver, two objects that are
    // updated separately.
    const auto invite = [this] {
        const auto sent = me->Invites.SendInvite("you", "").Get();
        return std::pair(sent, you->Receive(sent->ID()));
    };
    // Doesn't advance the clock, so the state has to change through messages and not by running
    // out of time.
    const auto waitFor = [](const InvitePtr& invite, InviteState state) {
        base::MainThread::PumpUntil([&] { return invite->State() == state; });
    };
    const auto [declined, toDecline] = invite();
    you->Invites.RejectInvite(toDecline).Get();
    waitFor(declined, InviteState::Declined);

    const auto [withdrawn, received] = invite();
    me->Invites.CancelInvite(withdrawn->ID()).Get();
    waitFor(received, InviteState::Cancelled);
    // Accepting fails even though the receiver still holds the invite object.
    EXPECT_THROW(you->Invites.AcceptInvite(received).Get(), InviteExpiredException);

    // The receiver's client now has another version than the lobby. The helper isn't used here,
    // because it would wait for the invite to appear in the receiver's list.
    other.Get<FerroxManager>().SetAppVersion("2");
    const auto foreign = me->Invites.SendInvite("you", "").Get();
    waitFor(foreign, InviteState::DeclinedIncompatibleAppVersion);
    // Set back only after the invite was declined, and before the next one, which has to be
    // accepted.
    other.Get<FerroxManager>().SetAppVersion("1");

    const auto [accepted, toAccept] = invite();
    const auto answer = you->Invites.AcceptInvite(toAccept).Get();
    EXPECT_EQ(answer.PlayerID, "me");
    // The answer carries the lobby's ID. Accepting doesn't connect the player by itself; that is
    // the separate step below.
    const auto lobbyID = TryUnpack<DuelInviteAcceptedData>(answer.Data)->lobby_i_d();
    EXPECT_EQ(you->Lobbies.Connect(lobbyID).Get()->LobbyID(),
              me->Lobbies.CurrentLobby()->LobbyID());
    waitFor(accepted, InviteState::Accepted);

    const auto [useless, intoNothing] = invite();
    // Ending the lobby must withdraw its open invite on both sides.
    me->Lobbies.CurrentLobby()->DestroyLobby().Get();
    waitFor(useless, InviteState::Cancelled);
    waitFor(intoNothing, InviteState::Cancelled);

    const auto [late, toForget] = invite();
    // Goes on while either side is pending, since the two objects may learn of the expiry at
    // different moments.
    PassTimeWhile([&, &sent = late, &received = toForget] {
        return sent->State() == InviteState::Pending || received->State() == InviteState::Pending;
    });
    EXPECT_EQ(late->State(), InviteState::Expired);
    EXPECT_EQ(toForget->State(), InviteState::Expired);
    EXPECT_TRUE(base::FirstAsync(you->Invites.ReceivedInvitesAsObservable()).Get().empty());
}

TEST_F(MeetingTest, ALobbyClosesIfTheOtherPlayerDoesNotJoin) {
    // Returns how much time passes until `lobby` is no longer the current one. The clock advances
    // one second at a time.
    const auto endOf = [this](const DuoLobbyPtr& lobby) {
        const base::UtcTime start = base::Clock::Now();
        PassTimeWhile([&] { return me->Lobbies.CurrentLobby() == lobby; });
        return base::Clock::Now() - start;
    };
    // Accepting without connecting doesn't count as joining, so the same limit applies to both
    // cases.
    for (const bool isAccepted : {false, true}) {
        const auto lobby = me->Lobbies.CreateOrJoinLobby("you", "").Get();
        const auto invite = you->Receive(me->Invites.SendInvite("you", "").Get()->ID());
        if (isAccepted) you->Invites.AcceptInvite(invite).Get();
        EXPECT_LE(endOf(lobby), 122s);
        EXPECT_NE(invite->State(), InviteState::Pending);
    }
    // In a lobby from a search, the missing player is given much less time: at most 22 seconds
    // instead of 122.
    Meet("even", false);
    EXPECT_LE(endOf(me->Lobbies.CurrentLobby()), 22s);

    // A player who accepts one invite automatically declines the others.
    platform::TestPlayer third(client.Server, "third", managers);
    // A third client on the same server, so that `you` can have invites from two players at once.
    Duelist rival(third, client.Pushes);
    rival.Lobbies.CreateOrJoinLobby("you", "").Get();
    me->Lobbies.CreateOrJoinLobby("you", "").Get();
    const auto mine = me->Invites.SendInvite("you", "").Get();
    const auto taken = rival.Invites.SendInvite("you", "").Get();
    you->Invites.AcceptInvite(you->Receive(taken->ID())).Get();
    // Nobody answers this invite. It must turn to declined just because `you` accepted the one
    // from `rival`.
    base::MainThread::PumpUntil([&] { return mine->State() == InviteState::Declined; });
}

// No client with the ID `friend` exists in this test, so everything that the guest does comes from
// the server.
TEST_F(MeetingTest, TheServerSimulatesAnInvitedFictionalPlayer) {
    const auto lobby = me->Lobbies.CreateOrJoinLobby("friend", "").Get();
    const auto invite = me->Invites.SendInvite("friend", "").Get();
    // The player may still choose a second hero, and the simulated friend then needs one, too.
    lobby->UpdateLobbyPlayerData(me->Data, nullptr).Get();
    PassTimeWhile([&] { return !lobby->Guest()->IsConnected(); });
    // Lets ten more seconds pass: the counter returns true for 10 down to 1 and false at 0. The
    // lambda is mutable because it changes its own copy.
    PassTimeWhile([seconds = 10]() mutable { return seconds-- > 0; });
    // The guest is connected by now but holds back its hero as long as `me` isn't ready.
    EXPECT_FALSE(lobby->Guest()->TryGetPlayerData<PlayerData>());
    me->GetReady();
    // Not awaited here, because the start needs time to pass. The loop below advances the clock
    // until it has arrived and the invite is settled.
    const auto start =
        base::FirstAsync(me->Lobbies.CurrentLobbyCustomNotificationsAsObservable().WhereNotNull());
    PassTimeWhile([&] { return !start.IsDone() || invite->State() == InviteState::Pending; });
    EXPECT_EQ(invite->State(), InviteState::Accepted);
    EXPECT_TRUE(lobby->Guest()->IsConnected());
    const auto setup = TryUnpack<DuelSetup>(start.Get());
    EXPECT_EQ(setup->room_setup().guest_i_d(), "friend");
    // The duel names `friend` as its guest and is still marked as a match against a bot.
    EXPECT_TRUE(setup->room_setup().is_bot_match());
}

}  // namespace
}  // namespace modes
