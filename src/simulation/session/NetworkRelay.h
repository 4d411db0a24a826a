/*
 * Declares a relay client whose state is spread over a few members. _peer is set from Connect
 * until the connection ends, _isKnown follows when the relay's region has been accepted, and _room
 * exists only between joining and the end of the connection. Nothing happens in the background:
 * packets are read, time limits checked and callbacks delivered only in Service, so it must be
 * called regularly.
 */
#pragma once

#include <string>

#include "base/PacketHost.h"
#include "localserver/relay.fwd.h"
#include "simulation/session/RelayCallbacks.h"

namespace simulation {

/// A connection to the relay of a platform server, over UDP. Must be used on the main thread.
class NetworkRelayClient final : public RelayClient {
public:
    NetworkRelayClient(std::string host, int port) : _host(std::move(host)), _port(port) {}
    ~NetworkRelayClient() override;

    /// Simulates a bad network for all messages that arrive from now on.
    void SetNetwork(const SimulatedNetwork& network) { _arrivals.Network = network; }

    void AddCallbacks(IRelayCallbacks& callbacks) override { _callbacks.Add(callbacks); }
    void RemoveCallbacks(IRelayCallbacks& callbacks) override { _callbacks.Remove(callbacks); }
    void Service() override;

    bool Connect(const RelaySettings& settings) override;
    bool RequestRegions(const RelaySettings& settings) override;
    bool JoinOrCreateRoom(const std::string& name, const RelayRoomOptions& options) override;
    void Disconnect(DisconnectCause cause) override;

    void SetAuthentication(RelayAuthentication authentication) override {
        _authentication = std::move(authentication);
    }
    void SetNickName(std::string name) override { _nickName = std::move(name); }
    const std::string& NickName() const override { return _nickName; }
    // Already true while the relay hasn't answered yet; OnConnected tells when it has.
    bool IsConnected() const override { return _peer != nullptr; }
    const std::string& Region() const override { return _region; }
    // The pointer is valid only until the connection ends.
    const RelayRoom* CurrentRoom() const override { return _room ? &*_room : nullptr; }
    int ActorNumber() const override { return _room ? _actor : -1; }
    std::string ConnectionSummary() const override;
    RelayTraffic Traffic() const override { return _traffic; }
    const SimulatedNetwork* Simulated() const override { return _arrivals.Simulated(); }

    void Send(std::span<const uint8_t> bytes, bool isReliable) override;

private:
    void Take(const base::PacketHost::Event& event);
    void Take(const localserver::relay::Notice& notice, bool isReliable);
    void OnWelcome(const std::string& region);
    void OnJoined(const localserver::relay::Joined& joined);
    // Doesn't need a room, unlike the public overload, since logins and join requests go through
    // here too.
    void Send(const localserver::relay::Request& request, bool isReliable = true);
    /// Ends the connection if nothing has been received for too long.
    void PassTime();
    void End(DisconnectCause cause);
    void Tell(RelayCallbacks::Delivery what);

    const std::string _host;
    const int _port;
    // Created anew by each Connect.
    std::optional<base::PacketHost> _packets;
    // Belongs to _packets and is null without a connection.
    base::PacketHost::Peer* _peer = nullptr;
    bool _isKnown = false;  // the relay has answered
    bool _asksForRegions = false;
    RelaySettings _settings;
    RelayAuthentication _authentication;
    std::string _nickName;
    std::string _region;
    std::string _roomName;  // the room that was requested
    std::optional<RelayRoom> _room;
    // Only meaningful while _room is set.
    int _actor = 0;
    RelayCallbacks _callbacks;
    SimulatedArrivals _arrivals;
    RelayTraffic _traffic;
    // The total of lost packets at the last event, from which the next increase is computed.
    int _lost = 0;
    base::Ticks _lastService{0};
    // The time without a new answer, with a limit on what a single call can add.
    base::Ticks _silence{0};
    // Compared with the peer's current value to see whether anything was received since the last
    // call.
    uint32_t _lastAnswer = 0;
};

}  // namespace simulation
