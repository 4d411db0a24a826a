#include "localserver/InvitesService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/ListsService.h"
#include "localserver/LobbiesService.h"
#include "localserver/MissionMessages.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "multiplayer/services/invites/game/v1/invites.methods.h"
#include "social/assets/lists/common/lists.pb.h"
#include "trov/services/duels/game/v1/duels.pb.h"

namespace localserver {

using namespace std::chrono_literals;
using namespace multiplayer::services::invites::game::v1;
using trov::services::duels::game::v1::DuelInviteAcceptedData;
using trov::services::duels::game::v1::DuelLobbyData;

namespace {

constexpr base::Ticks Lifetime = LobbiesService::InviteLifetime;
constexpr base::Ticks ComputersAnswer = 2s;
/// Limit of pending invites per sender.
constexpr int MaxInvites = 5;

}  // namespace

InvitesService::InvitesService(Server& server)
    : _server(server),
      _notifications(server.Get<NotificationsService>()),
      _lobbies(server.Get<LobbiesService>()),
      _lists(server.Get<ListsService>()) {
    server.Handle(InvitesServiceMethods::GetInvites,
                  [this](const GetInvitesRequest&, Player& player) {
                      GetInvitesResponse response;
                      for (const auto& [id, invite] : _invites) {
                          const InviteDetails& details = invite.details();
                          if (details.from_entity_i_d() == player.Id()) {
                              *response.add_sent_invites() = invite;
                          }
                          if (details.to_entity_i_d() == player.Id()) {
                              *response.add_received_invites() = invite;
                          }
                      }
                      return response;
                  });
    server.Handle(InvitesServiceMethods::SendInvite,
                  [this](const SendInviteRequest& request, Player& player) {
                      return Send(player.Id(), request);
                  });
    server.Handle(InvitesServiceMethods::CancelInvite,
                  [this](const CancelInviteRequest& request, Player& player) {
                      const auto found = _invites.find(request.invite_i_d());
                      if (found == _invites.end()) return CancelInviteResponse();
                      if (found->second.details().from_entity_i_d() != player.Id()) {
                          throw BadRequest("the invite belongs to another player");
                      }
                      End(found, STATE_CANCELED);
                      return CancelInviteResponse();
                  });
    server.Handle(InvitesServiceMethods::RespondToInvite,
                  [this](const RespondToInviteRequest& request, Player& player) {
                      return Respond(player.Id(), request);
                  });
    _lobbies.BothJoined = [this](const LobbiesService::Lobby& lobby) {
        Remember(lobby.host().player_i_d(), lobby.guest().player_i_d());
        Remember(lobby.guest().player_i_d(), lobby.host().player_i_d());
    };
    _lobbies.Ended = [this](const LobbiesService::Lobby& lobby) {
        const auto data = UnpackAny<DuelLobbyData>(lobby.info().server_data());
        const auto invite = data ? _invites.find(data->invite_i_d()) : _invites.end();
        if (invite != _invites.end()) End(invite, STATE_CANCELED);
    };
}

InvitesService::Invites::iterator InvitesService::End(Invites::iterator invite, State state,
                                                      Response response) {
    invite->second.set_state(state);
    invite->second.set_response(response);
    Tell(invite->second);
    return _invites.erase(invite);
}

void InvitesService::Tell(const Invite& invite) {
    for (const std::string& id :
         {invite.details().from_entity_i_d(), invite.details().to_entity_i_d()}) {
        Player* const player = _server.Players.Find(id);
        if (player && _notifications.IsConnected(id)) player->Push(invite);
    }
}

SendInviteResponse InvitesService::Send(const std::string& playerID,
                                        const SendInviteRequest& request) {
    const std::string& guestID = request.to_entity_i_d();
    if (guestID.empty() || guestID == playerID)
        throw BadRequest("an invite needs another player as its guest");
    SendInviteResponse response;
    const auto sent = std::ranges::count_if(_invites, [&](const auto& each) {
        return each.second.details().from_entity_i_d() == playerID;
    });
    if (sent >= MaxInvites) {
        response.set_result(SEND_INVITE_RESULT_ERROR_INVITE_LIMIT_EXCEEDED);
        return response;
    }

    const std::string id = base::NewGuid();
    Invite& invite = _invites[id];
    invite.set_invite_i_d(id);
    invite.set_state(STATE_PENDING);
    InviteDetails& details = *invite.mutable_details();
    details.set_from_entity_i_d(playerID);
    details.set_to_entity_i_d(guestID);
    details.set_app_version(request.app_version());
    *details.mutable_created_at() = base::ToTimestamp(_server.Now());
    *details.mutable_expires_at() = base::ToTimestamp(_server.Now() + Lifetime);
    const auto* const lobby = _lobbies.Find(playerID, guestID);
    if (lobby) _lobbies.SetInvite(lobby->lobby_i_d(), id);

    const bool isPlayed = lobby && !_notifications.IsConnected(guestID);
    _server.Players.After(isPlayed ? ComputersAnswer : Lifetime, playerID,
                          [this, id, guestID, isPlayed](Player&) {
                              if (isPlayed) AcceptAndPlay(id, guestID);
                              _invites.erase(id);
                          });
    Tell(invite);

    response.set_result(SEND_INVITE_RESULT_SUCCESS);
    response.set_invite_i_d(id);
    *response.mutable_expires_at() = details.expires_at();
    return response;
}

void InvitesService::AcceptAndPlay(const std::string& inviteID, const std::string& guestID) {
    RespondToInviteRequest yes;
    yes.set_invite_i_d(inviteID);
    yes.set_response(RESPONSE_ACCEPTED);
    const auto accepted = UnpackAny<DuelInviteAcceptedData>(Respond(guestID, yes).data());
    if (accepted) _lobbies.PlayGuest(accepted->lobby_i_d());
}

void InvitesService::Remember(const std::string& playerID, const std::string& opponentID) {
    Player* const player = _server.Players.Find(playerID);
    if (!player) return;
    _lists.Add(*player, social::assets::lists::common::LIST_TYPE_RECENT_PLAYERS, opponentID);
}

RespondToInviteResponse InvitesService::Respond(const std::string& playerID,
                                                const RespondToInviteRequest& request) {
    RespondToInviteResponse response;
    const auto found = _invites.find(request.invite_i_d());
    if (found == _invites.end() || found->second.details().to_entity_i_d() != playerID) {
        response.set_result(RESPOND_TO_INVITE_RESULT_NOT_FOUND);
        return response;
    }
    const std::string hostID = found->second.details().from_entity_i_d();
    End(found, STATE_RESPONDED, request.response());
    response.set_result(RESPOND_TO_INVITE_RESULT_SUCCESS);
    const auto* const lobby = _lobbies.Find(hostID, playerID);
    if (request.response() == RESPONSE_ACCEPTED && lobby) {
        DuelInviteAcceptedData accepted;
        accepted.set_lobby_i_d(lobby->lobby_i_d());
        *response.mutable_data() = PackAny(accepted);
        // Decline the other invites, so that their senders don't have to wait.
        for (auto other = _invites.begin(); other != _invites.end();) {
            const bool isHis = other->second.details().to_entity_i_d() == playerID;
            isHis ? other = End(other, STATE_RESPONDED, RESPONSE_DECLINED) : ++other;
        }
    }
    return response;
}

}  // namespace localserver
