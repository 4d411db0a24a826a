/*
 * Connects a client to a bare packet host that plays the relay, then lets the host fall silent and
 * counts the frames until the client gives up. A test clock is moved by hand, so the long waits
 * take no real time.
 */
#include "simulation/session/NetworkRelay.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/testing/Waiting.h"
#include "localserver/relay.pb.h"

namespace simulation {
namespace {

using namespace std::chrono_literals;

struct Loss : IRelayCallbacks {
    void OnDisconnected(DisconnectCause cause) override { Cause = cause; }
    DisconnectCause Cause = DisconnectCause::None;
};

// The other players treat a device as gone after ten seconds.
TEST(NetworkRelayClient, DetectsALostNetworkBeforeThePeersDo) {
    // 140 frames of 50 ms make 7 s of silence. A frame of 1 s counts as only 100 ms, so it takes
    // 70. A frame of 9 s reaches the limit for a single pause at once.
    const struct {
        base::Ticks Frame;
        int Frames;
    } cases[] = {{50ms, 140}, {1s, 70}, {9s, 1}};
    for (const auto& [frame, frames] : cases) {
        base::TestClock clock;
        base::PacketHost relay({"127.0.0.1"}, 0, 1);
        NetworkRelayClient client("127.0.0.1", relay.Port());
        Loss loss;
        client.AddCallbacks(loss);
        client.Connect({});
        base::RunFramesUntil([&] { return client.Region() == "eu"; },
                             [&] {
                                 const auto event = relay.Receive(1ms);
                                 localserver::relay::Notice welcome;
                                 welcome.set_region("eu");
                                 if (event) {
                                     relay.Send(*event->From, welcome.SerializeAsString(), true);
                                 }
                                 client.Service();
                             });
        int passed = 0;
        // From here on the relay is never served. The limit of 200 ends the loop if the loss goes
        // unnoticed.
        for (; passed < 200 && client.IsConnected(); ++passed) {
            clock.Advance(frame);
            client.Service();
        }
        EXPECT_NEAR(passed, frames, 2) << frame.count();
        EXPECT_EQ(loss.Cause, DisconnectCause::ClientTimeout);
    }
}

}  // namespace
}  // namespace simulation
