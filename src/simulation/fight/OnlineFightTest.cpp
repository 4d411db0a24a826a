/*
 * Plays fights between two simulated devices in one process and checks that both reach the same
 * result, even with bad connections, invalid players or a manipulated peer. Each Device joins a
 * room, subscribes to its runners' events, and then starts a session that records checksums, hits
 * and the winner. Nothing happens by itself: a test has to advance the shared test clock, service
 * each relay client and update each device's runners, once per frame. One test drives a Simulation
 * directly instead, without devices or a relay.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/DisposableCollection.h"
#include "base/testing/Waiting.h"
#include "localserver/RelayServer.h"
#include "simulation/fight/commands/DebugCommands.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/NetworkRelay.h"
#include "simulation/session/Runners.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

using namespace std::chrono_literals;

// Asks for the same room name each time, so that two clients of one relay meet.
std::shared_ptr<RelayClient> InRoom(LoopbackRelay& relay) {
    std::shared_ptr<RelayClient> client = relay.CreateClient();
    client->Connect({});
    client->JoinOrCreateRoom("room", {.MaxPlayers = 2});
    return client;
}

/// One player's device. The player uses all attacks in turn, in an order of its own.
struct Device {
    /// `change` can modify the device's settings.
    Device(LoopbackRelay& relay, int player, const std::function<void(Device&)>& change = {})
        : Device(InRoom(relay), player, change) {}
    /// Uses a client that has already joined a room.
    Device(std::shared_ptr<RelayClient> client, int player,
           const std::function<void(Device&)>& change = {})
        : Relay(std::move(client)) {
        Config->GameMode = TrovGameMode::PvP;
        Player = TestPlayer(Content->Assets);
        // Runs after the defaults, so that it can replace them, and before Start, which receives
        // the results. The map, the player count and the other settings assigned below override
        // whatever it writes there.
        if (change) change(*this);
        const auto config = Config;
        config->Map = AssetRef<Map>(Content->Assets.IdOf("Lattix/DB/Maps/Courtyard"));
        config->SimulationConfig = AssetRef<SimulationConfigBase>(
            Content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig"));
        config->PlayerCount = 2;
        config->SkipIntros = true;
        // The subscriptions come before Start, so that no event raised by it is missed. Both
        // devices add their player as 0; the `player` number only influences the moves below.
        Subscriptions.Add(All.GameStarted().Subscribe([this, player](Session* session) {
            session->AddPlayer(0, Player);
            session->SendCommand(std::make_shared<CommandPlayerReady>());
            session->PollInput = [session, player](PlayerRef) {
                using enum InputButtons;
                constexpr InputButtons kMoves[] = {LightAttack, MediumAttack, Block, None,
                                                   LightAttack, Dodge,        Throw, Launcher};
                const int tick = session->PredictedFrame()->Number();
                // Holds each move for 11 ticks on the device of player 0 and for 15 on that of
                // player 1, so the pairs of moves keep changing. In tick 100, player 0 is at 100 /
                // 11 = 9, which wraps to index 1, a medium attack, while player 1 is at 100 / 15 =
                // 6, a throw.
                return kMoves[(tick / (11 + player * 4)) % std::size(kMoves)];
            };
        }));
        Subscriptions.Add(All.Simulated().Subscribe([this](const auto& ticked) {
            // A tick can be predicted several times before it is verified, and each time counts.
            // Checksums are kept for verified ticks only, because predictions may differ between
            // the devices.
            if (ticked.IsPredicted) {
                ++Predicted;
            } else {
                Checksums[ticked.Tick] = ticked.Of->VerifiedFrame()->Checksum();
            }
        }));
        Subscriptions.Add(
            All.OnEvent<EventDamageEvent>([this](const EventDamageEvent&, Session&) { ++Hits; }));
        Subscriptions.Add(
            All.OnEvent<EventGameOver>([this](const EventGameOver& over, Session& session) {
                // The tests use the team IDs 1 and 2, so a Winner of 0 means that the fight is
                // still undecided.
                Winner = session.VerifiedFrame()->Get<TeamComponent>(over.WinningTeam).TeamID;
            }));
        // Rules and Assets point into Content but share its ownership, which keeps the whole
        // content alive for as long as the session holds either of them.
        All.Start({.Id = "GP",
                   .Mode = SessionMode::Multiplayer,
                   .Rules = {Content, &Content->Rules},
                   .Assets = {Content, &Content->Assets},
                   .RuntimeConfig = config,
                   .PlayerCount = 2,
                   .Relay = Relay,
                   .Opponent = Opponent});
    }

    std::shared_ptr<TestContent> Content = std::make_shared<TestContent>();
    std::shared_ptr<RelayClient> Relay;
    std::shared_ptr<RuntimeConfig> Config = std::make_shared<RuntimeConfig>();
    RuntimePlayer Player;
    // Stays null unless a test wants to determine the peer's fighters on this device.
    std::shared_ptr<RuntimePlayer> Opponent;
    Runners All;
    std::map<int, uint64_t> Checksums;  // of the verified ticks
    int Predicted = 0;
    int Hits = 0;
    int Winner = 0;  // the winning team's ID
    // Declared last and therefore destroyed first, while the fields that the callbacks reach
    // through `this` still exist.
    base::DisposableCollection Subscriptions;
};

// Advances all devices together, by about 1/60 s per frame, so 300 frames are five seconds.
// Service comes before Update, so that a device simulates with the messages that have just
// arrived.
void Play(base::TestClock& clock, std::span<Device* const> devices, int frames) {
    for (int i = 0; i < frames; ++i) {
        clock.Advance(16667us);
        for (Device* device : devices) {
            device->Relay->Service();
            device->All.Update(1.0 / 60);
        }
    }
}

// The faulty player is always on the right device, so team 1 must win, and both devices have to
// notice it within 300 frames.
TEST(OnlineFight, APlayerWithInvalidFightersLoses) {
    const auto nowhere = AssetRef<VariableDef>(AssetGuid::FromPath("Nowhere"));
    const std::pair<const char*, std::function<void(Device&)>> cases[] = {
        {"an unknown variable",
         [=](Device& device) {
             device.Player.MainCharacter.InitialVariables = {{nowhere, 1}};
         }},
        {"an unknown variable of the team",
         [=](Device& device) {
             device.Player.TeamVariables = {{nowhere, 1}};
         }},
        {"a hero who isn't a fighter",
         [](Device& device) {
             // This asset exists, so the reference itself is valid, but it leads to a projectile.
             device.Player.BenchCharacter.CharacterPrototype = AssetRef<EntityPrototype>(
                 device.Content->Assets.IdOf("Lattix/DB/Projectiles/Boulder"));
         }},
        {"nobody", [](Device& device) { device.Player = {}; }},
        {"two teams, one after the other",
         [](Device& device) {
             // The player has already been added when the game started, so this is a second one
             // for the same slot. The callback doesn't look at IsPredicted and therefore runs
             // whenever tick 60 is simulated, be it predicted or verified.
             device.Subscriptions.Add(device.All.Simulated().Subscribe([&device](const auto& tick) {
                 if (tick.Tick == 60) tick.Of->AddPlayer(0, device.Player);
             }));
         }},
    };
    for (const auto& [what, change] : cases) {
        base::TestClock clock;
        LoopbackRelay relay;
        Device left(relay, 0), right(relay, 1, change);
        Play(clock, std::array{&left, &right}, 300);
        EXPECT_EQ(left.Winner, 1) << what;
        EXPECT_EQ(right.Winner, 1) << what;
    }
}

// One player has loaded, but the other one hasn't, or hasn't even connected.
TEST(OnlineFight, TimesOutIfThePeerDoesNotLoad) {
    // In the first case the second player is added but never reports that it is ready; in the
    // second case it is never added at all.
    for (const bool hasCome : {true, false}) {
        TestContent content;
        auto config = std::make_shared<RuntimeConfig>();
        config->SimulationConfig = AssetRef<SimulationConfigBase>(
            content.Assets.IdOf("Lattix/DB/Configs/SimulationConfig"));
        config->Map = AssetRef<Map>(content.Assets.IdOf("Lattix/DB/Maps/Courtyard"));
        config->PlayerCount = 2;
        config->GameMode = TrovGameMode::PvP;
        Simulation simulation(content.Rules, content.Assets, config, 60);
        Frame f(simulation.Context());
        simulation.Start(f);
        TickInput input;
        const auto player = std::make_shared<RuntimePlayer>(TestPlayer(content.Assets));
        input.Players[0] = {.Command = std::make_shared<CommandPlayerReady>(), .Added = player};
        if (hasCome) input.Players[1].Added = player;
        simulation.Tick(f, input, true);
        // Continues with empty input until there is a round result. The limit of 100 * 60 = 6000
        // ticks, or 100 seconds at 60 ticks per second, ends the test if the timeout never comes.
        for (int i = 0; i < 100 * 60 && !f.Count<TeamRoundResultsComponent>(); ++i) {
            simulation.Tick(f, {}, true);
        }
        EXPECT_EQ(TeamUtils::GetWinningTeam(f), TeamUtils::GetTeamByID(f, 1)) << hasCome;
    }
}

// A manipulated device may send any fighters, settings and commands. They must not change the fight
// on this device.
TEST(OnlineFight, IgnoresManipulatedSettingsOfThePeer) {
    base::TestClock clock;
    LoopbackRelay relay;
    // The cheat changes only its own copy of the settings: more health for its fighter, and
    // another game mode than the honest device uses.
    Device cheat(relay, 0, [](Device& device) {
        device.Player.MainCharacter.HealthModifiers.MaxHPMultiplier = 30;
        device.Config->GameMode = TrovGameMode::PvE;
    });
    Device honest(relay, 1, [](Device& device) {
        // The player has already been filled in when this runs. The copy tells the honest device
        // which fighters to expect, so the peer's multiplier of 30 must leave no trace in max_hp
        // below.
        device.Opponent = std::make_shared<RuntimePlayer>(device.Player);
    });
    // Both sessions have to be running before the cheat can send its commands.
    Play(clock, std::array{&cheat, &honest}, 30);
    auto distance = std::make_shared<CommandTutorialSetVariable>();
    distance->Name = VariableConstants::GameSpeedScale;
    // A speed of 0 would stop the fight; TimeModifier reveals below whether the command had an
    // effect.
    distance->Value = FP(0);
    cheat.All.Find("GP")->SendCommand(distance);
    // The reference is taken before the second Play and read after it, so it relies on the session
    // keeping its verified frame in the same object.
    auto& f = const_cast<Frame&>(*honest.All.Find("GP")->VerifiedFrame());
    auto kill = std::make_shared<CommandDebugKillMainCharacter>();
    // The handle is looked up in the honest device's frame, so that the command names a team that
    // exists there.
    kill->Team = TeamUtils::GetTeamByID(f, 2);
    cheat.All.Find("GP")->SendCommand(kill);
    Play(clock, std::array{&cheat, &honest}, 30);
    const auto valueOf = [&f](int team, AssetRef<VariableDef> variable) {
        const EntityRef entity = TeamUtils::GetTeamByID(f, team);
        return Variables(f).GetFloat(f, TeamUtils::GetMainFighter(f, entity), variable);
    };
    EXPECT_EQ(valueOf(1, VariableConstants::max_hp), 1000);
    EXPECT_GT(valueOf(2, VariableConstants::hp), 0);
    EXPECT_EQ(f.TimeModifier(), 1);
}

TEST(OnlineFight, StaysInSyncOverABadNetwork) {
    base::TestClock clock;
    LoopbackRelay relay;
    // A delay of 50 ms is already three frames, so the devices must predict each other's input and
    // correct it later.
    relay.SetNetwork({.Delay = 50ms, .Jitter = 40ms, .Loss = 0.2});
    Device left(relay, 0), right(relay, 1);
    for (int i = 0; i < 1500; ++i) {
        clock.Advance(16667us);
        for (Device* device : {&left, &right}) {
            device->Relay->Service();
            device->All.Update(1.0 / 60);
            // Both devices tag in at the frames 399, 799 and 1199, so that commands are tested in
            // addition to polled input.
            if (i % 400 != 399) continue;
            Session& session = *device->All.Find("GP");
            session.SendCommand(std::make_shared<CommandTagIn>());
        }
    }
    // The devices may have verified different numbers of ticks at the end. The gap between 1300
    // and 1500 leaves room for the start and for the delay.
    const size_t common = std::min(left.Checksums.size(), right.Checksums.size());
    EXPECT_GT(common, 1300u);
    for (const auto& [tick, checksum] : left.Checksums) {
        const auto other = right.Checksums.find(tick);
        // The map is sorted by tick, so the assertion stops at the first tick in which the devices
        // differ; after that, the others would tell nothing new.
        if (other != right.Checksums.end()) ASSERT_EQ(checksum, other->second) << tick;
    }
    for (const Device* device : {&left, &right}) {
        // The loop covers about 1500 ticks, so exceeding 1800 requires that some were predicted
        // more than once.
        EXPECT_GT(device->Predicted, 1800) << "too few frames were predicted";
        EXPECT_GT(device->Hits, 10);
    }
}

TEST(OnlineFight, CanBeFinishedOverARelayServer) {
    base::TestClock clock;
    // Port 0 lets the system choose a free port, which the clients then learn from Port().
    localserver::RelayServer server({"127.0.0.1"}, 0,
                                    [](const std::string& token) { return token; });
    const auto join = [&server](const std::string& token) {
        const auto client = std::make_shared<NetworkRelayClient>("127.0.0.1", server.Port());
        client->SetNetwork({.Delay = 40ms, .Jitter = 30ms, .Loss = 0.1});
        client->SetAuthentication({.IsCustom = true, .Parameters = {{"token", token}}});
        client->Connect({});
        base::RunFramesUntil(
            [&] {
                // Repeats the request in each frame until there is a room, because the connection
                // may not be ready for the first ones.
                client->JoinOrCreateRoom("room", {.MaxPlayers = 2});
                return client->CurrentRoom() != nullptr;
            },
            [&] { client->Service(); });
        return client;
    };
    // The players don't look at each other, so they may stay out of reach.
    const auto limit = [](Device& device) { device.Config->TimeLimitSeconds = 60; };
    // The left client finishes joining before the right one begins, so the left one creates the
    // room.
    Device left(join("left"), 0, limit), right(join("right"), 1, limit);
    const auto isOver = [&] { return left.Winner && right.Winner; };
    // Wait for one part at a time, because the whole fight can take long on a busy machine.
    while (!isOver()) {
        // A part ends after more than 100 new verified ticks on both devices together, which is
        // about 50 on each.
        const size_t known = left.Checksums.size() + right.Checksums.size();
        base::RunFramesUntil(
            [&] {
                return isOver() || left.Checksums.size() + right.Checksums.size() > known + 100;
            },
            [&] {
                Play(clock, std::array{&left, &right}, 1);
            });
    }
    EXPECT_EQ(left.Winner, right.Winner);
    const size_t common = std::min(left.Checksums.size(), right.Checksums.size());
    // Compares ticks as well as checksums, so both maps must begin with the same tick and have no
    // differing gaps. Limiting the range to the shorter map keeps the comparison from running past
    // the end of the other.
    EXPECT_TRUE(std::equal(left.Checksums.begin(), std::next(left.Checksums.begin(), common),
                           right.Checksums.begin()));
    // On average, a verified tick must have been predicted more than once per device.
    EXPECT_GT(left.Predicted + right.Predicted, 2 * static_cast<int>(common));

    // End the session before its connection. From then on only the left client is serviced, and it
    // must learn from the server that it is alone in the room.
    right.All.ShutdownAll();
    right.Relay->Disconnect();
    base::RunFramesUntil([&] { return left.Relay->CurrentRoom()->Players.size() == 1; },
                         [&] { left.Relay->Service(); });
}

}  // namespace
}  // namespace simulation
