#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/session/InputHistory.h"
#include "simulation/session/Relay.h"

namespace simulation {

/// Connects the players in a relay room and exchanges their input. Input is sent repeatedly until
/// every peer has received it, so a lost message only causes a delay. Messages from peers are
/// validated: a peer can only send input for its own player. If a peer stops sending input, it is
/// treated as having left.
class PeerExchange : private IRelayCallbacks {
public:
    /// The message that each peer sends until all players are present.
    struct Hello {
        std::string ClientId;
        int32_t Seed = 0;  // the first player's seed is used
        uint64_t Layout = 0;
        bool IsPlayer = true;
        FIELDS(Hello, ClientId, Seed, Layout, IsPlayer)
    };
    struct Checksum {
        int32_t Tick = 0;
        uint64_t Value = 0;
        FIELDS(Checksum, Tick, Value)
    };
    struct FrameDump {
        int32_t Tick = 0;
        std::string Text;  // compressed
        FIELDS(FrameDump, Tick, Text)
    };

    PeerExchange(std::shared_ptr<RelayClient> relay, InputHistory& history, Hello hello,
                 int playerCount);
    ~PeerExchange() override;

    /// Repeats this device's hello from time to time, in case someone hasn't received it. Returns
    /// true once all players are present. Throws if one of them runs a different build.
    bool TryBegin();
    int32_t Seed() const { return _hellos.at(_actors.front()).Seed; }

    /// The actor numbers of the players, by slot.
    const std::vector<int>& Actors() const { return _actors; }
    /// Returns the slot of this device's player, or -1 if the device is a spectator.
    PlayerRef LocalPlayer() const { return SlotOf(_relay->ActorNumber()); }
    bool HasLeft(PlayerRef player) const { return _peers.at(_actors.at(player)).HasLeft; }
    /// Must be called regularly with the elapsed time in seconds. Players whose input is missing
    /// for too long are treated as having left. If this device was suspended for too long, either
    /// at once or in total, it disconnects.
    void PassTime(double seconds);
    /// Returns how many ticks this device is ahead of the others.
    double Ahead(int tick) const;
    /// Returns how many ticks it takes to get an answer from the slowest of the others.
    int RoundTrip(int tick) const;

    /// Sends the input that the others haven't received yet.
    void SendInputs(int tick);
    void Send(const Checksum& checksum);
    void Send(const FrameDump& dump);

    std::function<void(int actor, const Checksum&)> OnChecksum;
    std::function<void(int actor, const FrameDump&)> OnFrameDump;
    std::function<void(DisconnectCause)> OnLost;
    std::function<void(const std::string& reason)> OnPluginReason;

private:
    enum class Kinds : uint8_t { Hello, Inputs, Checksum, FrameDump };

    struct Inputs {
        int32_t Tick = 0;            // the sender's current tick
        int32_t Advantage = 0;       // how many ticks the sender believes it is ahead
        std::vector<int32_t> Known;  // by slot: how many inputs of that player the sender has
        int32_t First = 0;
        std::vector<InputRecord> Records;
        FIELDS(Inputs, Tick, Advantage, Known, First, Records)
    };
    struct Peer {
        int Known = 0;
        int Tick = 0;
        int Advantage = 0;
        bool HasLeft = false;
        bool HasDumped = false;
        double Silence = 0;  // how long the others have waited for its input, in seconds
    };

    void OnMessage(int sender, std::span<const uint8_t> bytes) override;
    void OnPlayerLeftRoom(const RelayPlayer& player) override;
    void OnDisconnected(DisconnectCause cause) override { OnLost(cause); }
    void OnPluginDisconnect(const std::string& reason) override { OnPluginReason(reason); }
    void Take(int sender, const Inputs& inputs);
    /// Sends the inputs starting with number `first`, as many as one message may contain.
    void SendInputs(Inputs inputs, int first);

    PlayerRef SlotOf(int actor) const;
    template <class Message>
    void SendMessage(Kinds kind, Message message, bool isReliable);

    const std::shared_ptr<RelayClient> _relay;
    InputHistory& _history;
    const int _playerCount;
    std::map<int, Hello> _hellos;  // by actor number, like the peers
    std::map<int, Peer> _peers;
    std::vector<int> _actors;
    int _untilHello = 0;
    std::optional<base::Ticks> _lastUpdate;
    double _absence = 0;  // how long this device was suspended, in seconds
};

}  // namespace simulation
