/*
 * Plays duels between two clients of one local server and checks what each side sees and earns.
 * The fixture logs both players in, lets them search for an opponent and connects them to the
 * lobby they were told to join. A change that one player makes travels through the server to the
 * other client, so the tests run the main thread until it has arrived there. Some tests go around
 * the lobby: they hand updates directly to a client, make duels on the server or call static
 * helpers.
 */
#include "modes/duels/DuelsManager.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/inventory/InventoryManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/AssetsService.h"
#include "localserver/DuelSetups.h"
#include "localserver/DuelsService.h"
#include "localserver/InventoryService.h"
#include "localserver/MatchMakingService.h"
#include "localserver/PackConfig.h"
#include "missions/services/missions/common/v1/missions.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/duels/DuelRegions.h"
#include "modes/fighting/FightingManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace multiplayer::assets::duo_lobbies::common;
using platform::CreateManager;
using zek::assets::proto2any::common::Pack;

// Both clients are created from this one list, so the two sides of a duel run the same managers.
const platform::TestPlayer::ManagerTypes managers = {CreateManager<platform::NotificationsManager>,
                                                     CreateManager<platform::PlayerProfileManager>,
                                                     CreateManager<economy::BrokerageManager>,
                                                     CreateManager<economy::InventoryManager>,
                                                     CreateManager<platform::BuffsManager>,
                                                     CreateManager<platform::StatTypesManager>,
                                                     CreateManager<platform::TagsManager>,
                                                     CreateManager<heroes::GearsManager>,
                                                     CreateManager<heroes::CharactersManager>,
                                                     CreateManager<missions::MissionManager>,
                                                     CreateManager<FightingManager>,
                                                     CreateManager<FerroxManager>,
                                                     CreateManager<DuoLobbyManager2>,
                                                     CreateManager<MatchMakingManager>,
                                                     CreateManager<DuelsManager>};

/// A player with a hero.
struct Duelist {
    // Logs in one manager after another and blocks on each. The player's assets must be loaded
    // before this runs, as the fixture does.
    explicit Duelist(platform::TestPlayer& client) : Client(client) {
        Client.Get<FerroxManager>().SetAppVersion("1");
        Client.Get<platform::NotificationsManager>().OnLogin().Get();
        Client.Get<economy::InventoryManager>().OnLogin().Get();
        Client.Get<heroes::CharactersManager>().OnLogin().Get();
        Lobbies.OnLogin().Get();
        Client.Get<MatchMakingManager>().OnLogin().Get();
        const auto& roster = Client.Get<heroes::CharactersManager>();
        // Hero is taken from the roster, so frames are run until it has at least one entry.
        base::RunFramesUntil([&] {
            Client.Root->Update();
            return !roster.Characters().empty();
        });
        Hero = roster.Characters().at(0);
        // The start is followed by null, which would overwrite Start before a test could read it,
        // so nulls are filtered out. The lambda keeps this, so a Duelist must stay where it was
        // created.
        Started = Duels.EventsAsObservable().WhereNotNull().Subscribe(
            [this](const auto& setup) { Start = setup; });
    }

    platform::TestPlayer& Client;
    // This initializer and the next one read Client, so Client has to be declared before them.
    DuelsManager& Duels = Client.Get<DuelsManager>();
    DuoLobbyManager2& Lobbies = Client.Get<DuoLobbyManager2>();
    heroes::ICharacterPtr Hero;
    DuelsManager::DuelSetupPtr Start;
    // Declared last and so destroyed first, before Start, which the callback writes to.
    base::Subscription Started;
};

class DuelsManagerTest : public testing::Test {
protected:
    DuelsManagerTest() {
        client.Server.Get<localserver::MatchMakingService>();
        client.Server.Get<localserver::DuelsService>();
        client.Server.Get<localserver::InventoryService>();
        const base::TestFolder folder;
        // Each JSON config is parsed and written as a serialized message under the same name, so
        // characters.json becomes characters.chunk.
        for (const std::string name : {"characters", "gears", "ai_profiles", "inventory",
                                       "server-economy", "matchmaking", "leaderboards"}) {
            const auto config = base::ReadFile("content/config/" + name + ".json");
            base::WriteFile(folder / (name + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        // The chunks must be loaded before this, and both clients need their assets before the
        // Duelists log in.
        client.LoadAssets();
        other.LoadAssets();
        me.emplace(client);
        you.emplace(other);
        // The match is announced by a notification, so the searches only begin once both players
        // can receive pushes.
        base::RunFramesUntil(
            [this] { return client.Pushes.IsConnected("me") && client.Pushes.IsConnected("you"); });
        // Both players search for an opponent.
        std::vector<base::Task<MatchMakingManager::JoinLobbyNotification>> found;
        // The wait for the notification is set up before the search starts, so a match that is
        // found at once isn't missed.
        for (Duelist* const player : {&*me, &*you}) {
            auto& matches = player->Client.Get<MatchMakingManager>();
            found.push_back(base::FirstAsync(matches.OnJoinLobbyNotification()));
            const auto data = DuelsManager::CreatePlayerDataForMatchMaking(player->Hero, nullptr);
            // The address of a local is passed here. Get blocks until the call has finished, so
            // data lives long enough.
            matches.Start("level-tide", &data, nullptr, nullptr).Get();
        }
        // The test clock is moved by hand, so finding the match takes no real waiting time.
        client.Clock.Advance(3s);
        // The tasks are in the order of the loop above: 0 belongs to me and 1 to you.
        me->Lobbies.Connect(found[0].Get().lobby_id()).Get();
        you->Lobbies.Connect(found[1].Get().lobby_id()).Get();
    }

    // The order of these members matters for destruction: the Duelists go first, then the second
    // player, and last the client whose server both players use.
    platform::TestClient client{managers};
    platform::TestPlayer other{client.Server, "you", managers};
    // Optional because a Duelist can't be created before the constructor's body has loaded the
    // assets.
    std::optional<Duelist> me, you;
};

TEST_F(DuelsManagerTest, TwoClientsSeeEachOthersHeroesAndFinishTheirDuel) {
    const auto partner = client.Get<heroes::CharactersManager>().Characters().at(1);
    // The search was started without a bench hero, so the bench is empty until the team changes.
    // Otherwise the wait below would prove nothing.
    EXPECT_FALSE(you->Duels.LobbyOpponentBenchCharacter());
    me->Duels.SetLobbyPlayerTeam(me->Hero, partner).Get();
    base::MainThread::PumpUntil(
        [&] { return you->Duels.LobbyOpponentBenchCharacter() != nullptr; });
    EXPECT_EQ(you->Duels.LobbyOpponentBenchCharacter()->TemplateID(), partner->TemplateID());
    EXPECT_EQ(you->Duels.LobbyOpponentMainCharacter()->TemplateID(), me->Hero->TemplateID());
    EXPECT_EQ(you->Duels.LobbyOpponentMainCharacter()->Level(), me->Hero->Level());
    const auto shown = you->Duels.LobbyOpponentMainCharacter();

    me->Duels.SetLobbyPlayerReady(true).Get();
    base::MainThread::PumpUntil([&] { return you->Duels.LobbyOpponentIsReady(); });
    // Compares the objects, not their contents. Being ready changes the player's data but not the
    // description of the hero, so the hero must not be recreated.
    EXPECT_EQ(you->Duels.LobbyOpponentMainCharacter(), shown);
    you->Duels.SetLobbyPlayerTeam(you->Hero, nullptr).Get();
    you->Duels.SetLobbyPlayerReady(true).Get();
    base::MainThread::PumpUntil([&] { return me->Start && you->Start; });

    EXPECT_EQ(you->Duels.GameMode()->id(), "level-tide");
    EXPECT_EQ(you->Start->fight_setup().left().main().level(), 20);
    EXPECT_EQ(you->Start->fight_setup().left().player_name(), "Rookie");
    // Both players report the same fight, me as the winner first and then you as the loser.
    for (auto* const player : {&*me, &*you}) {
        auto& fighting = player->Client.Get<FightingManager>();
        // EndActiveFight takes no ID, so the manager has to be told beforehand which fight is
        // running.
        fighting.OnDuelStarted(player->Start->fight_setup().fight_i_d());
        const auto end =
            fighting
                .EndActiveFight(player == &*me ? FightResultState::Win : FightResultState::Loss, {})
                .Get();
        EXPECT_EQ(end->FightType, "duel");
        // Both results are compared with the ID that me received, which also proves that the two
        // players were in the same fight.
        EXPECT_EQ(end->FightID, me->Start->fight_setup().fight_i_d());
        // In this mode, only the winner gets coins and points. The points reach a milestone of the
        // leaderboard, but its reward doesn't belong to the match.
        std::string rewards;
        const auto gives = economy::FlattenToFinalGives(*end->Transaction);
        for (const auto& entry : gives->BrokerageEntries()) {
            if (entry->Type() == "rss" || entry->Type() == "score") {
                rewards += entry->ID() + " " + entry->Quantity() + " ";
            }
        }
        EXPECT_EQ(rewards, player == &*me ? "currency/sc 200 level-tide 25 " : "");
        // An empty report names no fight, so resolving it must fail.
        EXPECT_ANY_THROW(player->Duels.ResolveDuel({}, {}).Get());
    }
    me->Duels.OnLogout().Get();
    EXPECT_FALSE(me->Duels.SelfMainCharacter());
}

// Two changes are under way while the lobby still shows older teams. Neither update may replace
// the player's latest choice.
TEST_F(DuelsManagerTest, ShowsThePlayersChoiceUntilTheLobbyConfirmsIt) {
    // In this test, other is a hero and hides the fixture's second client of that name.
    const auto other = client.Get<heroes::CharactersManager>().Characters().at(1);
    // Hands me's client a lobby update with the given hero as the host's main hero. The update
    // doesn't pass through the server, so the server's lobby and the other client don't change.
    const auto show = [&](const heroes::ICharacterPtr& hero) {
        LobbyEvent event;
        event.set_type(LOBBY_EVENT_TYPE_UPDATED);
        *event.mutable_lobby() = platform::Parse<Lobby>(
            "lobby_version: 100 info {} host {player_i_d: 'me' state: PLAYER_STATE_CONNECTED} "
            "guest {player_i_d: 'you' state: PLAYER_STATE_CONNECTED}");
        Lobby& lobby = *event.mutable_lobby();
        // With the ID of the real lobby, the event counts as an update of the lobby that me is in.
        lobby.set_lobby_i_d(me->Lobbies.CurrentLobby()->LobbyID());
        *lobby.mutable_host()->mutable_player_data() =
            Pack(DuelsManager::CreatePlayerDataForMatchMaking(hero, nullptr));
        *lobby.mutable_guest()->mutable_player_data() =
            Pack(platform::Parse<DuelsManager::PlayerData>(
                "lobby_setup {main_character {character_template_i_d: 'torv' "
                "character_cosmetic_i_d: 'cosmetic/of-tomorrow'}}"));
        zek::services::notifications::common::v1::Notification notification;
        localserver::Pack(event, notification);
        client.Get<platform::NotificationsManager>().InternalNotify(notification);
        // The expected hero is the same whatever the update shows, because the player chose it
        // last.
        EXPECT_EQ(me->Duels.SelfMainCharacter()->TemplateID(), me->Hero->TemplateID());
        // The lobby does describe a main hero for the guest, but with a cosmetic that the client
        // can't find. The opponent's hero is then null.
        EXPECT_FALSE(me->Duels.LobbyOpponentMainCharacter());
    };
    // The player changes the team twice before the lobby shows either change.
    const auto first = me->Duels.SetLobbyPlayerTeam(other, nullptr);
    // The tasks are kept without waiting for them, so both changes are still on their way when the
    // updates below arrive.
    const auto second = me->Duels.SetLobbyPlayerTeam(nullptr, me->Hero);  // becomes the main hero
    // This is the team from before both changes. It has the same hero as the second change but
    // must not count as its confirmation, or the next update, which shows the first change, would
    // bring back the other hero.
    show(me->Hero);
    show(other);

    // The next update must still contain the heroes.
    client.Get<FerroxManager>().SetRegions({{"near", 30}, {"near", 20}, {"unknown", 0}});
    // The first ping of a repeated region counts, so near is 30 and not 20. A ping of 0 means that
    // the region wasn't measured, so unknown is left out.
    EXPECT_EQ(me->Duels.GetDuelsPrivateData()->pings().at("near"), 30);
    EXPECT_EQ(me->Duels.GetDuelsPrivateData()->pings_size(), 1);
    me->Duels.SetLobbyPlayerReady(true).Get();
    base::MainThread::PumpUntil([&] { return you->Duels.LobbyOpponentIsReady(); });
    // This update went through the server, so it shows what me's manager really sent: the chosen
    // hero, not the one in the last lobby update.
    EXPECT_EQ(you->Duels.LobbyOpponentMainCharacter()->TemplateID(), me->Hero->TemplateID());
}

TEST_F(DuelsManagerTest, CalculatesTheMissingPowerOfHeroes) {
    // The hero's power isn't there at once. Without this wait, the test could compare with 0.
    base::RunFramesUntil([this] {
        client.Root->Update();
        return me->Hero->PowerLevel() > 0;
    });
    // Copies the message out of a temporary, which is gone after this statement. A reference would
    // dangle.
    auto hero = DuelsManager::CreatePlayerDataForMatchMaking(me->Hero, nullptr)
                    .lobby_setup()
                    .main_character();
    hero.clear_power_level();
    const auto& roster = client.Get<heroes::CharactersManager>();
    EXPECT_EQ(DuelsManager::PowerOf(hero, roster), me->Hero->PowerLevel());
    // A power in the description is returned as it is, without a calculation.
    hero.set_power_level(5);
    EXPECT_EQ(DuelsManager::PowerOf(hero, roster), 5);
}

TEST_F(DuelsManagerTest, OnlyPlayersWhoStayUntilTheEndAreRewarded) {
    using localserver::DuelSetups;
    auto& server = client.Server;
    const auto mode =
        server.Get<localserver::AssetsService>().Find<DuelSetups::GameMode>("open-table");
    const auto team = DuelsManager::CreatePlayerDataForMatchMaking(me->Hero, nullptr).lobby_setup();
    for (const bool hasLeft : {false, true}) {
        // Makes the duel directly on the server in the name of me, the player who reports its
        // result below.
        const auto duel = server.Players.Run("me", [&](auto&) {
            return server.Get<DuelSetups>().Make({"me", team}, {"computer", team, true}, "",
                                                 mode.get());
        });
        DuelsManager::FightEncounterResolveData report;
        report.set_fight_i_d(duel.fight_setup().fight_i_d());
        report.set_abandoned(hasLeft);
        const auto reply =
            me->Duels
                .ResolveDuel(missions::services::missions::common::v1::RESOLVE_STATE_FAILED, report)
                .Get();
        // Both rounds report a lost fight, so the reward depends on the abandoned flag alone.
        // Losing after staying to the end still gives an exchange result.
        EXPECT_EQ(reply.has_exchange_result(), !hasLeft);
    }
}

TEST_F(DuelsManagerTest, TheComputerPlaysBetterAgainstPlayersWhoWin) {
    using namespace missions::services::missions::common::v1;
    const auto team = DuelsManager::CreatePlayerDataForMatchMaking(me->Hero, nullptr).lobby_setup();
    std::string profiles;
    for (const ResolveState result :
         {RESOLVE_STATE_FAILED, RESOLVE_STATE_SUCCESS, RESOLVE_STATE_SUCCESS, RESOLVE_STATE_FAILED,
          RESOLVE_STATE_SUCCESS}) {
        const auto fight = client.Server.Players.Run("me", [&](auto&) {
            return client.Server.Get<localserver::DuelSetups>()
                .Make({"me", team}, {"computer", team, true}, "", nullptr)
                .fight_setup();
        });
        profiles += fight.right().ai_profile().i_d() + " ";
        DuelsManager::FightEncounterResolveData report;
        report.set_fight_i_d(fight.fight_i_d());
        // Blocks until the result is stored, so the duel of the next round can take it into
        // account.
        me->Duels.ResolveDuel(result, report).Get();
    }
    // The profile is chosen before the fight's own result is known, so each word reflects the
    // earlier results. One success isn't enough for medium, two in a row are, and the next failure
    // leads back to easy. The last success affects no profile here.
    EXPECT_EQ(profiles, "easy easy easy medium easy ");
}

TEST(DuelRegions, FindsTheMeasuredRegionWithTheLowestPing) {
    // A ping of 0 or less means not measured, so a is skipped although its number is the lowest. c
    // and d tie at 20, and the first of them wins.
    EXPECT_EQ(DuelRegions::NearestMeasuredRegion({{"a", 0}, {"b", 35}, {"c", 20}, {"d", 20}}),
              (Region{"c", 20}));
    EXPECT_FALSE(DuelRegions::NearestMeasuredRegion({{"a", 0}, {"b", -1}}));
}

}  // namespace
}  // namespace modes
