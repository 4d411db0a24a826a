/*
 * Runs a real relay on loopback addresses and talks to it through `PacketHost`, the same class
 * that the relay uses. The authenticator returns the token itself as the player's id, so an empty
 * token is invalid. Each test polls its hosts until the expected event arrives, so a missing event
 * shows as a wait that doesn't end normally.
 */
#include "localserver/RelayServer.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/testing/Waiting.h"
#include "localserver/relay.pb.h"

namespace localserver {
namespace {

using base::PacketHost;

TEST(RelayServer, DisconnectsClientsThatSendInvalidData) {
    const base::TestClock clock;  // so that even a slow machine exceeds the rate limit
    const RelayServer server({"127.0.0.1"}, 0, [](const std::string& token) { return token; });
    relay::Request login, stranger, message, join, crowd;
    login.mutable_login()->set_token("somebody");
    // Creates a login with an empty token, which still counts as a login.
    stranger.mutable_login();
    message.set_message("hello");
    join.mutable_join()->set_room("room");
    crowd = join;
    // Far above the 16 players that a room may have at most.
    crowd.mutable_join()->set_max_players(1'000'000);
    std::vector<std::string> flood{login.SerializeAsString(), join.SerializeAsString()};
    relay::Request much;
    much.set_message(std::string(100'000, 'x'));
    // Each of these costs a little over 100,200 bytes, including the 200 per packet. Ten make
    // about 1,002,000, which is still below the limit of 1,048,576; the eleventh exceeds it.
    flood.insert(flood.end(), 12, much.SerializeAsString());
    // Pairs the packets that a client sends with the reason for which the relay should disconnect
    // it.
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
        // Each case needs a new connection, because the relay ends the previous one.
        PacketHost client;
        PacketHost::Peer* const peer = client.Connect("127.0.0.1", server.Port());
        std::optional<uint32_t> end;
        base::RunFramesUntil([&] { return end.has_value(); },
                             [&] {
                                 const auto event = client.Receive(std::chrono::milliseconds(1));
                                 if (!event) return;
                                 if (event->Kind == PacketHost::EventKinds::Connected) {
                                     // Sent reliably, because the cases depend on the order, such
                                     // as login before join.
                                     for (const auto& each : packets)
                                         client.Send(*peer, each, true);
                                 } else if (event->Kind == PacketHost::EventKinds::Disconnected) {
                                     end = event->Reason;
                                 }
                             });
        EXPECT_EQ(end, reason) << testing::PrintToString(packets);
    }
}

TEST(RelayServer, HasRoomForOthersIfOneMachineTakesAllItCan) {
    const base::TestClock clock;  // the relay would disconnect clients that don't log in
    const RelayServer server({"127.0.0.1"}, 0, [](const std::string& token) { return token; });
    // The different loopback addresses make the hosts look like separate machines to the relay.
    PacketHost crowd({"127.0.0.2"}, 0, 300), other({"127.0.0.3"}, 0, 1);
    const auto hasConnected = [](PacketHost& client) {
        const auto event = client.Receive(std::chrono::milliseconds(1));
        return event && event->Kind == PacketHost::EventKinds::Connected;
    };
    // More than the 256 places of the relay, so this one machine would fill it if there were no
    // limit per address.
    for (int i = 0; i < 300; ++i) crowd.Connect("127.0.0.1", server.Port());
    int connected = 0;
    // One address gets 64 connections, which leaves places for others.
    base::RunFramesUntil([&] { return connected == 64; },
                         [&] { connected += hasConnected(crowd); });
    other.Connect("127.0.0.1", server.Port());
    bool isConnected = false;
    base::RunFramesUntil([&] { return isConnected; },
                         [&] {
                             // The crowd still has to be served, so that its connections stay
                             // alive while the other client connects.
                             hasConnected(crowd);
                             isConnected = hasConnected(other);
                         });
}

TEST(RelayServer, ListensOnAllItsAddresses) {
    const std::vector<std::string> addresses{"127.0.0.1", "127.0.0.2"};
    // Port 0 picks a free port, which then has to be the same on both addresses.
    const RelayServer server(addresses, 0, [](const std::string& token) { return token; });
    for (const std::string& address : addresses) {
        PacketHost client;
        client.Connect(address, server.Port());
        bool isConnected = false;
        base::RunFramesUntil([&] { return isConnected; },
                             [&] {
                                 const auto event = client.Receive(std::chrono::milliseconds(1));
                                 isConnected =
                                     event && event->Kind == PacketHost::EventKinds::Connected;
                             });
    }
}

TEST(RelayServer, DisconnectsClientsThatSendNoAcknowledgments) {
    const RelayServer server({"127.0.0.1"}, 0, [](const std::string& token) { return token; });
    relay::Request login, join, much;
    login.mutable_login()->set_token("somebody");
    join.mutable_join()->set_room("room");
    much.set_message(std::string(100'000, 'x'));
    // Both use the same token. The relay lets a player be in a room twice, as the seat of a
    // connected client isn't looked up.
    PacketHost deaf, talker;
    PacketHost::Peer* relayOfTalker = nullptr;
    for (PacketHost* const client : {&deaf, &talker}) {
        // The talker comes last, so the variable ends up with its connection.
        relayOfTalker = client->Connect("127.0.0.1", server.Port());
        relay::Notice notice;
        base::RunFramesUntil([&] { return notice.has_joined(); },
                             [&] {
                                 const auto event = client->Receive(std::chrono::milliseconds(1));
                                 if (!event) return;
                                 // Events other than packets leave the notice without `joined`, so
                                 // the wait goes on.
                                 notice.ParseFromString(event->Packet);
                                 if (event->Kind != PacketHost::EventKinds::Connected) return;
                                 client->Send(*event->From, login.SerializeAsString(), true);
                                 client->Send(*event->From, join.SerializeAsString(), true);
                             });
    }
    // The relay has to forward about 600,000 bytes to the deaf client, more than the 524,288 that
    // may be unacknowledged; five messages would not be enough. The talker itself stays below its
    // limit of 1,048,576.
    for (int i = 0; i < 6; ++i) talker.Send(*relayOfTalker, much.SerializeAsString(), true);
    relay::Notice notice;
    // `deaf` isn't polled here, so it acknowledges nothing. Actor numbers start at 1, so anything
    // but 0 means that a client has left the room.
    base::RunFramesUntil([&] { return notice.left() != 0; },
                         [&] {
                             const auto event = talker.Receive(std::chrono::milliseconds(1));
                             if (event) notice.ParseFromString(event->Packet);
                         });
    std::optional<uint32_t> end;
    // Only now does the deaf client read its events, to learn why it was disconnected.
    base::RunFramesUntil([&] { return end.has_value(); },
                         [&] {
                             const auto event = deaf.Receive(std::chrono::milliseconds(1));
                             if (event && event->Kind == PacketHost::EventKinds::Disconnected) {
                                 end = event->Reason;
                             }
                         });
    EXPECT_EQ(end, relay::TOO_MUCH);
}

}  // namespace
}  // namespace localserver
