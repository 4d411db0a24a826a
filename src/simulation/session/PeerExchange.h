#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/session/InputHistory.h"
#include "simulation/session/Relay.h"

namespace simulation {

/// Brings the peers in one relay room together and carries their inputs. Inputs go out again until
/// every peer has them, so lost messages only delay. What a peer sends is checked: it can speak for
/// its own player only, and one that falls silent counts as gone.
class PeerExchange : private IRelayCallbacks {
public:
    /// What each peer says until all are there.
    struct Hello {
        std::string ClientId;
        int32_t Seed = 0;  // the first player's counts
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
        std::string Text;  // packed
        FIELDS(FrameDump, Tick, Text)
    };

    PeerExchange(std::shared_ptr<RelayClient> relay, InputHistory& history, Hello hello,
                 int playerCount);
    ~PeerExchange() override;

    /// Says hello again while somebody may not have heard it. True once all players are there. An
    /// error if one of them runs another build.
    bool TryBegin();
    int32_t Seed() const { return _hellos.at(_actors.front()).Seed; }

    /// The actors that play, by slot.
    const std::vector<int>& Actors() const { return _actors; }
    /// This device's slot; -1 for one that only watches.
    PlayerRef LocalPlayer() const { return SlotOf(_relay->ActorNumber()); }
    bool HasLeft(PlayerRef player) const { return _peers.at(_actors.at(player)).HasLeft; }
    /// Lets so many seconds pass. Inputs that don't come for too long never will; a device that was
    /// itself away for too long, at once or again and again, is lost.
    void PassTime(double seconds);
    /// How many ticks this device is ahead of the others.
    double Ahead(int tick) const;
    /// How many ticks pass until the slowest of the others can have answered.
    int RoundTrip(int tick) const;

    /// Sends what the others don't know yet.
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
        int32_t Tick = 0;            // where the sender is
        int32_t Advantage = 0;       // how far it sees itself ahead
        std::vector<int32_t> Known;  // how many inputs of each player it has, by slot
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
        double Silence = 0;  // seconds that the others have waited for its inputs
    };

    void OnMessage(int sender, std::span<const uint8_t> bytes) override;
    void OnPlayerLeftRoom(const RelayPlayer& player) override;
    void OnDisconnected(DisconnectCause cause) override { OnLost(cause); }
    void OnPluginDisconnect(const std::string& reason) override { OnPluginReason(reason); }
    void Take(int sender, const Inputs& inputs);
    /// Sends the inputs from this one on, as many as one message may have.
    void SendInputs(Inputs inputs, int first);

    PlayerRef SlotOf(int actor) const;
    template <class Message>
    void SendMessage(Kinds kind, Message message, bool isReliable);

    const std::shared_ptr<RelayClient> _relay;
    InputHistory& _history;
    const int _playerCount;
    std::map<int, Hello> _hellos;  // by actor, like the peers
    std::map<int, Peer> _peers;
    std::vector<int> _actors;
    int _untilHello = 0;
    std::optional<base::Ticks> _lastUpdate;
    double _absence = 0;  // seconds of this device
};

}  // namespace simulation
