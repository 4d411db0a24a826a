#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/UtcTime.h"
#include "localserver/Stream.h"
#include "multiplayer/assets/duo_lobbies/common/duo_lobbies.pb.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.fwd.h"
#include "zek/services/notifications/common/v1/notifications.fwd.h"

namespace localserver {

class AssetsService;
class DuelSetups;
class Server;

/// Manages the lobbies in which two players meet, choose their heroes and start a duel. Lobbies are
/// not stored and end with the server. A guest whom the server plays joins by itself. Call its
/// functions only within steps of `Players`.
class LobbiesService {
public:
    using Lobby = multiplayer::assets::duo_lobbies::common::Lobby;
    using LobbyPlayer = multiplayer::assets::duo_lobbies::common::LobbyPlayer;

    /// How long an invite to a lobby can be accepted. Friends may have to finish a fight first.
    static constexpr base::Ticks InviteLifetime = std::chrono::minutes(2);

    explicit LobbiesService(Server& server);

    /// Opens a lobby with both seats reserved for their players, and returns its id. The other
    /// fields of `lobby` are kept.
    std::string Open(Lobby lobby);
    /// Returns the lobby in which the host waits for this guest, or null.
    const Lobby* Find(const std::string& hostID, const std::string& guestID) const;
    /// Stores the id of the invite that leads to the lobby.
    void SetInvite(const std::string& lobbyID, const std::string& inviteID);
    /// Lets the server play the guest from now on.
    void PlayGuest(const std::string& lobbyID);

    /// Called when both players have joined a lobby, and when a lobby has ended.
    std::function<void(const Lobby&)> BothJoined, Ended;

private:
    using SessionRequest = multiplayer::services::duo_lobbies::game::v2::SessionRequest;
    using CreateOrJoinRequest = multiplayer::services::duo_lobbies::game::v2::CreateOrJoinRequest;
    using Notification = zek::services::notifications::common::v1::Notification;
    using Session = Stream<SessionRequest, Notification>;
    using SessionPtr = std::shared_ptr<Session>;
    using LobbyDestroyReason = multiplayer::assets::duo_lobbies::common::LobbyDestroyReason;
    struct Room {
        Lobby Data;
        std::map<std::string, SessionPtr> Sessions;  ///< of the connected players, by their ids
        bool IsGuestPlayed = false;
        int Losses = 0;  ///< how often a connection broke
    };

    std::string CreateOrJoin(const std::string& playerID, const CreateOrJoinRequest& request);
    zek::assets::proto2any::common::Any ModeIn(
        const zek::assets::proto2any::common::Any& data) const;
    /// Returns the room. Fails the call if there is no such lobby for the player.
    Room& Enter(const std::string& lobbyID, const std::string& playerID,
                const std::string& appVersion);
    /// Returns the room that the stream belongs to, or null.
    Room* RoomOf(const SessionPtr& session);
    static LobbyPlayer& SeatOf(Room& room, const std::string& playerID);
    void TakeSeat(Room& room, const std::string& playerID);
    /// Lets the lobby expire after `span`, which replaces the previous limit.
    void SetEnd(Room& room, base::Ticks span);

    void OnRequest(const SessionPtr& session, const SessionRequest& request);
    void OnLost(const SessionPtr& session);
    void SetPlayerData(Room& room, const std::string& playerID,
                       const zek::assets::proto2any::common::Any& data);
    void MoveGuest(Room& room);
    void StartIfReady(Room& room);
    void Close(Room& room);
    void Destroy(Room& room, LobbyDestroyReason reason, const std::string& playerID);

    /// Sends the current state of the lobby to all connected players.
    void Changed(Room& room);
    void Send(const Room& room, const google::protobuf::Message& event);
    /// Runs `step` after `span`, if the lobby still exists then.
    void After(base::Ticks span, const Room& room, std::function<void(Room&)> step);

    Server& _server;
    AssetsService& _assets;
    DuelSetups& _duels;
    std::map<std::string, Room> _rooms;
};

}  // namespace localserver
