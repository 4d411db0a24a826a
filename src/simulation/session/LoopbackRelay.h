#pragma once

#include "simulation/session/RelayCallbacks.h"

namespace simulation {

/// A relay inside this process. Clients created by the same relay meet in its rooms. It can
/// simulate a bad network, which behaves the same in every run. Must be used on the main thread,
/// and must outlive its clients.
class LoopbackRelay {
public:
    using Network = SimulatedNetwork;

    void SetNetwork(Network network) { _arrivals.Network = network; }
    std::unique_ptr<RelayClient> CreateClient();
    /// Ends the connection of a client as if the server had done it.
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
