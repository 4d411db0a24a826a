/*
 * Exchanges packets over UDP with ENet, either as a client with a single peer or as a server with
 * one ENet host per address. `Receive` drives all hosts: besides returning events, it lets ENet
 * acknowledge, resend and detect lost connections, so it has to be called regularly even if no
 * packets are expected. `Send` and `Disconnect` flush their host at once. For each peer,
 * `_unacknowledged` counts the memory of packets that ENet still holds; `Send` adds to it and the
 * packet's free callback subtracts.
 */
#include "base/PacketHost.h"

#include <enet/enet.h>
#include <poll.h>

#include <algorithm>
#include <span>

#include "base/Exception.h"
#include "base/ScopeGuard.h"

namespace base {

namespace {

// 131,072 bytes. `enet_peer_send` refuses a longer packet.
constexpr size_t LargestPacket = 128 << 10;
// The limit for received bytes per peer that are waiting for `Receive`.
constexpr size_t MostWaiting = 4 << 20;
// A peer doesn't respond for several seconds while it is loading a scene.
constexpr uint32_t LongestSilence = 15'000;

// ENet is initialized once per process, by the first constructor that gets here. The result is
// kept, so after a failure each later call throws as well.
void Initialize() {
    static const int result = enet_initialize();
    if (result != 0) throw Exception("failed to initialize the network library");
}

void SetPatience(ENetPeer& peer) {
    // As the minimum and maximum are equal, the number of attempts has no influence: ENet gives up
    // when a reliable packet has gone unacknowledged for 15 seconds.
    enet_peer_timeout(&peer, ENET_PEER_TIMEOUT_LIMIT, LongestSilence, LongestSilence);
}

/// Limits the time until lost packets are sent again. ENet doubles it after each attempt, and would
/// finally end a connection that has been working again for many seconds.
void LimitResendTimes(ENetHost& host) {
    constexpr uint32_t longest = 1'000;  // ENet doubles it once more
    for (ENetPeer& peer : std::span(host.peers, host.peerCount)) {
        ENetList& sent = peer.sentReliableCommands;
        for (auto* each = enet_list_begin(&sent); each != enet_list_end(&sent);
             each = enet_list_next(each)) {
            // The cast works because an `ENetOutgoingCommand` begins with its list node.
            auto& command = *reinterpret_cast<ENetOutgoingCommand*>(each);
            // A timeout of 1,600 ms becomes 1,000 ms, while one of 300 ms stays. ENet doubles the
            // value with each resend, so it has to be capped again before each call of
            // `enet_host_service`.
            command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
        }
    }
}

// An estimate that counts one command even if the packet is split into fragments. It must give the
// same value when the packet is sent and when it is freed, or the peer's count wouldn't return to
// zero.
size_t MemoryOf(const ENetPacket& packet) {
    return sizeof(ENetPacket) + sizeof(ENetOutgoingCommand) + packet.dataLength;
}

}  // namespace

// This also frees packets that are still queued, and their callbacks write to `_unacknowledged`,
// so that map has to outlive the hosts.
void PacketHost::Free::operator()(_ENetHost* host) const { enet_host_destroy(host); }

PacketHost::PacketHost() {
    Initialize();
    // Without an address, the system chooses the port. The host has one peer and one channel, and
    // no bandwidth limits.
    ENetHost* const host = enet_host_create(nullptr, 1, 1, 0, 0);
    if (!host) throw Exception("failed to open a UDP port");
    Add(host);
}

PacketHost::PacketHost(const std::vector<std::string>& addresses, int port, int mostPeers) {
    Initialize();
    for (const std::string& address : addresses) {
        ENetAddress own{.host = ENET_HOST_ANY, .port = static_cast<enet_uint16>(port)};
        ENetHost* const host = enet_address_set_host_ip(&own, address.c_str()) == 0
                                   ? enet_host_create(&own, mostPeers, 1, 0, 0)
                                   : nullptr;
        if (!host) {
            throw Exception("can't listen for packets at " + address + ":" + std::to_string(port));
        }
        // Limits the peers that share one IP address to a quarter of the total: 16 of 64, but at
        // least 1 if there are fewer than 4.
        host->duplicatePeers = std::max(1, mostPeers / 4);
        Add(host);
        // If `port` is 0, the system picks one for the first address, and the other addresses then
        // use the same.
        port = Port();
    }
}

PacketHost::~PacketHost() = default;

void PacketHost::Add(ENetHost* host) {
    host->maximumPacketSize = LargestPacket;
    host->maximumWaitingData = MostWaiting;
    _hosts.emplace_back(host);
}

// Needs at least one host, so the list of addresses must not be empty.
int PacketHost::Port() const { return _hosts.front()->address.port; }

// Only starts connecting; `Receive` reports the outcome. Returns null if the name can't be
// resolved or no peer is free, which for a client means that its only one is in use.
PacketHost::Peer* PacketHost::Connect(const std::string& host, int port) {
    ENetAddress address{.host = 0, .port = static_cast<enet_uint16>(port)};
    if (enet_address_set_host(&address, host.c_str()) != 0) return nullptr;
    ENetPeer* const peer = enet_host_connect(_hosts.front().get(), &address, 1, 0);
    if (peer) SetPatience(*peer);
    return peer;
}

void PacketHost::Disconnect(Peer& peer, uint32_t reason) {
    // `enet_peer_disconnect_now` discards what is still queued for the peer, so earlier packets
    // have to go out first. They aren't sent again if they get lost.
    enet_host_flush(peer.host);
    enet_peer_disconnect_now(&peer, reason);
}

void PacketHost::Send(Peer& peer, const std::string& bytes, bool isReliable) {
    // Without the second flag, packets that need several datagrams would be sent reliably.
    constexpr enet_uint32 unreliable =
        ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
    ENetPacket* const packet = enet_packet_create(
        bytes.data(), bytes.size(), isReliable ? ENET_PACKET_FLAG_RELIABLE : unreliable);
    size_t& unacknowledged = _unacknowledged[&peer];
    unacknowledged += MemoryOf(*packet);
    // The packet keeps a pointer into the map, so the container must not move its values when
    // other peers are added.
    packet->userData = &unacknowledged;
    packet->freeCallback = [](ENetPacket* sent) {
        *static_cast<size_t*>(sent->userData) -= MemoryOf(*sent);
    };
    // A refused packet still belongs to the caller. Destroying it runs the callback, which takes
    // its size off the count again.
    if (enet_peer_send(&peer, 0, packet) != 0) enet_packet_destroy(packet);
    enet_host_flush(peer.host);
}

// Returns at most one event. It can return nothing before `patience` is over, for example if the
// datagram that ended the wait held only an acknowledgement.
std::optional<PacketHost::Event> PacketHost::Receive(std::chrono::milliseconds patience) {
    ENetEvent event;
    const auto isNext = [&event](const auto& host) {
        LimitResendTimes(*host);
        return enet_host_service(host.get(), &event, 0) > 0;
    };
    // The search stops at the first host with an event, so `event` isn't overwritten by the next
    // host.
    if (std::ranges::none_of(_hosts, isNext)) {
        if (patience.count() == 0) return std::nullopt;
        std::vector<pollfd> sockets;
        for (const auto& host : _hosts) sockets.push_back({.fd = host->socket, .events = POLLIN});
        poll(sockets.data(), sockets.size(), static_cast<int>(patience.count()));
        if (std::ranges::none_of(_hosts, isNext)) return std::nullopt;
    }
    switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT:
            // Peers that connected from outside haven't been through `Connect`, so they get their
            // timeout here.
            SetPatience(*event.peer);
            // A deceleration of 0 disables the throttle. It would drop unreliable packets whenever
            // the round-trip time varies.
            enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                         ENET_PEER_PACKET_THROTTLE_SCALE, 0);
            return Event{EventKinds::Connected, event.peer};
        case ENET_EVENT_TYPE_DISCONNECT:
            return Event{EventKinds::Disconnected, event.peer, event.data};
        default: {
            // ENet leaves a received packet to the caller. The guard frees it after the returned
            // event has been built, and also if building it throws.
            const ScopeGuard free([&] { enet_packet_destroy(event.packet); });
            return Event{.Kind = EventKinds::Received,
                         .From = event.peer,
                         .Packet = {reinterpret_cast<const char*>(event.packet->data),
                                    event.packet->dataLength},
                         .IsReliable = (event.packet->flags & ENET_PACKET_FLAG_RELIABLE) != 0};
        }
    }
}

PacketHost::Quality PacketHost::QualityOf(const Peer& peer) {
    // ENet starts counting `packetsLost` anew at intervals, so it isn't a total for the
    // connection.
    return {static_cast<double>(peer.roundTripTime),
            static_cast<double>(peer.roundTripTimeVariance), static_cast<int>(peer.packetsLost),
            peer.lastReceiveTime};
}

// Gives 0 for a peer that nothing was sent to, without adding an entry.
size_t PacketHost::Unacknowledged(const Peer& peer) const {
    const auto found = _unacknowledged.find(&peer);
    return found == _unacknowledged.end() ? 0 : found->second;
}

}  // namespace base
