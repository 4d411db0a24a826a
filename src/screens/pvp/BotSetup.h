/*
 * Declares a lobby and its players for a match against a bot, so that code written for lobbies of
 * two can handle it without a special case. Both types are built once from their arguments and
 * hold constant members, so most answers are fixed. The lobby owns its players and shares the
 * match message, and the duel begins with an event that `SetLobbyPlayerReady` sends. Create both
 * types through a `shared_ptr`, because `Changed` hands out a pointer to the object itself.
 */
#pragma once

#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/lobbies/IDuoLobby.h"
#include "trov/services/duels/game/v1/duels.pb.h"

namespace ui {

/// A player in a `BotSetup`: the local player or the bot. Always connected, and without player
/// data.
class BotLobbyPlayer : public modes::IDuoLobbyPlayer,
                       public std::enable_shared_from_this<BotLobbyPlayer> {
public:
    explicit BotLobbyPlayer(std::string playerID);

    std::string PlayerID() const override { return _playerID; }
    // Null even if a profile is known. Callers get it from `ProfileAsObservable` instead.
    ProfilePtr Profile() const override { return nullptr; }
    base::Observable<ProfilePtr> ProfileAsObservable() const override { return _profile; }
    bool IsConnected() const override { return true; }
    base::Observable<bool> IsConnectedAsObservable() const override;
    modes::AnyPtr PlayerData() const override { return nullptr; }
    base::Observable<modes::AnyPtr> PlayerDataAasObservable() const override;
    base::Observable<std::shared_ptr<const modes::IDuoLobbyPlayer>> Changed() const override;

private:
    // Must stay declared before `_profile`, whose initializer reads it. Members are initialized in
    // the order of declaration.
    const std::string _playerID;
    const base::Observable<ProfilePtr> _profile;
};

/// A match against a bot, presented as a lobby of two players. There is no lobby on the server: the
/// match starts as soon as the local player is ready.
class BotSetup : public modes::IDuoLobby,
                 public modes::IPvPMatchConfiguration,
                 public std::enable_shared_from_this<BotSetup> {
public:
    using Message = trov::services::duels::game::v1::BotSetup;

    explicit BotSetup(std::shared_ptr<const Message> match);

    std::string LobbyID() const override;
    int32_t LobbyVersion() const override { return 1; }
    std::string AppVersion() const override { return "1.0"; }
    base::UtcTime CreatedAt() const override { return _createdAt; }
    std::optional<base::UtcTime> ExpiresAt() const override;
    base::Observable<std::optional<base::UtcTime>> ExpiresAtAsObservable() const override;
    modes::AnyPtr GameModeData() const override { return nullptr; }
    base::Observable<modes::AnyPtr> GameModeDataAsObservable() const override;
    modes::AnyPtr ServerData() const override { return nullptr; }
    base::Observable<modes::AnyPtr> ServerDataAsObservable() const override;
    // The local player is the host and the bot is the guest, so `Self` matches `Host` and
    // `Opponent` matches `Guest`.
    modes::DuoLobbyPlayerPtr Host() const override { return _host; }
    modes::DuoLobbyPlayerPtr Guest() const override { return _guest; }
    modes::DuoLobbyPlayerPtr Opponent() const override { return _guest; }
    modes::DuoLobbyPlayerPtr Self() const override { return _host; }
    base::Observable<std::optional<modes::DestroyReason>> DestroyReasonAsObservable()
        const override;
    base::Observable<std::shared_ptr<const modes::IDuoLobby>> Changed() const override;
    // Finishes at once without any effect, as do the other lobby requests below. An event that has
    // already been sent still stands.
    base::Task<> DestroyLobby() const override { return base::Task<>::FromResult(); }
    base::Task<> LeaveLobby() const override { return base::Task<>::FromResult(); }
    base::Task<> UpdateLobbyGameModeData(const google::protobuf::Message&) const override {
        return base::Task<>::FromResult();
    }
    base::Task<> UpdateLobbyPlayerData(const google::protobuf::Message&,
                                       const google::protobuf::Message*) const override {
        return base::Task<>::FromResult();
    }

    base::Observable<heroes::ICharacterPtr> OpponentMainCharacterAsObservable() const override;
    base::Observable<heroes::ICharacterPtr> OpponentBenchCharacterAsObservable() const override;
    base::Observable<heroes::ICharacterPtr> SelfMainCharacterAsObservable() const override;
    base::Observable<heroes::ICharacterPtr> SelfBenchCharacterAsObservable() const override;
    // A behavior subject replays its latest value, so a late subscriber still learns of the duel.
    // Before the player is ready, that value is empty, and subscribers must check for it.
    base::Observable<DuelSetupPtr> EventsAsObservable() const override { return _events; }
    base::Task<> SetLobbyPlayerReady(bool ready) override;

private:
    // Declared first because the constructor reads the bot's ID from it to build `_guest`. It is
    // shared because the published duel setup points into it.
    const std::shared_ptr<const Message> _match;
    const base::UtcTime _createdAt;
    const std::shared_ptr<BotLobbyPlayer> _host, _guest;
    const base::BehaviorSubject<DuelSetupPtr> _events;
};

}  // namespace ui
