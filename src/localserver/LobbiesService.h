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

class DuelSetups;
class Server;

/// The lobbies in which two players meet, choose their heroes and start a duel. They end with the
/// server. A player whom the server plays joins by itself. Belongs to the steps of `Players`.
class LobbiesService {
public:
    using Lobby = multiplayer::assets::duo_lobbies::common::Lobby;
    using LobbyPlayer = multiplayer::assets::duo_lobbies::common::LobbyPlayer;

    explicit LobbiesService(Server& server);

    /// Opens a lobby in which both seats are kept for their players, and gives its id. What else
    /// the record says stays.
    std::string Open(Lobby lobby);
    /// The lobby where the host waits for that guest; null for none.
    const Lobby* Find(const std::string& hostID, const std::string& guestID) const;
    /// Names the invite that leads into the lobby.
    void SetInvite(const std::string& lobbyID, const std::string& inviteID);
    /// The server plays the guest from now on.
    void PlayGuest(const std::string& lobbyID);

    /// Hears of each lobby that has ended.
    std::function<void(const Lobby& lobby)> Ended;

private:
    using SessionRequest = multiplayer::services::duo_lobbies::game::v2::SessionRequest;
    using CreateOrJoinRequest = multiplayer::services::duo_lobbies::game::v2::CreateOrJoinRequest;
    using Notification = zek::services::notifications::common::v1::Notification;
    using Session = Stream<SessionRequest, Notification>;
    using SessionPtr = std::shared_ptr<Session>;
    using LobbyDestroyReason = multiplayer::assets::duo_lobbies::common::LobbyDestroyReason;
    struct Room {
        Lobby Data;
        std::map<std::string, SessionPtr> Sessions;  ///< by the ids of who is there
        bool IsGuestPlayed = false;
        int Losses = 0;  ///< how often a connection broke
    };

    std::string CreateOrJoin(const std::string& playerID, const CreateOrJoinRequest& request);
    /// Fails the call where there is no such lobby for the player.
    Room& Enter(const std::string& lobbyID, const std::string& playerID,
                const std::string& appVersion);
    /// The room to which the stream belongs, or null.
    Room* RoomOf(const SessionPtr& session);
    /// The player's seat.
    static LobbyPlayer& SeatOf(Room& room, const std::string& playerID);
    void TakeSeat(Room& room, const std::string& playerID);
    /// The lobby ends after `span`, whatever was said before.
    void SetEnd(Room& room, base::Ticks span);

    void OnRequest(const SessionPtr& session, const SessionRequest& request);
    void OnLost(const SessionPtr& session);
    void SetPlayerData(Room& room, const std::string& playerID,
                       const zek::assets::proto2any::common::Any& data);
    void MoveGuest(Room& room);
    void StartIfReady(Room& room);
    void Close(Room& room);
    void Destroy(Room& room, LobbyDestroyReason reason, const std::string& playerID);

    /// Tells all who are there of the lobby as it is now.
    void Changed(Room& room);
    void Send(const Room& room, const google::protobuf::Message& event);
    /// A later step, if the lobby is still there then.
    void After(base::Ticks span, const Room& room, std::function<void(Room&)> step);

    Server& _server;
    DuelSetups& _duels;
    std::map<std::string, Room> _rooms;
};

}  // namespace localserver
