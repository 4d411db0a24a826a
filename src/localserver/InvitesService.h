#pragma once

#include <map>
#include <string>

#include "multiplayer/services/invites/game/v1/invites.pb.h"

namespace localserver {

class ListsService;
class LobbiesService;
class NotificationsService;
class Player;
class Server;

/// The invites of players to each other's lobbies, each for a minute. For a player who isn't
/// connected the server accepts and plays.
class InvitesService {
public:
    explicit InvitesService(Server& server);

private:
    using Invite = multiplayer::services::invites::game::v1::Invite;
    using Invites = std::map<std::string, Invite>;  ///< by their ids
    using State = multiplayer::services::invites::game::v1::State;
    using Response = multiplayer::services::invites::game::v1::Response;
    using SendInviteRequest = multiplayer::services::invites::game::v1::SendInviteRequest;
    using SendInviteResponse = multiplayer::services::invites::game::v1::SendInviteResponse;
    using RespondToInviteRequest = multiplayer::services::invites::game::v1::RespondToInviteRequest;
    using RespondToInviteResponse =
        multiplayer::services::invites::game::v1::RespondToInviteResponse;

    SendInviteResponse Send(const std::string& playerID, const SendInviteRequest& request);
    RespondToInviteResponse Respond(const std::string& playerID,
                                    const RespondToInviteRequest& request);
    /// Accepts an invite in the place of a player who isn't there, and plays for him.
    void AcceptAndPlay(const std::string& inviteID, const std::string& guestID);
    /// Keeps the opponent among the player's recent ones.
    void Remember(const std::string& playerID, const std::string& opponentID);
    /// Gives the next one.
    Invites::iterator End(Invites::iterator invite, State state, Response response = {});
    /// Tells both players.
    void Tell(const Invite& invite);

    Server& _server;
    NotificationsService& _notifications;
    LobbiesService& _lobbies;
    ListsService& _lists;
    Invites _invites;  ///< those that wait for an answer
};

}  // namespace localserver
