#include "base/PacketHost.h"

#include <enet/enet.h>
#include <gtest/gtest.h>

#include "base/ScopeGuard.h"

namespace base {
namespace {

TEST(PacketHost, DeliversLostPacketsAsSoonAsTheConnectionRecovers) {
    PacketHost server({"127.0.0.1"}, 0, 1);
    ENetHost* const client = enet_host_create(nullptr, 1, 1, 0, 0);
    const ScopeGuard destroy([client] { enet_host_destroy(client); });
    static bool isNetworkDown = false;
    client->intercept = [](ENetHost*, ENetEvent*) { return int{isNetworkDown}; };
    ENetAddress address{.host = 0, .port = static_cast<enet_uint16>(server.Port())};
    enet_address_set_host_ip(&address, "127.0.0.1");
    enet_peer_timeout(enet_host_connect(client, &address, 1, 0), 0, 100'000, 100'000);

    PacketHost::Peer* peer = nullptr;
    const uint32_t start = enet_time_get();
    for (int ms = 0; ms < 27'000; ms += 5) {
        enet_time_set(start + ms);
        isNetworkDown = ms > 10'000 && ms < 24'000;
        ENetEvent received;
        while (enet_host_service(client, &received, 0) > 0) {
            if (received.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(received.packet);
        }
        while (const auto event = server.Receive()) {
            ASSERT_NE(event->Kind, PacketHost::EventKinds::Disconnected) << "after " << ms << " ms";
            peer = event->From;
        }
        if (peer && ms % 700 == 0) server.Send(*peer, "message", true);
    }
    ASSERT_TRUE(peer);
    EXPECT_EQ(server.Unacknowledged(*peer), 0);
}

}  // namespace
}  // namespace base
