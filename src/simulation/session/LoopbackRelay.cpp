/*
 * Passes messages and room changes directly between clients in one process. Calls on a client
 * change the shared rooms at once, but their results are queued as callbacks with an arrival time
 * and handed out when the receiving client's Service runs. Rooms hold plain pointers to their
 * clients, so a client has to go through Leave before it disappears. Disconnect, Kick and the
 * destructor all lead there.
 */
#include "simulation/session/LoopbackRelay.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"

namespace simulation {

class LoopbackRelay::Client : public RelayClient {
public:
    explicit Client(LoopbackRelay& relay) : _relay(relay) {}
    ~Client() override { _relay.Leave(*this); }

    void AddCallbacks(IRelayCallbacks& callbacks) override { _callbacks.Add(callbacks); }
    void RemoveCallbacks(IRelayCallbacks& callbacks) override { _callbacks.Remove(callbacks); }
    void Service() override { _callbacks.Deliver(); }

    bool Connect(const RelaySettings& settings) override {
        if (_isConnected) return false;
        const auto& regions = _relay.Regions;
        const auto region = std::ranges::find(regions, settings.FixedRegion, &RelayRegion::Code);
        // An unknown region still returns true, since the attempt was started and its failure
        // arrives as a callback. The client stays unconnected and can try again.
        if (region == regions.end() && !settings.FixedRegion.empty()) {
            Later([](IRelayCallbacks& c) { c.OnDisconnected(DisconnectCause::InvalidRegion); });
            return true;
        }
        _isConnected = true;
        // Without a fixed region the first one is taken, so Regions must not be empty then.
        _region = settings.FixedRegion.empty() ? regions.front().Code : region->Code;
        Later([](IRelayCallbacks& c) { c.OnConnected(); });
        Later([](IRelayCallbacks& c) { c.OnConnectedToMaster(); });
        return true;
    }

    bool RequestRegions(const RelaySettings&) override {
        if (_isConnected) return false;
        // The list is copied into the callback, so later changes to Regions don't affect it.
        // _isConnected stays false throughout, so Connect can follow.
        Later([regions = _relay.Regions](IRelayCallbacks& c) { c.OnRegionListReceived(regions); });
        Later(
            [](IRelayCallbacks& c) { c.OnDisconnected(DisconnectCause::DisconnectByClientLogic); });
        return true;
    }

    bool JoinOrCreateRoom(const std::string& name, const RelayRoomOptions& options) override {
        if (!_isConnected || _room) return false;
        // Must be checked before the next line, which creates a room that is missing.
        const bool isNew = !_relay._rooms.contains(name);
        Room& room = _relay._rooms[name];
        if (isNew) room.Info = {name, options.MaxPlayers, {}};
        // A maximum of 0 means no limit. For an existing room the limit of its creator counts, not
        // the one in these options.
        if (room.Info.MaxPlayers && std::ssize(room.Clients) >= room.Info.MaxPlayers) {
            Later([](IRelayCallbacks& c) { c.OnJoinRoomFailed(1, "The room is full"); });
            return true;
        }
        // The pointer stays valid while other rooms come and go, because a std::map doesn't move
        // its elements.
        _room = &room;
        // Numbers only count up while the room exists: if actor 2 of two leaves, the next one to
        // join becomes 3.
        _actor = ++room.LastActor;
        const RelayPlayer player{_actor, _nickName};
        // This client isn't in the list yet, so it gets no notice of its own entry.
        for (Client* other : room.Clients) {
            other->Later([player](IRelayCallbacks& c) { c.OnPlayerEnteredRoom(player); });
        }
        room.Clients.push_back(this);
        room.Info.Players.push_back(player);
        if (isNew) Later([](IRelayCallbacks& c) { c.OnCreatedRoom(); });
        Later([](IRelayCallbacks& c) { c.OnJoinedRoom(); });
        return true;
    }

    void Disconnect(DisconnectCause cause) override { End(cause); }
    void End(DisconnectCause cause, const std::string& reason = "") {
        // A second call must stop here, or it would clear the OnDisconnected notice that the first
        // one queued.
        if (!_isConnected) return;
        _isConnected = false;
        _relay.Leave(*this);
        _callbacks.Clear();
        // Both notices are queued after Clear, so that it can't discard them. The reason comes
        // before the disconnection.
        if (!reason.empty()) Later([reason](IRelayCallbacks& c) { c.OnPluginDisconnect(reason); });
        Later([cause](IRelayCallbacks& c) { c.OnDisconnected(cause); });
    }

    void SetAuthentication(RelayAuthentication) override {}
    // A room keeps the name that was set when the client joined; a later change doesn't reach its
    // player list.
    void SetNickName(std::string name) override { _nickName = std::move(name); }
    const std::string& NickName() const override { return _nickName; }
    bool IsConnected() const override { return _isConnected; }
    const std::string& Region() const override { return _region; }
    const RelayRoom* CurrentRoom() const override { return _room ? &_room->Info : nullptr; }
    int ActorNumber() const override { return _room ? _actor : -1; }
    std::string ConnectionSummary() const override {
        return "loopback, " + std::string(_isConnected ? "connected" : "disconnected") + ", " +
               std::to_string(_traffic.ReliableSent) + " reliable messages sent";
    }
    RelayTraffic Traffic() const override { return _traffic; }
    const SimulatedNetwork* Simulated() const override { return _relay._arrivals.Simulated(); }

    void Send(std::span<const uint8_t> bytes, bool isReliable) override {
        if (!_room) return;
        _traffic.ReliableSent += isReliable;
        // Counted once however many clients receive the message, and also if the simulated network
        // loses it. BytesIn only grows for messages that will arrive.
        _traffic.BytesOut += std::ssize(bytes);
        for (Client* other : _room->Clients) {
            if (other == this) continue;
            const auto arrival = _relay._arrivals.Next(isReliable);
            if (!arrival) continue;
            other->_traffic.BytesIn += std::ssize(bytes);
            // The span is only a view of the caller's memory, so the callback needs its own copy
            // of the bytes.
            other->Expect(*arrival, isReliable,
                          [sender = _actor, copy = std::vector(bytes.begin(), bytes.end())](
                              IRelayCallbacks& c) { c.OnMessage(sender, copy); });
        }
    }

    void Later(RelayCallbacks::Delivery deliver) {
        // The result is used without a check, so this relies on reliable arrivals always having a
        // time.
        Expect(*_relay._arrivals.Next(true), true, std::move(deliver));
    }

    Room* _room = nullptr;
    int _actor = 0;

private:
    void Expect(base::Ticks at, bool isReliable, RelayCallbacks::Delivery deliver) {
        // The returned time is used from here on, as it may differ from the requested one.
        at = _callbacks.Expect(at, isReliable, std::move(deliver));
        // A message from one client to another takes as long as a round trip to the relay.
        const double trip =
            std::chrono::duration<double, std::milli>(at - base::Clock::Uptime()).count();
        const double change = trip - _traffic.RoundTripTime;
        // Moving averages that start at 0: a first trip of 80 ms gives a round trip time of 10 and
        // a variance of 20. The change is measured against the average before it moves.
        _traffic.RoundTripTime += change / 8;
        _traffic.RoundTripVariance += (std::abs(change) - _traffic.RoundTripVariance) / 4;
    }

    LoopbackRelay& _relay;
    RelayCallbacks _callbacks;
    bool _isConnected = false;
    std::string _region;
    std::string _nickName;
    RelayTraffic _traffic;
};

std::unique_ptr<RelayClient> LoopbackRelay::CreateClient() {
    return std::make_unique<Client>(*this);
}

void LoopbackRelay::Leave(Client& client) {
    // Clearing the pointer first makes a repeated call harmless, as when a client is destroyed
    // after End. _actor keeps its value, which the search below needs.
    Room* room = std::exchange(client._room, nullptr);
    if (!room) return;
    std::erase(room->Clients, &client);
    const auto player =
        std::ranges::find(room->Info.Players, client._actor, &RelayPlayer::ActorNumber);
    // Copied because the element is erased next, while the callbacks run later.
    const RelayPlayer left = *player;
    room->Info.Players.erase(player);
    for (Client* other : room->Clients) {
        other->Later([left](IRelayCallbacks& c) { c.OnPlayerLeftRoom(left); });
    }
    // The name lives inside the room that is being erased, so the key has to be a copy.
    if (room->Clients.empty()) _rooms.erase(std::string(room->Info.Name));
}

void LoopbackRelay::Kick(const std::string& name, int actorNumber, const std::string& reason) {
    const auto room = _rooms.find(name);
    if (room == _rooms.end()) return;
    // End removes the client from the room's list and may erase the room itself, so the loop runs
    // over a copy.
    for (Client* client : std::vector(room->second.Clients)) {
        if (client->_actor == actorNumber) {
            client->End(DisconnectCause::DisconnectByDisconnectMessage, reason);
        }
    }
}

}  // namespace simulation
