#pragma once

#include <map>
#include <random>
#include <string>

#include "multiplayer/services/matchmaking/game/matchmaking.pb.h"

namespace localserver {

class AssetsService;
class DuelSetups;
class ListsService;
class LobbiesService;
class NotificationsService;
class Server;

/// Finds an opponent for whoever has searched for a while: somebody else who searches for the same
/// mode with the same build, or the computer.
class MatchMakingService {
public:
    explicit MatchMakingService(Server& server);

private:
    using StartRequest = multiplayer::services::matchmaking::game::StartMatchMakingRequest;
    struct Ticket {
        std::string PlayerID;
        StartRequest Search;
    };
    using Tickets = std::map<std::string, Ticket>;  ///< by their ids

    std::string Start(const std::string& playerID, const StartRequest& request);
    /// The player's ticket, of which there is one at most.
    Tickets::iterator TicketOf(const std::string& playerID);
    /// False where nobody else searches for the same.
    bool MeetSomebody(const std::string& ticketID);
    int32_t MatchAll(const std::string& mode);
    void Meet(const std::string& ticketID, const Ticket& one, const std::string& otherID,
              const Ticket& other);
    void MeetComputer(const std::string& ticketID);
    std::string SomebodyToPlay();

    Server& _server;
    AssetsService& _assets;
    NotificationsService& _notifications;
    LobbiesService& _lobbies;
    DuelSetups& _duels;
    ListsService& _lists;
    Tickets _tickets;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace localserver
