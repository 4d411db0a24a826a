#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct _ENetHost;
struct _ENetPeer;

namespace base {

/// Exchanges packets over UDP. Reliable packets arrive in order, or the connection ends; others may
/// be lost or arrive out of order. Not thread-safe.
class PacketHost {
public:
    using Peer = _ENetPeer;
    enum class EventKinds { Connected, Disconnected, Received };
    struct Event {
        EventKinds Kind;
        Peer* From;
        uint32_t Reason = 0;  // what the peer passed to `Disconnect`; 0 if the connection timed out
        std::string Packet;
        bool IsReliable = false;
    };
    /// The quality of the connection to a peer.
    struct Quality {
        double RoundTripTime, RoundTripVariance;  // in milliseconds
        int Lost;                                 // reliable packets lost in the last ten seconds
        uint32_t LastAnswer;                      // changes whenever the peer acknowledges a packet
    };

    /// Creates a client, which can connect to one server.
    PacketHost();
    /// Creates a server that accepts up to `mostPeers` connections at each of these local
    /// addresses, and up to a quarter of them from the same machine. It replies from the address
    /// that the peer has connected to. Port 0 selects a free port. Throws if the port is in use.
    PacketHost(const std::vector<std::string>& addresses, int port, int mostPeers);
    ~PacketHost();

    int Port() const;

    /// Starts connecting; an event reports the result. Returns null if the host name can't be
    /// resolved.
    Peer* Connect(const std::string& host, int port);
    /// Notifies the peer and disconnects. No event follows.
    void Disconnect(Peer& peer, uint32_t reason);
    void Send(Peer& peer, const std::string& packet, bool isReliable);
    /// Waits up to `patience` for the next event; may return earlier without one. Must be called
    /// regularly, or else the connections time out.
    std::optional<Event> Receive(std::chrono::milliseconds patience = {});

    static Quality QualityOf(const Peer& peer);
    /// Returns the memory, in bytes, used by packets that have been sent to the peer but not
    /// acknowledged yet. There is no limit.
    size_t Unacknowledged(const Peer& peer) const;

private:
    struct Free {
        void operator()(_ENetHost* host) const;
    };
    void Add(_ENetHost* host);

    std::map<const Peer*, size_t> _unacknowledged;         // decremented when packets are freed
    std::vector<std::unique_ptr<_ENetHost, Free>> _hosts;  // one per address
};

}  // namespace base
