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
class Player;
class Server;

/// Finds opponents for players who search for a match: another player who searches for the same
/// mode with the same app version or, after a while, the computer. Searches continue after a
/// restart of the server. Game modes with an end return every year.
class MatchMakingService {
public:
    explicit MatchMakingService(Server& server);

private:
    using StartRequest = multiplayer::services::matchmaking::game::StartMatchMakingRequest;
    struct Ticket {
        std::string PlayerID;
        StartRequest Search;
    };
    using Tickets = std::map<std::string, Ticket>;  ///< by ticket id

    /// Moves a game mode that ended some weeks ago, and its leaderboard, to its next dates.
    void SetDates(const std::string& modeID);
    std::string Start(Player& player, const StartRequest& request);
    /// Continues a search that the player started on an earlier server.
    void Resume(Player& player);
    /// Gives other players some time to join, and then finds an opponent in any case.
    void FinishLater(const std::string& ticketID, const std::string& playerID);
    /// Removes the ticket and returns it.
    Ticket End(Tickets::iterator ticket);
    /// Returns the player's ticket. Each player has one at most.
    Tickets::iterator TicketOf(const std::string& playerID);
    /// Matches the ticket with another one for the same mode and app version. Returns false if
    /// there is none.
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
