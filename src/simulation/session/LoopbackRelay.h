#pragma once

#include <deque>
#include <random>

#include "simulation/session/Relay.h"

namespace simulation {

/// A relay inside this process: clients made by the same one meet in its rooms. Its network can be
/// as bad as wanted, always in the same way. Main thread; it must outlive its clients.
class LoopbackRelay {
public:
    using Network = SimulatedNetwork;

    void SetNetwork(Network network) { _network = network; }
    std::unique_ptr<RelayClient> CreateClient();
    /// Ends a client's connection as the server would.
    void Kick(const std::string& room, int actorNumber, const std::string& reason);

    std::vector<RelayRegion> Regions{{"local", 1}};

private:
    class Client;
    struct Room {
        RelayRoom Info;
        int LastActor = 0;
        std::vector<Client*> Clients;
    };

    std::optional<base::Ticks> Arrival(bool isReliable);
    void Leave(Client& client);

    Network _network;
    std::mt19937 _random{1};
    std::map<std::string, Room> _rooms;
};

}  // namespace simulation
