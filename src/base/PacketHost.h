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

/// Exchanges packets with others over UDP. Reliable ones come in order, or the connection ends; the
/// rest may be lost or overtaken. One thread.
class PacketHost {
public:
    using Peer = _ENetPeer;
    enum class EventKinds { Connected, Disconnected, Received };
    struct Event {
        EventKinds Kind;
        Peer* From;
        uint32_t Reason = 0;  // what the other side has said at its end; 0 if it has fallen silent
        std::string Packet;
        bool IsReliable = false;
    };
    /// How well packets get to a peer.
    struct Quality {
        double RoundTripTime, RoundTripVariance;  // in milliseconds
        int Lost;                                 // reliable packets, in the last ten seconds
        uint32_t LastAnswer;                      // another number after each sign of life
    };

    /// Connects to one other.
    PacketHost();
    /// Lets others connect, so many at each of these addresses of the machine, which answers by the
    /// one that they know; port 0 picks a free one. An error if the port is taken.
    PacketHost(const std::vector<std::string>& addresses, int port, int mostPeers);
    ~PacketHost();

    int Port() const;

    /// An event tells how it went. Null if nobody knows that host.
    Peer* Connect(const std::string& host, int port);
    /// Says so to the other side; no event follows.
    void Disconnect(Peer& peer, uint32_t reason);
    void Send(Peer& peer, const std::string& packet, bool isReliable);
    /// The next event, if one comes within this time; it may give up earlier. Without regular calls
    /// connections end.
    std::optional<Event> Receive(std::chrono::milliseconds patience = {});

    static Quality QualityOf(const Peer& peer);
    /// The memory, in bytes, of what the peer has been sent and hasn't acknowledged. It has no
    /// limit.
    size_t Unacknowledged(const Peer& peer) const;

private:
    struct Free {
        void operator()(_ENetHost* host) const;
    };
    void Add(_ENetHost* host);

    std::map<const Peer*, size_t> _unacknowledged;         // the packets count themselves out
    std::vector<std::unique_ptr<_ENetHost, Free>> _hosts;  // one for each address
};

}  // namespace base
