#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "modes/lobbies/DuoLobbyWithState.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.client.h"
#include "platform/core/EndsWatch.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "zek/services/notifications/common/v1/notifications.fwd.h"

namespace modes {

/// Why the server has refused something about a lobby.
class DuoLobbyException : public platform::CustomException {
public:
    using Base = CustomException;
    using ErrorType = multiplayer::assets::duo_lobbies::common::LobbyErrorType;
    DuoLobbyException(std::string message, ErrorType type)
        : CustomException(std::move(message)), LobbyErrorType(type) {}

    ErrorType LobbyErrorType;
};

/// Knows the player's lobbies and brings the player into one at a time, by a stream that stands as
/// long as the player is there. Main thread.
class DuoLobbyManager2 : public platform::Manager, public platform::LoginCallbacks {
public:
    explicit DuoLobbyManager2(platform::Root& root);
    ~DuoLobbyManager2() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The lobby that the player is in, or null. It is published again whenever it has changed.
    DuoLobbyPtr CurrentLobby() const { return _currentLobby.Value(); }
    base::Observable<DuoLobbyPtr> CurrentLobbyAsObservable() const { return _currentLobby; }
    /// What the server starts the match with. Null since the last `Connect`.
    base::Observable<AnyPtr> CurrentLobbyCustomNotificationsAsObservable() const {
        return _startMatchData;
    }

    /// Leaves the present lobby and enters that one; gives it once the player is in it.
    base::Task<DuoLobbyPtr> Connect(std::string lobbyID);
    /// Enters a new lobby, in which the other seat is kept for the guest, or one that is there
    /// already. One of the ids may be empty.
    base::Task<DuoLobbyPtr> CreateOrJoinLobby(std::string guestID, std::string lobbyID);
    base::Task<> DestroyLobby(std::string lobbyID);

    // These do nothing for any lobby but the one that the player has entered. That the server
    // doesn't hear them is logged only.
    base::Task<> LeaveLobby(std::string lobbyID);
    /// Tells the server that the match has begun here.
    base::Task<> AckStartMatch();
    base::Task<> UpdateLobbyGameModeData(const std::string& lobbyID,
                                         const google::protobuf::Message& data);
    /// Only the server sees the private data, which may be null.
    base::Task<> UpdateLobbyPlayerData(const std::string& lobbyID,
                                       const google::protobuf::Message& data,
                                       const google::protobuf::Message* privateData);

    // For developers.
    void DebugPausePing(bool paused) { _pingPaused = paused; }
    /// Holds back what the lobby's stream brings, until it is called with false.
    void DebugPauseSessionNotifications(bool paused);

private:
    using Notification = zek::services::notifications::common::v1::Notification;
    using SessionRequest = multiplayer::services::duo_lobbies::game::v2::SessionRequest;
    using LobbyDestroyReason = multiplayer::assets::duo_lobbies::common::LobbyDestroyReason;
    using LobbyPtr = std::shared_ptr<DuoLobbyWithState>;
    struct Session;
    using SessionPtr = std::shared_ptr<Session>;

    template <class T>
    void Follow(void (DuoLobbyManager2::*handle)(const T&));
    void OnLobbyEvent(const multiplayer::assets::duo_lobbies::common::LobbyEvent& event);
    void OnPlayerEvent(const multiplayer::assets::duo_lobbies::common::PlayerEvent& event);
    void OnStartMatch(const multiplayer::assets::duo_lobbies::common::LobbyStartMatchEvent& event);

    void AddOrUpdate(const DuoLobbyWithState::Data& data);
    void OfferAsCurrent(const LobbyPtr& lobby);
    void Remove(const std::string& lobbyID, LobbyDestroyReason reason, const std::string& playerID);

    /// Leaves the present session, if there is one, for another or for none.
    void Replace(SessionPtr next);
    base::Task<> Run(std::weak_ptr<Session> weak);
    void OnNotification(const Notification& notification);
    void OnSessionEnd(Session& session, const std::exception_ptr& error);
    base::Task<> Write(SessionRequest request);
    /// Unless the session is another lobby's: requests name none.
    base::Task<> WriteTo(const std::string& lobbyID, SessionRequest request);
    /// Forgets all of the player who was logged in.
    void Forget();

    const multiplayer::services::duo_lobbies::game::v2::DuoLobbyServiceClient _client;
    std::string _player;  ///< empty while nobody is logged in
    std::map<std::string, LobbyPtr> _lobbies;
    std::set<std::string> _leaving;  ///< those that the player has asked to end
    /// Those in which the player isn't any more: what is told of them now comes too late.
    std::set<std::string> _left;
    platform::EndsWatch _ends;
    const base::BehaviorSubject<DuoLobbyPtr> _currentLobby;
    const base::BehaviorSubject<AnyPtr> _startMatchData;

    SessionPtr _session;
    base::Task<> _closing;  ///< of the last session's stream

    bool _pingPaused = false;
    bool _notificationsPaused = false;
    std::vector<Notification> _heldNotifications;
    base::DisposableCollection _subs;
};

}  // namespace modes
