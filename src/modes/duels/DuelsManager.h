#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "missions/services/missions/common/v1/missions.fwd.h"
#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/lobbies/IDuoLobby.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.fwd.h"
#include "platform/core/Manager.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/services/duels/game/v1/duels.client.h"
#include "trov/services/duels/game/v1/duels.pb.h"

namespace heroes {
class CharactersManager;
}

namespace modes {

/// Duels between players: shows the heroes of both players as described by the current lobby, tells
/// the lobby which heroes the player has chosen, and reports the duel's result. Main thread.
class DuelsManager : public platform::Manager,
                     public platform::LoginCallbacks,
                     public IPvPMatchConfiguration {
public:
    using PlayerData = trov::services::duels::game::v1::PlayerData;
    using PlayerPrivateData = trov::services::duels::game::v1::PlayerPrivateData;
    using ResolveDuelResponse = trov::services::duels::game::v1::ResolveDuelResponse;
    using ResolveState = missions::services::missions::common::v1::ResolveState;
    using FightEncounterResolveData =
        trov::assets::fighting::common::encounters::FightEncounterResolveData;
    using GameModePtr = std::shared_ptr<const multiplayer::assets::matchmaking::common::GameMode>;
    using CharacterPtr = heroes::ICharacterPtr;
    using LobbyCharacter = trov::services::duels::game::v1::LobbyCharacter;

    explicit DuelsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    base::Observable<DuelSetupPtr> EventsAsObservable() const override { return _events; }

    // These describe the current lobby, or the last one after it has ended. A hero is null if none
    // was chosen.
    CharacterPtr SelfMainCharacter() const { return _self.Main.Hero.Value(); }
    CharacterPtr SelfBenchCharacter() const { return _self.Bench.Hero.Value(); }
    bool SelfIsReady() const { return _self.IsReady.Value(); }
    base::Observable<CharacterPtr> SelfMainCharacterAsObservable() const override {
        return _self.Main.Hero;
    }
    base::Observable<CharacterPtr> SelfBenchCharacterAsObservable() const override {
        return _self.Bench.Hero;
    }
    base::Observable<bool> SelfIsReadyAsObservable() const { return _self.IsReady; }
    CharacterPtr LobbyOpponentMainCharacter() const { return _opponent.Main.Hero.Value(); }
    CharacterPtr LobbyOpponentBenchCharacter() const { return _opponent.Bench.Hero.Value(); }
    bool LobbyOpponentIsReady() const { return _opponent.IsReady.Value(); }
    base::Observable<CharacterPtr> OpponentMainCharacterAsObservable() const override {
        return _opponent.Main.Hero;
    }
    base::Observable<CharacterPtr> OpponentBenchCharacterAsObservable() const override {
        return _opponent.Bench.Hero;
    }
    base::Observable<bool> LobbyOpponentIsReadyAsObservable() const { return _opponent.IsReady; }
    /// Null if the lobby has no game mode.
    GameModePtr GameMode() const { return _gameMode.Value(); }
    base::Observable<GameModePtr> GameModeAsObservable() const { return _gameMode; }

    // These update the player's data in the current lobby. Without a lobby they do nothing.
    base::Task<> SetLobbyPlayerReady(bool ready) override;
    /// Sets the player's heroes. Either may be null.
    base::Task<> SetLobbyPlayerTeam(CharacterPtr mainCharacter, CharacterPtr benchCharacter);

    // Data for the search for an opponent.
    static PlayerData CreatePlayerDataForMatchMaking(const CharacterPtr& mainCharacter,
                                                     const CharacterPtr& benchCharacter);
    /// Returns the pings of all measured regions, or nothing if none has been measured.
    std::optional<PlayerPrivateData> GetDuelsPrivateData() const;

    /// Returns the hero's power. Calculates it if the description doesn't contain it, as for the
    /// heroes of the local server's computer opponents.
    static int32_t PowerOf(const LobbyCharacter& character,
                           const heroes::CharactersManager& roster);

    base::Task<ResolveDuelResponse> ResolveDuel(ResolveState resolveState,
                                                FightEncounterResolveData data,
                                                platform::CallOptions options = {});

private:
    /// A hero as described by the lobby. The hero is only recreated when its description changes.
    struct Slot {
        std::string Shown;
        base::BehaviorSubject<CharacterPtr> Hero;
    };
    struct Side {
        Slot Main, Bench;
        base::BehaviorSubject<bool> IsReady;
    };

    void OnLobby(const DuoLobbyPtr& lobby);
    void Show(const PlayerData& data, Side& side);
    void Show(const LobbyCharacter* character, Slot& slot);
    CharacterPtr CreateCharacterProxy(const LobbyCharacter& character) const;
    base::Task<> Write(DuoLobbyPtr lobby, PlayerData data);
    void Forget();

    const trov::services::duels::game::v1::DuelsServiceClient _client;
    const base::BehaviorSubject<DuelSetupPtr> _events;
    Side _self, _opponent;
    const base::BehaviorSubject<GameModePtr> _gameMode;

    std::string _lobbyID;  ///< the lobby that the next two members belong to
    PlayerData _data;
    std::string _shownData;  ///< the player's data as last shown by the lobby
    /// Data that was sent to the lobby but isn't shown there yet. Until this list is empty, the
    /// lobby's data is outdated.
    std::vector<std::string> _onTheirWay;
    base::DisposableCollection _subs;
};

}  // namespace modes
