/*
 * Applies the server's lobby records and player events to observable values and forwards the
 * player's own requests to the manager. A record enters through the lobby's `OnData`, which checks
 * the version and hands the host and guest parts to the two seats. An event goes straight to the
 * seat with the matching player ID. The request methods write no field here themselves; they pass
 * the lobby's ID on.
 */
#include "modes/lobbies/DuoLobbyWithState.h"

#include "base/ObservableExtensions.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "multiplayer/assets/duo_lobbies/common/duo_lobbies.pb.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"

namespace modes {

using namespace multiplayer::assets::duo_lobbies::common;
using zek::assets::proto2any::common::Any;

// The copy has its own shared owner, so it outlives the record or event that `data` is part of.
static AnyPtr Copy(const Any& data) { return std::make_shared<const Any>(data); }

base::Observable<std::shared_ptr<const IDuoLobbyPlayer>> DuoLobbyPlayer::Changed() const {
    return base::ObserveChanges<const IDuoLobbyPlayer>(shared_from_this(), _profile, _isConnected,
                                                       _playerData);
}

void DuoLobbyPlayer::OnData(platform::PlayerProfileManager& profiles, const Data& data) {
    // The old subscription ends before the profile is cleared, so a late update for the former
    // player can't fill it again.
    if (data.player_i_d() != _playerID) {
        _playerID = data.player_i_d();
        _profileUpdates.End();
        _profile.SetValue(nullptr);
    }
    // Later records with the same ID find the subscription in place and skip this. The callback
    // holds a raw `this`, so the subscription must not outlive the seat.
    if (!_playerID.empty() && !_profileUpdates) {
        _profileUpdates =
            profiles.ObservePlayer(_playerID, true).Subscribe([this](const ProfilePtr& profile) {
                _profile.SetValue(profile);
            });
    }
    // A record without player data keeps the last data, whereas a player data event without it
    // sets null.
    if (data.has_player_data()) _playerData.SetValue(Copy(data.player_data()));
    _isConnected.SetValue(data.state() == PLAYER_STATE_CONNECTED);
}

void DuoLobbyPlayer::OnEvent(const PlayerEvent& event) {
    if (event.type() == PLAYER_EVENT_TYPE_JOINED) _isConnected.SetValue(true);
    if (event.type() == PLAYER_EVENT_TYPE_PLAYER_DATA) {
        _playerData.SetValue(event.has_player_data() ? Copy(event.player_data()) : nullptr);
    }
}

DuoLobbyWithState::DuoLobbyWithState(std::weak_ptr<DuoLobbyManager2> manager, std::string lobbyID,
                                     std::string localPlayerID)
    : _manager(std::move(manager)),
      _lobbyID(std::move(lobbyID)),
      _localPlayerID(std::move(localPlayerID)) {}

// Comparing pointers is enough, because `_self` is one of the two seat objects and not a copy.
DuoLobbyPlayerPtr DuoLobbyWithState::Opponent() const {
    if (!_self) return nullptr;
    return _self == _host ? _guest : _host;
}

base::Observable<std::shared_ptr<const IDuoLobby>> DuoLobbyWithState::Changed() const {
    return base::ObserveChanges<const IDuoLobby>(shared_from_this(), _gameModeData,
                                                 _host->Changed(), _guest->Changed());
}

bool DuoLobbyWithState::OnData(platform::PlayerProfileManager& profiles, const Data& data) {
    // An equal version is applied again: after version 5, a record with 4 is dropped and another
    // with 5 is not.
    if (data.lobby_version() < _version) return false;
    _version = data.lobby_version();
    // The version is already taken over here, but seats and data of such a record are ignored.
    if (!data.has_info()) return true;

    const LobbyInfo& info = data.info();
    _appVersion = info.app_version();
    _createdAt = base::ToUtcTime(info.created_at());
    if (info.has_match_started_at()) _started = true;
    if (data.has_host()) _host->OnData(profiles, data.host());
    if (data.has_guest()) _guest->OnData(profiles, data.guest());
    // Must follow the seat updates, which set the IDs compared here. If neither matches, `_self`
    // keeps its value.
    if (_host->PlayerID() == _localPlayerID) {
        _self = _host;
    } else if (_guest->PlayerID() == _localPlayerID) {
        _self = _guest;
    }
    // A missing expiry time clears the old one, while missing game mode or server data leaves the
    // old data.
    _expiresAt.SetValue(info.has_expires_at() ? std::optional(base::ToUtcTime(info.expires_at()))
                                              : std::nullopt);
    if (info.has_game_mode_data()) _gameModeData.SetValue(Copy(info.game_mode_data()));
    if (info.has_server_data()) _serverData.SetValue(Copy(info.server_data()));
    return true;
}

void DuoLobbyWithState::OnEvent(const PlayerEvent& event) {
    // An event for a player in neither seat is ignored.
    for (const auto& player : {_host, _guest}) {
        if (player->PlayerID() == event.player_i_d()) return player->OnEvent(event);
    }
}

/// Throws if the manager no longer exists. A lobby may be kept longer than its client lives.
std::shared_ptr<DuoLobbyManager2> DuoLobbyWithState::Manager() const {
    auto manager = _manager.lock();
    if (!manager) throw base::InvalidOperationError("the lobby's manager no longer exists");
    return manager;
}

// Not a coroutine, so the exception from `Manager()` leaves this call directly and not through the
// task.
base::Task<> DuoLobbyWithState::DestroyLobby() const { return Manager()->DestroyLobby(_lobbyID); }

base::Task<> DuoLobbyWithState::LeaveLobby() const { return Manager()->LeaveLobby(_lobbyID); }

base::Task<> DuoLobbyWithState::UpdateLobbyGameModeData(
    const google::protobuf::Message& data) const {
    return Manager()->UpdateLobbyGameModeData(_lobbyID, data);
}

base::Task<> DuoLobbyWithState::UpdateLobbyPlayerData(
    const google::protobuf::Message& data, const google::protobuf::Message* privateData) const {
    return Manager()->UpdateLobbyPlayerData(_lobbyID, data, privateData);
}

}  // namespace modes
