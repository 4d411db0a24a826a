#pragma once

#include "simulation/session/RelayCallbacks.h"

namespace simulation {

/// A relay inside this process: clients made by the same one meet in its rooms. Its network can be
/// as bad as wanted, always in the same way. Main thread; it must outlive its clients.
class LoopbackRelay {
public:
    using Network = SimulatedNetwork;

    void SetNetwork(Network network) { _arrivals.Network = network; }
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

    void Leave(Client& client);

    SimulatedArrivals _arrivals;
    std::map<std::string, Room> _rooms;
};

}  // namespace simulation
