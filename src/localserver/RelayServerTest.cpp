#include "localserver/RelayServer.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/testing/Waiting.h"
#include "localserver/relay.pb.h"

namespace localserver {
namespace {

using base::PacketHost;

TEST(RelayServer, EndsTheConnectionsOfWhoeverTalksNonsense) {
    const base::TestClock clock;  // no machine is too slow for the flood
    const RelayServer server("127.0.0.1", 0, [](const std::string& token) { return token; });
    relay::Request login, stranger, message, join, crowd;
    login.mutable_login()->set_token("somebody");
    stranger.mutable_login();
    message.set_message("hello");
    join.mutable_join()->set_room("room");
    crowd = join;
    crowd.mutable_join()->set_max_players(1'000'000);
    std::vector<std::string> flood{login.SerializeAsString(), join.SerializeAsString()};
    relay::Request much;
    much.set_message(std::string(100'000, 'x'));
    flood.insert(flood.end(), 12, much.SerializeAsString());
    const std::pair<std::vector<std::string>, uint32_t> cases[] = {
        {{"\xff\xff"}, relay::NONSENSE},
        {{""}, relay::NONSENSE},
        {{stranger.SerializeAsString()}, relay::UNKNOWN_TOKEN},
        {{message.SerializeAsString()}, relay::NONSENSE},
        {{join.SerializeAsString()}, relay::NONSENSE},
        {{login.SerializeAsString(), crowd.SerializeAsString()}, relay::NONSENSE},
        {{login.SerializeAsString(), join.SerializeAsString(), join.SerializeAsString()},
         relay::NONSENSE},
        {flood, relay::TOO_MUCH},
    };
    for (const auto& [packets, reason] : cases) {
        PacketHost client;
        PacketHost::Peer* const peer = client.Connect("127.0.0.1", server.Port());
        std::optional<uint32_t> end;
        base::RunFramesUntil([&] { return end.has_value(); },
                             [&] {
                                 const auto event = client.Receive(std::chrono::milliseconds(1));
                                 if (!event) return;
                                 if (event->Kind == PacketHost::EventKinds::Connected) {
                                     for (const auto& each : packets)
                                         client.Send(*peer, each, true);
                                 } else if (event->Kind == PacketHost::EventKinds::Disconnected) {
                                     end = event->Reason;
                                 }
                             });
        EXPECT_EQ(end, reason) << testing::PrintToString(packets);
    }
}

}  // namespace
}  // namespace localserver
