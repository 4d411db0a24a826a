/*
 * Runs lobbies in which a host and a guest meet, choose their heroes and start a duel. Each lobby
 * is a Room in `_rooms`, with the lobby's data and the open streams by player id. Players take
 * their seats through the Session stream, and their choices go through SetPlayerData to
 * StartIfReady, which sends the setup of the match. Every lobby ends in Close, after the start of
 * the match or through Destroy. Timers find their room again by its id, so they have no effect
 * once it is gone.
 */
#include "localserver/LobbiesService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/DuelSetups.h"
#include "localserver/MissionMessages.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.methods.h"

namespace localserver {

using namespace std::chrono_literals;
using namespace multiplayer::assets::duo_lobbies::common;
using namespace multiplayer::services::duo_lobbies::game::v2;
using namespace trov::services::duels::game::v1;
using zek::assets::proto2any::common::Any;

namespace {

/// How long a lobby waits for matched players to join, and then for both to get ready.
constexpr base::Ticks TimeToCome = 20s, TimeToChoose = 5min;
/// How long a disconnected player has to return.
constexpr base::Ticks PatienceWithTheLost = 10s;
// The time between two steps of a guest that the computer plays.
constexpr base::Ticks ComputersPace = 1s;

Error Refused(grpc::StatusCode code, LobbyErrorType type, const std::string& message) {
    LobbyError detail;
    detail.set_error_type(type);
    return Error(code, message).With(detail);
}

}  // namespace

LobbiesService::LobbiesService(Server& server)
    : _server(server), _assets(server.Get<AssetsService>()), _duels(server.Get<DuelSetups>()) {
    server.Handle(DuoLobbyServiceMethods::CreateOrJoin,
                  [this](const CreateOrJoinRequest& request, Player& player) {
                      CreateOrJoinResponse response;
                      response.set_lobby_i_d(CreateOrJoin(player.Id(), request));
                      return response;
                  });
    server.Handle(DuoLobbyServiceMethods::DestroyLobby,
                  [this](const DestroyLobbyRequest& request, Player& player) {
                      // The empty app version skips the check of the version, because this request
                      // doesn't bring one.
                      Room& room = Enter(request.lobby_i_d(), player.Id(), "");
                      Destroy(room, LOBBY_DESTROY_REASON_DESTROYED, player.Id());
                      return DestroyLobbyResponse();
                  });
    server.HandleDuplex(DuoLobbyServiceMethods::Session, [this](const SessionPtr& session) {
        // Seats and sessions are found by player id, so a stream without one is refused before it
        // can send anything to a lobby.
        if (session->PlayerId().empty()) {
            throw Error(grpc::UNAUTHENTICATED, "nobody is logged in");
        }
        // Lets OnRequest and OnLost run within a step of the session's player.
        const auto step = [this, session](auto f) {
            _server.Players.Run(session->PlayerId(), [&](Player&) { f(); });
        };
        session->OnMessage([this, session, step](const SessionRequest& request) {
            step([&] { OnRequest(session, request); });
        });
        session->OnEnd([this, session, step] { step([&] { OnLost(session); }); });
    });
}

// Both players must be set in the lobby already. Their seats are only reserved until TakeSeat
// connects them.
std::string LobbiesService::Open(Lobby lobby) {
    const std::string id = base::NewGuid();
    lobby.set_lobby_i_d(id);
    lobby.set_lobby_version(1);
    lobby.mutable_host()->set_state(PLAYER_STATE_RESERVED);
    lobby.mutable_guest()->set_state(PLAYER_STATE_RESERVED);
    *lobby.mutable_info()->mutable_created_at() = base::ToTimestamp(_server.Now());
    Room& room = _rooms[id];
    room.Data = std::move(lobby);
    // This must follow the assignment of the data, because After reads the lobby's id and the host
    // from it.
    SetEnd(room, TimeToCome);
    return id;
}

// Sets a new end, which replaces the previous one. The older timers still run, but each compares
// its own end with the stored one and does nothing if they differ. For this, the time must stay
// the same when it is converted to a timestamp and back.
void LobbiesService::SetEnd(Room& room, base::Ticks span) {
    const base::UtcTime end = _server.Now() + span;
    *room.Data.mutable_info()->mutable_expires_at() = base::ToTimestamp(end);
    After(span, room, [this, end](Room& old) {
        if (base::ToUtcTime(old.Data.info().expires_at()) != end) return;
        Destroy(old, LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT, "");
    });
}

// The order of the players matters: a lobby in which the two have swapped roles isn't found. The
// pointer leads into the stored room and is valid only until the lobby is closed.
const Lobby* LobbiesService::Find(const std::string& hostID, const std::string& guestID) const {
    const auto found = std::ranges::find_if(_rooms, [&](const auto& each) {
        const Lobby& lobby = each.second.Data;
        // Skip lobbies that the host hasn't joined. Nobody will enter them if the answer to their
        // creation was lost.
        return lobby.host().player_i_d() == hostID && lobby.guest().player_i_d() == guestID &&
               lobby.host().state() != PLAYER_STATE_RESERVED;
    });
    return found == _rooms.end() ? nullptr : &found->second.Data;
}

void LobbiesService::SetInvite(const std::string& lobbyID, const std::string& inviteID) {
    Room& room = _rooms.at(lobbyID);
    // Starts from the existing data, so that its other fields are kept.
    auto data = UnpackAny<DuelLobbyData>(room.Data.info().server_data()).value_or(DuelLobbyData());
    data.set_invite_i_d(inviteID);
    *room.Data.mutable_info()->mutable_server_data() = PackAny(data);
    Changed(room);
}

// Joining and leaving.

std::string LobbiesService::CreateOrJoin(const std::string& playerID,
                                         const CreateOrJoinRequest& request) {
    if (request.app_version().empty()) throw BadRequest("a lobby needs an app version");
    // For an existing lobby, this only checks whether the player may enter. The seat is taken
    // later, by the join request on the stream.
    if (!request.lobby_i_d().empty()) {
        return Enter(request.lobby_i_d(), playerID, request.app_version()).Data.lobby_i_d();
    }
    if (request.guest_i_d().empty() || request.guest_i_d() == playerID) {
        throw BadRequest("a lobby needs a guest");
    }
    Lobby lobby;
    lobby.mutable_host()->set_player_i_d(playerID);
    lobby.mutable_guest()->set_player_i_d(request.guest_i_d());
    lobby.mutable_info()->set_app_version(request.app_version());
    if (request.has_game_mode_data()) {
        *lobby.mutable_info()->mutable_game_mode_data() = ModeIn(request.game_mode_data());
    }
    std::string id = Open(std::move(lobby));
    // Replaces the end that Open has set. The timer from Open still fires after 20 seconds but
    // finds another end and leaves the lobby alone.
    SetEnd(_rooms.at(id), InviteLifetime);
    return id;
}

/// Returns the config data of the mode that a client has sent. The client could have changed the
/// rules, which apply to both players.
Any LobbiesService::ModeIn(const Any& data) const {
    // Only the id of the sent mode is used. Data that can't be unpacked gets the same error as an
    // unknown id.
    const auto sent = UnpackAny<DuelSetups::GameMode>(data);
    const auto mode = sent ? _assets.Find<DuelSetups::GameMode>(sent->id()) : nullptr;
    if (!mode) throw BadRequest("there is no such mode");
    return PackAny(*mode);
}

// Finds a lobby for one of its members and changes nothing. An empty app version skips the last
// check. The returned room is valid until Close.
LobbiesService::Room& LobbiesService::Enter(const std::string& lobbyID, const std::string& playerID,
                                            const std::string& appVersion) {
    const auto found = _rooms.find(lobbyID);
    if (found == _rooms.end()) {
        throw Refused(grpc::NOT_FOUND, LOBBY_ERROR_TYPE_LOBBY_NOT_FOUND, "there is no such lobby");
    }
    const Lobby& lobby = found->second.Data;
    if (lobby.host().player_i_d() != playerID && lobby.guest().player_i_d() != playerID) {
        throw Refused(grpc::PERMISSION_DENIED, LOBBY_ERROR_TYPE_NOT_LOBBY_MEMBER,
                      "the player isn't a member of the lobby");
    }
    if (!appVersion.empty() && appVersion != lobby.info().app_version()) {
        throw Refused(grpc::FAILED_PRECONDITION, LOBBY_ERROR_TYPE_APP_VERSION_MISMATCH,
                      "the lobby belongs to another app version");
    }
    return found->second;
}

// Compares the session, too, not just the player. When a player has joined again with a new
// stream, late messages and the end of the old one thus find no room.
LobbiesService::Room* LobbiesService::RoomOf(const SessionPtr& session) {
    for (auto& [id, room] : _rooms) {
        const auto found = room.Sessions.find(session->PlayerId());
        if (found != room.Sessions.end() && found->second == session) return &room;
    }
    return nullptr;
}

// Everybody but the host counts as the guest, so callers must know that the player is a member.
LobbyPlayer& LobbiesService::SeatOf(Room& room, const std::string& playerID) {
    return room.Data.host().player_i_d() == playerID ? *room.Data.mutable_host()
                                                     : *room.Data.mutable_guest();
}

void LobbiesService::TakeSeat(Room& room, const std::string& playerID) {
    SeatOf(room, playerID).set_state(PLAYER_STATE_CONNECTED);
    // This seat is connected now, so equal states mean that both are. That is also the case when a
    // player returns after a loss: the time to choose then begins again, and BothJoined is called
    // again.
    if (room.Data.host().state() == room.Data.guest().state()) {
        SetEnd(room, TimeToChoose);
        if (BothJoined) BothJoined(room.Data);
    }
    // Comes last, so that the update already contains the new end.
    Changed(room);
}

void LobbiesService::OnRequest(const SessionPtr& session, const SessionRequest& request) {
    const std::string& playerID = session->PlayerId();
    if (request.has_join_request()) {
        const JoinRequest& join = request.join_request();
        Room& room = Enter(join.lobby_i_d(), playerID, join.app_version());
        // Replaces an earlier stream of the same player, which RoomOf no longer finds from now on.
        room.Sessions[playerID] = session;
        return TakeSeat(room, playerID);
    }
    Room* const room = RoomOf(session);
    // Until a stream has joined a lobby, its other requests are ignored.
    if (!room) return;
    if (request.has_leave_request()) {
        Destroy(*room, LOBBY_DESTROY_REASON_PLAYER_LEFT, playerID);
    } else if (request.has_update_game_mode_data_request()) {
        LobbyInfo& info = *room->Data.mutable_info();
        if (!info.game_mode().empty()) return;  // the players have searched for this mode
        *info.mutable_game_mode_data() =
            ModeIn(request.update_game_mode_data_request().game_mode_data());
        Changed(*room);
    } else if (request.has_update_player_data_request()) {
        const auto& update = request.update_player_data_request();
        const auto data = UnpackAny<PlayerData>(update.player_data());
        // Check the heroes now. An error at the start of the match would affect the opponent, too.
        if (data && data->lobby_setup().has_main_character()) {
            _duels.Check({playerID, data->lobby_setup()});
        }
        const bool isHost = room->Data.host().player_i_d() == playerID;
        // The private data must be stored before SetPlayerData, which can start the match and then
        // picks the region from it.
        if (update.has_player_private_data()) {
            *(isHost ? room->Data.mutable_host_private_data()
                     : room->Data.mutable_guest_private_data()) = update.player_private_data();
        }
        // This can close the lobby, so the room must not be used afterwards. Data that couldn't be
        // unpacked is stored as well, but StartIfReady doesn't count it as ready.
        SetPlayerData(*room, playerID, update.player_data());
    } else if (request.has_start_match_ack_request()) {
        SeatOf(*room, playerID).set_match_start_acked(true);
        // The lobby stays until both players have confirmed the start.
        if (room->Data.host().match_start_acked() && room->Data.guest().match_start_acked()) {
            Close(*room);
        }
    }
}

void LobbiesService::OnLost(const SessionPtr& session) {
    Room* const room = RoomOf(session);
    // There is no room if the lobby has been closed or the player has joined again with another
    // stream.
    if (!room) return;
    const std::string playerID = session->PlayerId();
    // Comes before Changed, so that the update goes only to the player who is still there.
    room->Sessions.erase(playerID);
    SeatOf(*room, playerID).set_state(PLAYER_STATE_DISCONNECTED);
    Changed(*room);
    // The number tells the timers of several losses apart. If a player is lost at 0 s, returns at
    // 3 s and is lost again at 8 s, the timer at 10 s finds a newer loss and does nothing. The one
    // at 18 s destroys the lobby if the player is still away.
    const int loss = ++room->Losses;
    After(PatienceWithTheLost, *room, [this, playerID, loss](Room& waiting) {
        if (waiting.Losses != loss || waiting.Sessions.contains(playerID)) return;
        Destroy(waiting, LOBBY_DESTROY_REASON_PLAYER_LEFT_TIMEOUT, playerID);
    });
}

void LobbiesService::PlayGuest(const std::string& lobbyID) {
    Room& room = _rooms.at(lobbyID);
    // StartIfReady passes this on to the setup of the match and then doesn't wait for the guest to
    // confirm the start.
    room.IsGuestPlayed = true;
    After(ComputersPace, room, [this](Room& r) { MoveGuest(r); });
}

/// Performs the guest's next step: joining, choosing heroes or getting ready.
void LobbiesService::MoveGuest(Room& room) {
    // Each call takes at most one step, judged by the state of the lobby, and then plans the next
    // call. While the host is still choosing, the calls just repeat.
    LobbyPlayer& guest = *room.Data.mutable_guest();
    const auto host = UnpackAny<PlayerData>(room.Data.host().player_data());
    auto data = UnpackAny<PlayerData>(guest.player_data()).value_or(PlayerData());
    if (guest.state() != PLAYER_STATE_CONNECTED) {
        TakeSeat(room, guest.player_i_d());
    } else if (!data.has_lobby_setup()) {
        // Wait for the host's whole team, so that both teams have the same size.
        if (host && host->lobby_setup().has_main_character() &&
            (host->lobby_setup().has_bench_character() || host->ready())) {
            const auto mode = UnpackAny<DuelSetups::GameMode>(room.Data.info().game_mode_data());
            *data.mutable_lobby_setup() =
                _duels.HeroesAgainst(host->lobby_setup(), mode ? &*mode : nullptr);
            SetPlayerData(room, guest.player_i_d(), PackAny(data));
        }
    } else {
        data.set_ready(true);
        // Returns without planning another call. If the host is ready, too, this starts the match
        // and closes the lobby, and the room no longer exists.
        return SetPlayerData(room, guest.player_i_d(), PackAny(data));
    }
    After(ComputersPace, room, [this](Room& r) { MoveGuest(r); });
}

// Changes of the lobby.

void LobbiesService::SetPlayerData(Room& room, const std::string& playerID, const Any& data) {
    *SeatOf(room, playerID).mutable_player_data() = data;
    // Sends only the player's data, not the whole lobby, and doesn't raise the lobby's version.
    PlayerEvent event;
    event.set_type(PLAYER_EVENT_TYPE_PLAYER_DATA);
    event.set_lobby_i_d(room.Data.lobby_i_d());
    event.set_player_i_d(playerID);
    *event.mutable_player_data() = data;
    Send(room, event);
    // Either player can be the last to get ready, so every change of the data has to be checked.
    StartIfReady(room);
}

void LobbiesService::StartIfReady(Room& room) {
    LobbyInfo& info = *room.Data.mutable_info();
    const auto host = UnpackAny<PlayerData>(room.Data.host().player_data());
    const auto guest = UnpackAny<PlayerData>(room.Data.guest().player_data());
    const auto isReady = [](const std::optional<PlayerData>& data) {
        return data && data->ready() && data->lobby_setup().has_main_character();
    };
    // The lobby still exists between the start and its confirmation by both players. The time of
    // the start prevents a change of data in between from starting a second match.
    if (info.has_match_started_at() || !isReady(host) || !isReady(guest)) return;

    const auto pings = [](const Any& data) {
        return UnpackAny<PlayerPrivateData>(data).value_or(PlayerPrivateData());
    };
    auto data = UnpackAny<DuelLobbyData>(info.server_data()).value_or(DuelLobbyData());
    data.set_region(DuelSetups::PickRegion(pings(room.Data.host_private_data()),
                                           pings(room.Data.guest_private_data())));
    const auto mode = UnpackAny<DuelSetups::GameMode>(info.game_mode_data());
    // `info` is changed only after this call, so the match doesn't count as started if the setup
    // fails.
    const DuelSetup setup =
        _duels.Make({room.Data.host().player_i_d(), host->lobby_setup()},
                    {room.Data.guest().player_i_d(), guest->lobby_setup(), room.IsGuestPlayed},
                    data.region(), mode ? &*mode : nullptr);

    *info.mutable_match_started_at() = base::ToTimestamp(_server.Now());
    *info.mutable_server_data() = PackAny(data);
    // Sent before the start event, so that the update with the region and the time of the start is
    // queued first.
    Changed(room);
    LobbyStartMatchEvent start;
    start.set_lobby_i_d(room.Data.lobby_i_d());
    *start.mutable_start_match_data() = PackAny(setup);
    *start.mutable_created_at() = info.match_started_at();
    Send(room, start);
    if (room.IsGuestPlayed) Close(room);  // the computer acknowledges nothing
}

/// Closes the sessions and removes the lobby.
void LobbiesService::Close(Room& room) {
    // Closing goes through Players.Then, like the messages of Send, so that it can follow those
    // that were queued before.
    for (const auto& [playerID, session] : room.Sessions) {
        _server.Players.Then([session] { session->Close(); });
    }
    // Takes the data out of the room, because Ended needs it after the room has been erased. The
    // lobby is removed first, so that Find doesn't return it any more when Ended is called.
    // References to the room are invalid from here on.
    const Lobby ended = std::move(room.Data);
    _rooms.erase(ended.lobby_i_d());
    if (Ended) Ended(ended);
}

// `playerID` is the player who has caused the end, or empty if the lobby's time has run out. The
// event has to be sent before Close, which removes the sessions.
void LobbiesService::Destroy(Room& room, LobbyDestroyReason reason, const std::string& playerID) {
    LobbyEvent event;
    event.set_type(LOBBY_EVENT_TYPE_DESTROYED);
    event.mutable_lobby()->set_lobby_i_d(room.Data.lobby_i_d());
    event.set_destroy_reason(reason);
    event.set_player_i_d(playerID);
    Send(room, event);
    // A player who leaves may no longer listen to the stream.
    if (Player* const player = _server.Players.Find(playerID)) player->Push(event);
    Close(room);
}

void LobbiesService::Changed(Room& room) {
    // A new lobby has version 1, so the first change sends version 2.
    room.Data.set_lobby_version(room.Data.lobby_version() + 1);
    LobbyEvent event;
    event.set_type(LOBBY_EVENT_TYPE_UPDATED);
    Lobby& seen = *event.mutable_lobby();
    seen = room.Data;
    // Both players receive the same event, so the private data is removed from this copy. The room
    // keeps it for the choice of the region.
    seen.clear_host_private_data();
    seen.clear_guest_private_data();
    Send(room, event);
}

void LobbiesService::Send(const Room& room, const google::protobuf::Message& event) {
    Notification notification;
    Pack(event, notification);
    for (const auto& [playerID, session] : room.Sessions) {
        // The session and the message are copied into the task, which may run after the room has
        // been erased. A guest played by the computer has no session and receives nothing.
        _server.Players.Then([session, notification] { session->Send(notification); });
    }
}

// The timer runs as a step of the host, even if it concerns the guest. It keeps the lobby's id
// instead of a reference, because the lobby can end before the time is up.
void LobbiesService::After(base::Ticks span, const Room& room, std::function<void(Room&)> step) {
    _server.Players.After(span, room.Data.host().player_i_d(),
                          [this, id = room.Data.lobby_i_d(), step = std::move(step)](Player&) {
                              const auto found = _rooms.find(id);
                              if (found != _rooms.end()) step(found->second);
                          });
}

}  // namespace localserver
