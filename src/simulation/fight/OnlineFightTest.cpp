#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/DisposableCollection.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/FightCommands.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

using namespace std::chrono_literals;

/// One player's device. The player hits everything in turn, in an order of its own.
struct Device {
    Device(LoopbackRelay& relay, int player) : Relay(relay.CreateClient()) {
        Relay->Connect({});
        Relay->JoinOrCreateRoom("room", {.MaxPlayers = 2});
        auto config = std::make_shared<RuntimeConfig>();
        config->Map = AssetRef<Map>(Content->Assets.IdOf("Lattix/DB/Maps/Courtyard"));
        config->SimulationConfig = AssetRef<SimulationConfigBase>(
            Content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig"));
        config->PlayerCount = 2;
        config->SkipIntros = true;
        config->GameMode = TrovGameMode::PvP;
        Subscriptions.Add(All.GameStarted().Subscribe([this, player](Session* session) {
            session->AddPlayer(0, TestPlayer(Content->Assets));
            session->SendCommand(std::make_shared<CommandPlayerReady>());
            session->PollInput = [session, player](PlayerRef) {
                using enum InputButtons;
                constexpr InputButtons kMoves[] = {LightAttack, MediumAttack, Block, None,
                                                   LightAttack, Dodge,        Throw, Launcher};
                const int tick = session->PredictedFrame()->Number();
                return kMoves[(tick / (11 + player * 4)) % std::size(kMoves)];
            };
        }));
        Subscriptions.Add(All.Simulated().Subscribe([this](const auto& ticked) {
            if (ticked.IsPredicted) {
                ++Predicted;
            } else {
                Checksums[ticked.Tick] = ticked.Of->VerifiedFrame()->Checksum();
            }
        }));
        Subscriptions.Add(
            All.OnEvent<EventDamageEvent>([this](const EventDamageEvent&, Session&) { ++Hits; }));
        All.Start({.Id = "GP",
                   .Mode = SessionMode::Multiplayer,
                   .Rules = {Content, &Content->Rules},
                   .Assets = {Content, &Content->Assets},
                   .RuntimeConfig = config,
                   .PlayerCount = 2,
                   .Relay = Relay});
    }

    std::shared_ptr<TestContent> Content = std::make_shared<TestContent>();
    std::shared_ptr<RelayClient> Relay;
    Runners All;
    std::map<int, uint64_t> Checksums;  // of the final ticks
    int Predicted = 0;
    int Hits = 0;
    base::DisposableCollection Subscriptions;
};

TEST(OnlineFight, IsTheSameForBothPlayersOverABadNetwork) {
    base::TestClock clock;
    LoopbackRelay relay;
    relay.SetNetwork({.Delay = 50ms, .Jitter = 40ms, .Loss = 0.2});
    Device left(relay, 0), right(relay, 1);
    for (int i = 0; i < 1500; ++i) {
        clock.Advance(16667us);
        for (Device* device : {&left, &right}) {
            device->Relay->Service();
            device->All.Update(1.0 / 60);
            if (i % 400 != 399) continue;
            Session& session = *device->All.Find("GP");
            session.SendCommand(std::make_shared<CommandTagIn>());
        }
    }
    const size_t common = std::min(left.Checksums.size(), right.Checksums.size());
    EXPECT_GT(common, 1300u);
    for (const auto& [tick, checksum] : left.Checksums) {
        const auto other = right.Checksums.find(tick);
        if (other != right.Checksums.end()) ASSERT_EQ(checksum, other->second) << tick;
    }
    for (const Device* device : {&left, &right}) {
        EXPECT_GT(device->Predicted, 1800) << "hardly anything was predicted wrongly";
        EXPECT_GT(device->Hits, 10);
    }
}

}  // namespace
}  // namespace simulation
