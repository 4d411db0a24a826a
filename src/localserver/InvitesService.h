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

/// Manages the players' invites to each other's lobbies, which are valid for one minute. If the
/// invited player isn't connected, the server accepts the invite and plays in their place.
class InvitesService {
public:
    explicit InvitesService(Server& server);

private:
    using Invite = multiplayer::services::invites::game::v1::Invite;
    using Invites = std::map<std::string, Invite>;  ///< by invite id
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
    /// Accepts an invite on behalf of a player who isn't connected, and plays in their place.
    void AcceptAndPlay(const std::string& inviteID, const std::string& guestID);
    /// Adds the opponent to the player's recent opponents.
    void Remember(const std::string& playerID, const std::string& opponentID);
    /// Ends the invite, notifies both players and returns the next invite.
    Invites::iterator End(Invites::iterator invite, State state, Response response = {});
    /// Sends the invite to both players.
    void Tell(const Invite& invite);

    Server& _server;
    NotificationsService& _notifications;
    LobbiesService& _lobbies;
    ListsService& _lists;
    Invites _invites;  ///< pending invites
};

}  // namespace localserver
