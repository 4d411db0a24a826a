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

/// The server's reason for refusing an operation on a lobby.
class DuoLobbyException : public platform::CustomException {
public:
    using Base = CustomException;
    using ErrorType = multiplayer::assets::duo_lobbies::common::LobbyErrorType;
    DuoLobbyException(std::string message, ErrorType type)
        : CustomException(std::move(message)), LobbyErrorType(type) {}

    ErrorType LobbyErrorType;
};

/// Keeps track of the player's lobbies, and lets the player join one of them at a time through a
/// stream that stays open as long as the player is in the lobby. Main thread.
class DuoLobbyManager2 : public platform::Manager, public platform::LoginCallbacks {
public:
    explicit DuoLobbyManager2(platform::Root& root);
    ~DuoLobbyManager2() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The lobby that the player is in, or null. It is published again whenever it changes.
    DuoLobbyPtr CurrentLobby() const { return _currentLobby.Value(); }
    base::Observable<DuoLobbyPtr> CurrentLobbyAsObservable() const { return _currentLobby; }
    /// The data with which the server starts the match. Null until the match starts; `Connect`
    /// resets it.
    base::Observable<AnyPtr> CurrentLobbyCustomNotificationsAsObservable() const {
        return _startMatchData;
    }

    /// Leaves the current lobby and joins the given one. Returns the lobby once the player has
    /// joined it.
    base::Task<DuoLobbyPtr> Connect(std::string lobbyID);
    /// Joins an existing lobby, or a new one in which the other seat is reserved for the guest. One
    /// of the IDs may be empty.
    base::Task<DuoLobbyPtr> CreateOrJoinLobby(std::string guestID, std::string lobbyID);
    base::Task<> DestroyLobby(std::string lobbyID);

    // These do nothing unless the player has joined this lobby. Failures to reach the server are
    // only logged.
    base::Task<> LeaveLobby(std::string lobbyID);
    /// Tells the server that the match has started on this client.
    base::Task<> AckStartMatch();
    base::Task<> UpdateLobbyGameModeData(const std::string& lobbyID,
                                         const google::protobuf::Message& data);
    /// The private data is only visible to the server. It may be null.
    base::Task<> UpdateLobbyPlayerData(const std::string& lobbyID,
                                       const google::protobuf::Message& data,
                                       const google::protobuf::Message* privateData);

    // For debugging.
    void DebugPausePing(bool paused) { _pingPaused = paused; }
    /// Holds back the notifications from the lobby's stream until it is called with false.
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

    /// Leaves the current session, if there is one, and starts the next one unless it is null.
    void Replace(SessionPtr next);
    base::Task<> Run(std::weak_ptr<Session> weak);
    void OnNotification(const Notification& notification);
    void OnSessionEnd(Session& session, const std::exception_ptr& error);
    base::Task<> Write(SessionRequest request);
    /// Does nothing if the session belongs to another lobby, because the requests don't name their
    /// lobby.
    base::Task<> WriteTo(const std::string& lobbyID, SessionRequest request);
    /// Clears all data of the player who was logged in.
    void Forget();

    const multiplayer::services::duo_lobbies::game::v2::DuoLobbyServiceClient _client;
    std::string _player;  ///< empty while nobody is logged in
    std::map<std::string, LobbyPtr> _lobbies;
    std::set<std::string> _leaving;  ///< lobbies that the player has asked to leave or destroy
    /// Lobbies that the player is no longer in. Late events about them are ignored.
    std::set<std::string> _left;
    platform::EndsWatch _ends;
    const base::BehaviorSubject<DuoLobbyPtr> _currentLobby;
    const base::BehaviorSubject<AnyPtr> _startMatchData;

    SessionPtr _session;
    base::Task<> _closing;  ///< the closing of the last session's stream

    bool _pingPaused = false;
    bool _notificationsPaused = false;
    std::vector<Notification> _heldNotifications;
    base::DisposableCollection _subs;
};

}  // namespace modes
