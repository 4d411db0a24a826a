/*
 * Runs sessions on a toy simulation, alone or in pairs joined by a loopback relay, and judges them
 * mainly by the checksums of their final ticks. A Device bundles a Runners object with handlers
 * that make local players join, feed them scripted input and record checksums, repeated ticks and
 * events. OnlineTest puts two devices in one room, and its Run moves a test clock forward, then
 * services and updates each device in turn. Connect must come before a session is started, and a
 * session must exist before SessionOf is used.
 */
#include "simulation/session/Session.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "simulation/core/BitStream.h"
#include "simulation/core/Log.h"
#include "simulation/core/ToySimulation.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"

namespace simulation::toy {
namespace {

using namespace std::chrono_literals;

/// A device with its own rules, assets and sessions.
class Device {
public:
    explicit Device(std::shared_ptr<RelayClient> relay = nullptr) : Relay(std::move(relay)) {
        auto config = std::make_shared<RuntimeConfigBase>();
        config->SimulationConfig = AssetRef<SimulationConfigBase>(_toy->Assets.IdOf("Toy/Config"));
        config->PlayerCount = 2;
        config->Seed = 7;
        // Rules and Assets point into the toy but share ownership of all of it, so arguments
        // copied into a session keep the toy alive.
        Arguments = {.Id = "GP",
                     .Rules = {_toy, &_toy->Rules},
                     .Assets = {_toy, &_toy->Assets},
                     .RuntimeConfig = config,
                     .PlayerCount = 2,
                     .IsRecorded = true};
        _subscriptions.push_back(All.GameStarted().Subscribe([](Session* session) {
            // In a replay LocalPlayers is empty, so nobody joins here and the joins come from the
            // recording alone.
            for (size_t i = 0; i < session->LocalPlayers().size(); ++i) {
                session->AddPlayer(static_cast<int>(i), RuntimePlayerBase());
            }
            session->PollInput = [session](PlayerRef player) {
                const int tick = session->PredictedFrame()->Number();
                // The input depends only on tick and player, so runs can be repeated. Player 0
                // attacks in ticks 0 to 6 of every 21, player 1 in ticks 14 to 20. Each change can
                // prove a prediction wrong.
                return (tick / 7 + player) % 3 ? InputButtons::None : InputButtons::LightAttack;
            };
        }));
        _subscriptions.push_back(All.Simulated().Subscribe([this](const auto& ticked) {
            if (!ticked.IsPredicted) {
                // Final ticks are stored by number, so that two devices can be compared tick by
                // tick even if one has got further.
                Checksums[ticked.Tick] = ticked.Of->VerifiedFrame()->Checksum();
            } else if (ticked.Tick <= _last) {
                // A predicted tick that isn't beyond the highest one so far has been simulated
                // before.
                ++Resimulated;
            }
            if (ticked.IsPredicted) _last = std::max(_last, ticked.Tick);
        }));
        // Open counts the raised events that are neither confirmed nor cancelled. A key returns to
        // 0 once each raising has been settled.
        _subscriptions.push_back(
            All.EventNotices().Subscribe([this](const Runners::Notice& notice) {
                const EventKey& key = notice.Event->Key;
                switch (notice.Event->Kind) {
                    case EventNotice::Kinds::Raised:
                        ++Open[key];
                        break;
                    case EventNotice::Kinds::Confirmed:
                        ++Confirmed[key];
                        --Open[key];
                        break;
                    case EventNotice::Kinds::Cancelled:
                        --Open[key];
                        break;
                }
            }));
    }

    std::shared_ptr<RelayClient> Relay;
    Runners All;
    SessionArguments Arguments;
    std::map<int, uint64_t> Checksums;
    int Resimulated = 0;
    std::map<EventKey, int> Open, Confirmed;

private:
    std::shared_ptr<Toy> _toy = std::make_shared<Toy>();
    int _last = 0;
    std::vector<base::Subscription> _subscriptions;
};

TEST(Session, AReplayRepeatsTheFight) {
    Device device;
    const auto session = device.All.Start(device.Arguments);
    for (int i = 0; i < 300; ++i) {
        device.All.Update(1.0f / 60);
        // The float 1.0f / 60 isn't exactly the length of a tick, so this also checks that
        // rounding never costs or adds one.
        ASSERT_EQ(session->VerifiedFrame()->Number(), i + 1);
        if (i % 50 == 10) {
            auto drop = std::make_shared<CommandDropBalls>();
            drop->Count = 3;
            session->SendCommand(drop);
            // Both commands are sent between two updates, so they have to queue: after tick 11,
            // they run in ticks 12 and 13.
            session->SendCommand(drop);
        }
    }
    // The recording passes through text and is replayed by a device with its own toy, so nothing
    // can be shared by accident.
    const std::string text =
        base::WriteJson(base::ToJson(*base::TypeOf<ReplayRecord>, session->CreateReplay().get()));
    EXPECT_FALSE(device.Confirmed.empty());

    Device other;
    auto record = std::make_shared<ReplayRecord>();
    base::ReadJson(base::ParseJson(text), *record);
    other.Arguments.Mode = SessionMode::Replay;
    other.Arguments.Replay = record;
    other.Arguments.RuntimeConfig = record->ReadRuntimeConfig(*other.Arguments.Rules);
    const auto replay = other.All.Start(other.Arguments);
    int errors = 0;
    const auto subscription =
        other.All.ChecksumErrors().Subscribe([&errors](const auto&) { ++errors; });
    // 300 ticks at the default interval of 60 give 5 checksums.
    ASSERT_EQ(record->Checksums.size(), 5u);
    // One flipped bit must cause exactly one error. More would mean that the replay itself
    // differs.
    record->Checksums[3].Value ^= 1;
    replay->VerifyChecksums(record->Checksums);
    // Ten seconds are worth 600 ticks, twice the recording, so the replay has to stop by itself
    // where the input ends. The maps below are equal only if it runs exactly the recorded ticks.
    other.All.Update(10);
    EXPECT_EQ(other.Checksums, device.Checksums);
    EXPECT_EQ(other.Confirmed, device.Confirmed);
    EXPECT_EQ(errors, 1);
}

TEST(Runners, FindASessionAsSoonAsItStarts) {
    Device device;
    std::shared_ptr<Session> found;
    // The lookup happens inside the notification, so the session must be registered before the
    // observers hear of its start.
    const auto subscription = device.All.GameStarted().Subscribe(
        [&](Session* session) { found = device.All.Find(session->Id()); });
    EXPECT_EQ(device.All.Start(device.Arguments), found);
}

TEST(Runners, AFailingSimulationDoesNotStopTheOthers) {
    Device device;
    const auto fight = device.All.Start(device.Arguments);
    device.Arguments.Id = "FE";
    const auto menus = device.All.Start(device.Arguments);
    Log::Init(LogLevel::None, nullptr);
    // Replaces the function that the GameStarted handler has set, so it must come after Start. The
    // exception leaves through the session's Update.
    fight->PollInput = [](PlayerRef) -> InputButtons { throw base::Exception("broken"); };
    device.All.Update(0.1);
    EXPECT_EQ(device.All.Find("GP"), nullptr);
    // 0.1 s at 60 ticks per second are 6 ticks.
    EXPECT_EQ(menus->VerifiedFrame()->Number(), 6);

    // A disabled session returns before it adds the time, so this 0.1 s is lost and not made up
    // for later.
    menus->IsUpdateDisabled = true;
    device.All.Update(0.1);
    EXPECT_EQ(menus->VerifiedFrame()->Number(), 6);
}

class OnlineTest : public ::testing::Test {
protected:
    // Both devices are in the room before any session starts, as SessionArguments requires.
    // `places` has to count spectators too.
    void Connect(LoopbackRelay::Network network, int places = 2) {
        relay.SetNetwork(network);
        for (auto& device : devices) {
            device = std::make_unique<Device>(relay.CreateClient());
            device->Relay->Connect({});
            device->Relay->JoinOrCreateRoom("room", {.MaxPlayers = places});
            device->Arguments.Mode = SessionMode::Multiplayer;
            device->Arguments.Relay = device->Relay;
        }
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            // Time passes only here, by about one tick per frame, so long waits cost little real
            // time. Servicing the relay before the update lets messages that are due count in the
            // same frame.
            clock.Advance(16667us);
            for (auto& device : devices) {
                device->Relay->Service();
                device->All.Update(1.0 / 60);
            }
        }
    }
    // The session must still be running, because the result of Find is dereferenced unchecked.
    Session& SessionOf(int device) { return *devices[device]->All.Find("GP"); }

    // Members are destroyed in reverse order, so the devices go before the relay and the clock.
    base::TestClock clock;
    LoopbackRelay relay;
    std::unique_ptr<Device> devices[2];
};

TEST_F(OnlineTest, PeersAgreeOverABadNetwork) {
    Connect({.Delay = 50ms, .Jitter = 40ms, .Loss = 0.2});
    const auto first = devices[0]->All.StartAsync(devices[0]->Arguments);
    Run(40);  // the second player arrives late
    // A session can't begin alone, however long it waits.
    EXPECT_FALSE(first.IsDone());
    const auto second = devices[1]->All.StartAsync(devices[1]->Arguments);
    Run(600);
    ASSERT_TRUE(first.IsDone() && second.IsDone());

    for (int device = 0; device < 2; ++device) {
        auto drop = std::make_shared<CommandDropBalls>();
        // The counts differ, 2 and 3, so the commands of the two players can't stand in for each
        // other.
        drop->Count = 2 + device;
        SessionOf(device).SendCommand(drop);
    }
    Run(600);

    const auto& a = devices[0]->Checksums;
    const auto& b = devices[1]->Checksums;
    // The devices may have finished different numbers of ticks, so only the common beginning is
    // compared. It must still cover most of the 1200 frames since the second player arrived.
    const size_t common = std::min(a.size(), b.size());
    EXPECT_GT(common, 1000u);
    EXPECT_TRUE(std::equal(a.begin(), std::next(a.begin(), common), b.begin()));
    EXPECT_LT(
        std::abs(SessionOf(0).PredictedFrame()->Number() - SessionOf(1).PredictedFrame()->Number()),
        5);
    for (const auto& device : devices) {
        // Without repeated ticks no prediction would have failed, and the test would prove little.
        EXPECT_GT(device->Resimulated, 0);
        const int final = device->All.Find("GP")->VerifiedFrame()->Number();
        for (const auto& [key, open] : device->Open) {
            // Later events may still be waiting for the final version of their tick.
            if (key.Tick <= final) EXPECT_EQ(open, 0);
        }
    }
    const auto last =
        std::min(SessionOf(0).VerifiedFrame()->Number(), SessionOf(1).VerifiedFrame()->Number());
    // Takes the map by value, since events that only one device has confirmed so far are erased
    // from it.
    const auto upTo = [last](std::map<EventKey, int> events) {
        std::erase_if(events, [last](const auto& event) { return event.first.Tick > last; });
        return events;
    };
    EXPECT_EQ(upTo(devices[0]->Confirmed), upTo(devices[1]->Confirmed));
}

TEST_F(OnlineTest, SurvivesErrorsInPredictedFrames) {
    Connect({.Delay = 50ms});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Log::Init(LogLevel::None, nullptr);
    int failures = 0;
    const auto subscription = devices[0]->All.Simulated().Subscribe([&](const auto& ticked) {
        // Only the predicted versions of tick 100 fail, and only on the first device. The final
        // version has to succeed, or the session would end. The tick may be predicted several
        // times, so the number of failures isn't fixed.
        if (!ticked.IsPredicted || ticked.Tick != 100) return;
        ++failures;
        throw base::Exception("nobody did this");
    });
    Run(400);
    ASSERT_NE(devices[0]->All.Find("GP"), nullptr);
    EXPECT_GT(failures, 0);
    EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 360);
    const auto& a = devices[0]->Checksums;
    const auto& b = devices[1]->Checksums;
    const size_t common = std::min(a.size(), b.size());
    EXPECT_TRUE(std::equal(a.begin(), std::next(a.begin(), common), b.begin()));
}

TEST_F(OnlineTest, ReportsSynchronizationStatistics) {
    Connect({.Delay = 50ms});
    for (auto& device : devices) (void)device->All.StartAsync(device->Arguments);
    Run(20);
    int repeated = devices[0]->Resimulated;
    for (int i = 0; i < 300; ++i) {
        Run(1);
        // Repeated covers just the latest update, so it is read after every single frame. The sum
        // must match what the handler has counted, including the first 20 frames.
        repeated += SessionOf(0).Statistics().Repeated;
    }
    const SessionStatistics now = SessionOf(0).Statistics();
    // The delay of 50 ms applies in both directions, which makes 100 ms.
    EXPECT_NEAR(now.Ping, 100, 35);  // accurate to about two ticks
    EXPECT_NEAR(now.Offset, 0, 1);
    // Input that is 50 ms old is 3 ticks old at 60 ticks per second, and these have to be
    // predicted.
    EXPECT_NEAR(now.Predicted, 3, 1);
    EXPECT_FALSE(now.IsStalling);
    EXPECT_GT(repeated, 10);
    EXPECT_EQ(repeated, devices[0]->Resimulated);

    const RelayTraffic sent = devices[0]->Relay->Traffic();
    // The relay's own round trip is half the ping, which covers the way to the other player and
    // back.
    EXPECT_NEAR(sent.RoundTripTime, 50, 1);
    EXPECT_GT(sent.BytesOut, 300);
    // Messages still on their way make the two numbers differ a little.
    EXPECT_NEAR(double(devices[1]->Relay->Traffic().BytesIn) / double(sent.BytesOut), 1, 0.1);

    devices[1]->All.Find("GP")->IsUpdateDisabled = true;
    // With no input from the other player, 100 frames exceed the default rollback window of 60
    // ticks.
    Run(100);
    EXPECT_TRUE(SessionOf(0).Statistics().IsStalling);
}

TEST_F(OnlineTest, ReportsTheTickOfADesync) {
    Connect({});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(100);
    std::vector<int> actors;
    int errorTick = 0;
    const auto dumps = devices[0]->All.FrameDumps().Subscribe([&](const Runners::FrameDump& dump) {
        actors.push_back(dump.Actor);
        EXPECT_NE(dump.Text.find("DesyncTestVar: "), std::string::npos);
    });
    const auto errors =
        devices[0]->All.ChecksumErrors().Subscribe([&](const Runners::ChecksumError& error) {
            // Later comparisons fail as well, so only the first tick is kept.
            errorTick = errorTick ? errorTick : error.Tick;
        });
    SessionOf(1).SetDesyncTestVar(FP::FromRaw(2147483647));
    Run(100);
    // The state is changed after about 100 ticks, and with an interval of 60 the next comparison
    // is at tick 120.
    EXPECT_EQ(errorTick, 120);
    std::ranges::sort(actors);
    // Each player's dump arrives once, although more than one comparison fails.
    EXPECT_EQ(actors, (std::vector{1, 2}));
    EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 180);
}

TEST_F(OnlineTest, ContinuesWithoutAPlayerWhoLeft) {
    Connect({.Delay = 30ms});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(100);
    // Shutting down also leaves the room, as DisconnectsAtEnd is true by default. The other device
    // then fills in absent input instead of waiting.
    devices[1]->All.Shutdown("GP");
    Run(100);
    EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 180);
    EXPECT_EQ(SessionOf(0).VerifiedFrame()->Globals().PlayerConnectedCount, 1);
}

TEST_F(OnlineTest, ContinuesWithoutAnUnresponsivePlayer) {
    struct Loss : IRelayCallbacks {
        void OnDisconnected(DisconnectCause cause) override { Cause = cause; }
        DisconnectCause Cause = DisconnectCause::None;
    };
    for (const bool speaksNowAndThen : {false, true}) {
        Connect({.Delay = 30ms});
        Loss loss;
        devices[1]->Relay->AddCallbacks(loss);
        for (auto& device : devices) device->All.Start(device->Arguments);
        Run(100);
        const auto wait = [&](int frames) {
            for (int i = 0; i < frames; ++i) {
                const auto session = devices[1]->All.Find("GP");
                // In the first pass the session is never updated while waiting. In the second it
                // gets one update in 100 frames, which must not be enough to keep its place.
                if (session) session->IsUpdateDisabled = !speaksNowAndThen || i % 100;
                Run(1);
            }
        };
        wait(500);
        // After 500 frames, about 8.3 s, the silent player still counts as connected. After 900
        // frames, or 15 s, it must not.
        EXPECT_EQ(SessionOf(0).VerifiedFrame()->Globals().PlayerConnectedCount, 2);
        wait(400);
        EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 200);
        EXPECT_EQ(SessionOf(0).VerifiedFrame()->Globals().PlayerConnectedCount, 1);

        // Otherwise each device would continue without the other, and both players would win.
        const auto session = devices[1]->All.Find("GP");
        if (session) session->IsUpdateDisabled = false;
        // Once it is updated again, the excluded device has to notice its exclusion within a few
        // frames and end its own session.
        Run(5);
        EXPECT_EQ(devices[1]->All.Find("GP"), nullptr);
        EXPECT_EQ(loss.Cause, DisconnectCause::ClientTimeout);
        // The relay client outlives `loss`, which ends with this pass of the loop.
        devices[1]->Relay->RemoveCallbacks(loss);
    }
}

TEST_F(OnlineTest, RunsOnSlowDevices) {
    Connect({.Delay = 30ms});
    for (auto& device : devices) device->All.Start(device->Arguments);
    for (int i = 0; i < 300; ++i) {
        // With Run, each pass takes about 97 ms by the clock but passes only 1/60 s to the
        // session. The 300 passes last 29 s, so limits measured by the clock must not take
        // slowness for absence.
        clock.Advance(80ms);
        Run(1);
    }
    EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 250);
}

TEST_F(OnlineTest, ContinuesIfAPeerRendersRarely) {
    Connect({.Delay = 30ms});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(1);
    // The 40 passes last 24 s, longer than a silent player is tolerated above. This peer simulates
    // about 21 of every 36 ticks, so it is slow but must stay connected.
    for (int i = 0; i < 40; ++i) {
        SessionOf(1).IsUpdateDisabled = true;
        Run(35);
        SessionOf(1).IsUpdateDisabled = false;
        devices[1]->All.Update(1.0 / 3);  // a frame of 0.6 s, of which at most 1/3 s is simulated
        Run(1);
        ASSERT_NE(devices[1]->All.Find("GP"), nullptr) << i;
    }
    EXPECT_EQ(SessionOf(0).VerifiedFrame()->Globals().PlayerConnectedCount, 2);
}

TEST_F(OnlineTest, APlayerJoinsOnlyOnce) {
    Connect({});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(30);
    // The player has already joined when the session started. The repeated join is expected to
    // lower the count from 2 to 1, on both devices alike, without stopping either session.
    SessionOf(1).AddPlayer(0, RuntimePlayerBase());
    Run(30);
    for (int device = 0; device < 2; ++device) {
        EXPECT_GT(SessionOf(device).VerifiedFrame()->Number(), 50);
        EXPECT_EQ(SessionOf(device).VerifiedFrame()->Globals().PlayerConnectedCount, 1);
    }
}

TEST_F(OnlineTest, ASpectatorStaysInSyncAndDoesNotDelayThePlayers) {
    Connect({.Delay = 50ms, .Jitter = 40ms, .Loss = 0.2}, 3);
    Device watcher(relay.CreateClient());
    watcher.Relay->Connect({});
    // The room already exists with 3 places, so no options are needed.
    watcher.Relay->JoinOrCreateRoom("room", {});
    watcher.Arguments.Mode = SessionMode::Spectating;
    watcher.Arguments.Relay = watcher.Relay;
    for (auto& device : devices) device->All.Start(device->Arguments);
    watcher.All.Start(watcher.Arguments);
    // Run only serves the two players, so the watcher is serviced and updated here. When it isn't
    // watching, it does neither and looks like a frozen device.
    const auto run = [&](int frames, bool isWatching) {
        for (int i = 0; i < frames; ++i) {
            Run(1);
            if (!isWatching) continue;
            watcher.Relay->Service();
            watcher.All.Update(1.0 / 60);
        }
    };
    run(300, true);
    run(300, false);
    // The watcher was frozen for 300 of these 600 frames, and the players must not have waited for
    // it.
    EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), 500);
    run(600, true);
    const auto& seen = watcher.Checksums;
    const auto& played = devices[0]->Checksums;
    EXPECT_GT(seen.size(), 800u);
    // `at` throws if the watcher has a final tick that the player lacks, so this also checks that
    // it never gets ahead.
    for (const auto& [tick, checksum] : seen) ASSERT_EQ(checksum, played.at(tick)) << tick;
}

TEST_F(OnlineTest, EndsWhenTheServerEndsIt) {
    Connect({});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(10);
    std::string told;
    const auto reasons = devices[0]->All.PluginDisconnects().Subscribe(
        [&told](const std::string& reason) { told += reason + " "; });
    const auto ends = devices[0]->All.GameDestroyed().Subscribe(
        [&told](const Runners::Ended& ended) { told += base::TextOf(ended.Cause); });
    // The first device joined first and so has actor number 1.
    relay.Kick("room", 1, "cheating");
    Run(2);
    // One string collects both notifications, so this also checks that each arrives once and that
    // the reason comes before the end.
    EXPECT_EQ(told, "cheating NetworkError");
    EXPECT_EQ(devices[0]->All.Find("GP"), nullptr);
    EXPECT_NE(devices[1]->All.Find("GP"), nullptr);
}

// The messages are like those that the player's own session sends, except for their numbers.
TEST_F(OnlineTest, IgnoresInvalidTickNumbersOfAPeer) {
    constexpr int32_t kLeast = std::numeric_limits<int32_t>::min();
    constexpr int32_t kMost = std::numeric_limits<int32_t>::max();
    Connect({});
    for (auto& device : devices) device->All.Start(device->Arguments);
    Run(10);
    Log::Init(LogLevel::None, nullptr);
    // The ends of the int32_t range would overflow in unchecked arithmetic. The last two entries
    // use an ordinary tick and vary only the advantage.
    for (const auto& [tick, advantage] :
         {std::pair(kMost, 0), {kLeast, 0}, {99'999'999, 0}, {20, kLeast}, {20, kMost}}) {
        BitStream message;
        // The fields have to be written in the order in which the receiver reads them.
        uint8_t kind = 1;
        message.Serialize(kind);
        std::vector<int32_t> known{0, 0}, records;
        int32_t numbers[] = {tick, advantage}, first = 1;
        for (int32_t& number : numbers) message.Serialize(number);
        message.Serialize(known);
        message.Serialize(first);
        message.Serialize(records);
        devices[1]->Relay->Send(message.Bytes(), true);
        const int before = SessionOf(0).VerifiedFrame()->Number();
        Run(60);
        // The real session of the same peer keeps sending, so play must go on at nearly full
        // speed: more than 50 ticks in 60 frames.
        EXPECT_GT(SessionOf(0).VerifiedFrame()->Number(), before + 50) << tick << " " << advantage;
    }
}

TEST_F(OnlineTest, DropsInvalidMessagesOfAPeer) {
    Connect({});
    const auto start = devices[0]->All.StartAsync(devices[0]->Arguments, 2s);
    // The fixed seed produces the same messages in every run.
    std::mt19937 random(3);
    const auto send = [&] {
        std::vector<uint8_t> bytes(random() % 60);
        for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(random());
        // Keeps the first byte, where the kind of a message is written above, between 0 and 4.
        // Otherwise most messages would probably be dropped for their kind alone, and the rest of
        // their bytes would never be read.
        if (!bytes.empty()) bytes[0] %= 5;
        devices[1]->Relay->Send(bytes, true);
    };
    Log::Init(LogLevel::None, nullptr);
    for (int i = 0; i < 2000; ++i) send();
    Run(1);
    // The second device never starts a session, so nothing in these messages may pass for its
    // arrival.
    EXPECT_FALSE(start.IsDone());
    // 130 frames are about 2.2 s, just beyond the limit of 2 s given to StartAsync.
    Run(130);
    EXPECT_THROW(start.Get(), base::Exception);
}

}  // namespace
}  // namespace simulation::toy
