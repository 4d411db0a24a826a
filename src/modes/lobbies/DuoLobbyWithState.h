/*
 * Keeps a lobby for two players in memory, with two fixed seats and subjects whose current value
 * can be read or observed. Callers see it through the read-only interfaces, while `OnData`,
 * `OnEvent` and `End` let the receiver of the server's messages change it. Records bring the lobby
 * and its seats up to date as a whole, and events change a single seat between them.
 */
#pragma once

#include "base/DisposableCollection.h"
#include "modes/lobbies/IDuoLobby.h"
#include "multiplayer/assets/duo_lobbies/common/duo_lobbies.fwd.h"

namespace modes {

class DuoLobbyManager2;

/// A seat that is updated from the server's records.
class DuoLobbyPlayer : public IDuoLobbyPlayer, public std::enable_shared_from_this<DuoLobbyPlayer> {
public:
    using Data = multiplayer::assets::duo_lobbies::common::LobbyPlayer;

    std::string PlayerID() const override { return _playerID; }
    ProfilePtr Profile() const override { return _profile.Value(); }
    base::Observable<ProfilePtr> ProfileAsObservable() const override { return _profile; }
    bool IsConnected() const override { return _isConnected.Value(); }
    base::Observable<bool> IsConnectedAsObservable() const override { return _isConnected; }
    AnyPtr PlayerData() const override { return _playerData.Value(); }
    base::Observable<AnyPtr> PlayerDataAasObservable() const override { return _playerData; }
    base::Observable<std::shared_ptr<const IDuoLobbyPlayer>> Changed() const override;

    // `profiles` is needed when the seat has a player but no profile subscription yet. It isn't
    // stored.
    void OnData(platform::PlayerProfileManager& profiles, const Data& data);
    // Doesn't compare the event's player ID with this seat's; the lobby's `OnEvent` picks the seat
    // first.
    void OnEvent(const multiplayer::assets::duo_lobbies::common::PlayerEvent& event);

private:
    std::string _playerID;
    // Only the subject objects are const. Their values still change through `SetValue`.
    const base::BehaviorSubject<ProfilePtr> _profile;
    const base::BehaviorSubject<bool> _isConnected;
    const base::BehaviorSubject<AnyPtr> _playerData;
    // Feeds `_profile` for the current `_playerID`. It is declared after the subjects, so it is
    // destroyed before them.
    base::Subscription _profileUpdates;
};

/// A lobby on the server. It follows the server's records and events until the lobby ends, and then
/// keeps the last state.
class DuoLobbyWithState : public IDuoLobby, public std::enable_shared_from_this<DuoLobbyWithState> {
public:
    using Data = multiplayer::assets::duo_lobbies::common::Lobby;
    using PlayerEvent = multiplayer::assets::duo_lobbies::common::PlayerEvent;

    // The lobby starts with empty seats and version 0, and the first record with info fills it.
    DuoLobbyWithState(std::weak_ptr<DuoLobbyManager2> manager, std::string lobbyID,
                      std::string localPlayerID);

    std::string LobbyID() const override { return _lobbyID; }
    int32_t LobbyVersion() const override { return _version; }
    std::string AppVersion() const override { return _appVersion; }
    base::UtcTime CreatedAt() const override { return _createdAt; }
    std::optional<base::UtcTime> ExpiresAt() const override { return _expiresAt.Value(); }
    base::Observable<std::optional<base::UtcTime>> ExpiresAtAsObservable() const override {
        return _expiresAt;
    }
    AnyPtr GameModeData() const override { return _gameModeData.Value(); }
    base::Observable<AnyPtr> GameModeDataAsObservable() const override { return _gameModeData; }
    AnyPtr ServerData() const override { return _serverData.Value(); }
    base::Observable<AnyPtr> ServerDataAsObservable() const override { return _serverData; }
    DuoLobbyPlayerPtr Host() const override { return _host; }
    DuoLobbyPlayerPtr Guest() const override { return _guest; }
    DuoLobbyPlayerPtr Opponent() const override;
    // Null until a record puts the local player's ID in one of the seats.
    DuoLobbyPlayerPtr Self() const override { return _self; }
    base::Observable<std::optional<DestroyReason>> DestroyReasonAsObservable() const override {
        return _destroyReason;
    }
    base::Observable<std::shared_ptr<const IDuoLobby>> Changed() const override;

    base::Task<> DestroyLobby() const override;
    base::Task<> LeaveLobby() const override;
    base::Task<> UpdateLobbyGameModeData(const google::protobuf::Message& data) const override;
    base::Task<> UpdateLobbyPlayerData(const google::protobuf::Message& data,
                                       const google::protobuf::Message* privateData) const override;

    /// Returns whether the match has started.
    bool Started() const { return _started; }

    /// Applies a record from the server. Returns false and changes nothing if the record is older
    /// than the last one.
    bool OnData(platform::PlayerProfileManager& profiles, const Data& data);
    // Events are applied without a version check, and they don't change `LobbyVersion()`.
    void OnEvent(const PlayerEvent& event);
    // Touches no other field, so a caller that still holds the lobby can read its seats and data
    // next to the reason.
    void End(DestroyReason reason) { _destroyReason.OnNext(std::move(reason)); }

private:
    std::shared_ptr<DuoLobbyManager2> Manager() const;

    // Weak, so that a lobby someone keeps doesn't keep the manager alive. Each request locks it
    // anew.
    const std::weak_ptr<DuoLobbyManager2> _manager;
    const std::string _lobbyID;
    // Compared with the IDs of both seats to find `_self`.
    const std::string _localPlayerID;
    // The version of the last accepted record. It never decreases.
    int32_t _version = 0;
    std::string _appVersion;
    base::UtcTime _createdAt;
    // Set by the first record with a start time and never reset, even if a later record lacks that
    // time.
    bool _started = false;
    const base::BehaviorSubject<std::optional<base::UtcTime>> _expiresAt;
    const base::BehaviorSubject<AnyPtr> _gameModeData;
    const base::BehaviorSubject<AnyPtr> _serverData;
    const base::BehaviorSubject<std::optional<DestroyReason>> _destroyReason;
    // Both seats exist from the start and are never replaced, only refilled. Pointers and
    // subscriptions taken from `Host()` or `Guest()` therefore stay valid when another player gets
    // the seat, and `Changed()` can use them before the first record.
    const std::shared_ptr<DuoLobbyPlayer> _host = std::make_shared<DuoLobbyPlayer>();
    const std::shared_ptr<DuoLobbyPlayer> _guest = std::make_shared<DuoLobbyPlayer>();
    std::shared_ptr<DuoLobbyPlayer> _self;  ///< `_host`, `_guest` or null
};

}  // namespace modes
