#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <optional>
#include <string>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "multiplayer/assets/duo_lobbies/common/events.fwd.h"
#include "platform/assets/Any.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace modes {

/// A message of any type, or null.
using AnyPtr = std::shared_ptr<const zek::assets::proto2any::common::Any>;

/// Returns nothing if the data is null, damaged or of another type. It may come from the other
/// player.
template <class T>
std::optional<T> TryUnpack(const AnyPtr& data) {
    return data ? zek::assets::proto2any::common::TryUnpack<T>(*data) : std::nullopt;
}

/// The reason why a lobby has ended.
struct DestroyReason {
    multiplayer::assets::duo_lobbies::common::LobbyDestroyReason Reason{};
    /// The player whom the reason refers to. May be empty.
    std::string PlayerID;
    /// True if the local player asked to leave or destroy the lobby.
    bool PlayerInitiated = false;

    bool operator==(const DestroyReason&) const = default;
};

/// A seat in a lobby for two players. Main thread.
class IDuoLobbyPlayer : public platform::IWithChanges<IDuoLobbyPlayer> {
public:
    using ProfilePtr = platform::PlayerProfileManager::ProfilePtr;

    /// Empty until the seat is assigned to a player.
    virtual std::string PlayerID() const = 0;
    /// Null until the profile is known.
    virtual ProfilePtr Profile() const = 0;
    virtual base::Observable<ProfilePtr> ProfileAsObservable() const = 0;
    /// False while the seat is only reserved for the player.
    virtual bool IsConnected() const = 0;
    virtual base::Observable<bool> IsConnectedAsObservable() const = 0;
    /// The data that the player shares with the other one.
    virtual AnyPtr PlayerData() const = 0;
    virtual base::Observable<AnyPtr> PlayerDataAasObservable() const = 0;

    template <class T>
    std::optional<T> TryGetPlayerData() const {
        return TryUnpack<T>(PlayerData());
    }
    template <class T>
    base::Observable<std::optional<T>> ObservePlayerData() const {
        return PlayerDataAasObservable().Select(TryUnpack<T>);
    }
};

using DuoLobbyPlayerPtr = std::shared_ptr<const IDuoLobbyPlayer>;

/// A lobby in which two players meet before their match, regardless of how it is implemented. Its
/// observables start with the current value and never complete. Main thread.
class IDuoLobby : public platform::IWithChanges<IDuoLobby> {
public:
    virtual std::string LobbyID() const = 0;
    virtual int32_t LobbyVersion() const = 0;
    /// The version of the client that the lobby was created for.
    virtual std::string AppVersion() const = 0;
    virtual base::UtcTime CreatedAt() const = 0;
    /// Has no value if the lobby doesn't expire.
    virtual std::optional<base::UtcTime> ExpiresAt() const = 0;
    virtual base::Observable<std::optional<base::UtcTime>> ExpiresAtAsObservable() const = 0;

    /// The game mode to be played.
    virtual AnyPtr GameModeData() const = 0;
    virtual base::Observable<AnyPtr> GameModeDataAsObservable() const = 0;
    /// Additional data from the server.
    virtual AnyPtr ServerData() const = 0;
    virtual base::Observable<AnyPtr> ServerDataAsObservable() const = 0;

    virtual DuoLobbyPlayerPtr Host() const = 0;
    virtual DuoLobbyPlayerPtr Guest() const = 0;
    /// The other player's seat, or null until the local player has a seat.
    virtual DuoLobbyPlayerPtr Opponent() const = 0;
    virtual DuoLobbyPlayerPtr Self() const = 0;

    /// Has no value while the lobby exists.
    virtual base::Observable<std::optional<DestroyReason>> DestroyReasonAsObservable() const = 0;

    virtual base::Task<> DestroyLobby() const = 0;
    virtual base::Task<> LeaveLobby() const = 0;
    virtual base::Task<> UpdateLobbyGameModeData(const google::protobuf::Message& data) const = 0;
    /// The private data is only visible to the server. It may be null.
    virtual base::Task<> UpdateLobbyPlayerData(
        const google::protobuf::Message& data,
        const google::protobuf::Message* privateData) const = 0;

    template <class T>
    std::optional<T> TryGetGameModeData() const {
        return TryUnpack<T>(GameModeData());
    }
    template <class T>
    base::Observable<std::optional<T>> ObserveGameModeData() const {
        return GameModeDataAsObservable().Select(TryUnpack<T>);
    }
    template <class T>
    std::optional<T> TryGetServerData() const {
        return TryUnpack<T>(ServerData());
    }
    template <class T>
    base::Observable<std::optional<T>> ObserveServerData() const {
        return ServerDataAsObservable().Select(TryUnpack<T>);
    }
};

using DuoLobbyPtr = std::shared_ptr<const IDuoLobby>;

}  // namespace modes
