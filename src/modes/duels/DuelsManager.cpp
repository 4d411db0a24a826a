/*
 * Mirrors the current duel lobby as observable heroes, ready flags and game mode, and writes the
 * player's own team and ready flag back to it. Lobby updates come in through `OnLobby`, which
 * passes the data of both sides to `Show`. Local changes go through `Write`, which stores them in
 * `_data` before sending them. `_onTheirWay` holds the serialized writes that the lobby hasn't
 * shown yet, so that an older update doesn't replace newer local data.
 */
#include "modes/duels/DuelsManager.h"

#include <algorithm>

#include "heroes/roster/CharacterProxy.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"

namespace modes {

using namespace trov::services::duels::game::v1;

namespace {

void Describe(const heroes::ICharacterPtr& hero, LobbyCharacter& character) {
    const auto now = hero->Now();
    character.set_character_i_d(hero->ID());
    character.set_character_template_i_d(now->TemplateID);
    character.set_character_cosmetic_i_d(now->CosmeticItemId);
    character.set_power_level(now->PowerLevel);
    character.set_level(now->LevelXP.Level);
    character.set_oversurge_level(now->OversurgeLevel);
    // Takes a function instead of a message, because calling the `mutable_` accessor already marks
    // the field as present. An empty slot thus leaves the field unset.
    const auto equip = [](const heroes::CharacterTypes::EquippedMove& move, auto mutableMove) {
        if (!move || move->SpecialMoveId.empty()) return;
        LobbySpecialMove& described = *mutableMove();
        described.set_special_move_i_d(move->SpecialMoveId);
        described.set_level(move->Level);
    };
    equip(now->SpecialMove1, [&] { return character.mutable_special_move_1(); });
    equip(now->SpecialMove2, [&] { return character.mutable_special_move_2(); });
}

void SetTeam(PlayerData& data, const heroes::ICharacterPtr& main,
             const heroes::ICharacterPtr& bench) {
    // A fight can't begin without a main hero, so the player's only hero doesn't stay on the bench.
    if (!main && bench) return SetTeam(data, bench, nullptr);
    LobbySetup& setup = *data.mutable_lobby_setup();
    // Removes the former heroes, including moves that `Describe` wouldn't overwrite. The ready
    // flag lies outside the setup and is kept.
    setup.Clear();
    if (main) Describe(main, *setup.mutable_main_character());
    if (bench) Describe(bench, *setup.mutable_bench_character());
}

bool AreSame(const google::protobuf::Message& one, const google::protobuf::Message& other) {
    return one.SerializeAsString() == other.SerializeAsString();
}

}  // namespace

DuelsManager::DuelsManager(platform::Root& root)
    : Manager(root, "duels"), _client{root.CallInvoker()} {}

void DuelsManager::Init() {
    auto& lobbies = Root().MustGetManagerOfType<DuoLobbyManager2>();
    _subs.Add(
        lobbies.CurrentLobbyCustomNotificationsAsObservable().Subscribe([this](const AnyPtr& data) {
            auto setup = TryUnpack<DuelSetup>(data);
            if (!setup) return;
            // Null follows each setup at once, so observers are called twice and have to accept
            // null.
            _events.OnNext(std::make_shared<const DuelSetup>(*std::move(setup)));
            _events.OnNext(nullptr);
        }));
    _subs.Add(lobbies.CurrentLobbyAsObservable().Subscribe(
        [this](const DuoLobbyPtr& lobby) { OnLobby(lobby); }));
}

base::Task<> DuelsManager::Shut() {
    // The subscribed functions use `this`, so they must not be called after the shutdown.
    _subs.Clear();
    co_return;
}

base::Task<> DuelsManager::OnLogin() {
    // The data that is still shown of an earlier lobby may belong to another player.
    if (_lobbyID.empty()) co_await OnLogout();
}

base::Task<> DuelsManager::OnLogout() {
    Forget();
    Show(PlayerData(), _self);
    Show(PlayerData(), _opponent);
    _gameMode.SetValue(nullptr);
    co_return;
}

// Resets the bookkeeping but not the observables, so the heroes of a lobby that has ended stay
// visible until another lobby or a logout replaces them.
void DuelsManager::Forget() {
    _lobbyID.clear();
    _data = PlayerData();
    _shownData.clear();
    _onTheirWay.clear();
}

void DuelsManager::OnLobby(const DuoLobbyPtr& lobby) {
    if (!lobby) return Forget();
    if (lobby->LobbyID() != _lobbyID) {
        // Writes to the former lobby will never show up in this one. If they stayed in the list,
        // `_data` would no longer follow the lobby.
        Forget();
        _lobbyID = lobby->LobbyID();
    }
    auto mode = lobby->TryGetGameModeData<multiplayer::assets::matchmaking::common::GameMode>();
    const GameModePtr before = GameMode();
    if (!mode) {
        _gameMode.SetValue(nullptr);
    } else if (!before || !AreSame(*before, *mode)) {
        _gameMode.OnNext(std::make_shared<const multiplayer::assets::matchmaking::common::GameMode>(
            *std::move(mode)));
    }

    const auto dataOf = [](const DuoLobbyPlayerPtr& player) {
        return player ? player->TryGetPlayerData<PlayerData>() : std::nullopt;
    };
    // A missing opponent, or one without data, gives an empty message, which clears that side.
    Show(dataOf(lobby->Opponent()).value_or(PlayerData()), _opponent);
    if (const auto mine = dataOf(lobby->Self())) {
        std::string shown = mine->SerializeAsString();
        // Only a changed value can confirm a write. Suppose the lobby shows A while B and then A
        // again are on their way: a repeated update with the old A must not be taken for the
        // second write, or B would be dropped too early.
        if (shown != _shownData) {
            const auto written = std::ranges::find(_onTheirWay, shown);
            // A shown write also settles those before it. With A and B on their way, seeing A
            // leaves B, while seeing B empties the list. Data that isn't in the list settles
            // nothing.
            if (written != _onTheirWay.end()) _onTheirWay.erase(_onTheirWay.begin(), written + 1);
            _shownData = std::move(shown);
        }
        // While a write is outstanding, the local data is newer than the lobby's and stays in
        // force.
        if (_onTheirWay.empty()) _data = *mine;
    }
    // Shows the local data, so the player's own change doesn't flip back in between. It is a copy
    // because observers that are called meanwhile may change `_data`.
    Show(PlayerData(_data), _self);
}

void DuelsManager::Show(const PlayerData& data, Side& side) {
    const LobbySetup& setup = data.lobby_setup();
    Show(setup.has_main_character() ? &setup.main_character() : nullptr, side.Main);
    Show(setup.has_bench_character() ? &setup.bench_character() : nullptr, side.Bench);
    // Set last, so that observers of the flag already find the matching heroes.
    side.IsReady.SetValue(data.ready());
}

void DuelsManager::Show(const LobbyCharacter* character, Slot& slot) {
    if (!character) {
        slot.Shown.clear();
        return slot.Hero.SetValue(nullptr);
    }
    std::string shown = character->SerializeAsString();
    // Keeps the existing proxy if nothing has changed. If the hero couldn't be created, the value
    // is null and the next update tries again.
    if (slot.Hero.Value() && slot.Shown == shown) return;
    slot.Shown = std::move(shown);
    slot.Hero.SetValue(CreateCharacterProxy(*character));
}

DuelsManager::CharacterPtr DuelsManager::CreateCharacterProxy(
    const LobbyCharacter& character) const {
    heroes::SpecialMoveLevels levels;
    // Records the level as a side effect, so both slots have to be evaluated before `levels` is
    // passed on. An empty slot gives no ID and no level.
    const auto equipped = [&levels](const LobbySpecialMove& move) {
        if (move.special_move_i_d().empty()) return std::optional<std::string>();
        levels[move.special_move_i_d()] = move.level();
        return std::optional(move.special_move_i_d());
    };
    const auto first = equipped(character.special_move_1());
    const auto second = equipped(character.special_move_2());
    try {
        const auto& roster = Root().MustGetManagerOfType<heroes::CharactersManager>();
        return roster.CreateCharacterProxy(
            character.character_template_i_d(), character.character_cosmetic_i_d(),
            heroes::CharacterProxyData(std::max(1, character.level()), character.oversurge_level(),
                                       PowerOf(character, roster), levels, first, second));
    } catch (const base::Exception& error) {  // the other player's client may know newer heroes
        Logger().Logf(platform::LogLevel::Warn, "Can't show the hero {0}: {1}",
                      character.character_template_i_d(), error);
        return nullptr;
    }
}

// Uses the transmitted power if there is one. Otherwise it builds a temporary hero from the level
// and the equipped moves, and lets the roster calculate the power. The result is 0 if the roster
// returns no snapshot.
int32_t DuelsManager::PowerOf(const LobbyCharacter& character,
                              const heroes::CharactersManager& roster) {
    if (character.power_level() > 0) return character.power_level();
    heroes::CharactersManager::CharacterMessage hero;
    hero.set_template_i_d(character.character_template_i_d());
    hero.mutable_level()->set_level(character.level());
    hero.set_sig_ability_level(character.oversurge_level());
    auto& moves = *hero.mutable_special_moves();
    moves.set_equipped_special_move_1(character.special_move_1().special_move_i_d());
    moves.set_equipped_special_move_2(character.special_move_2().special_move_i_d());
    for (const auto* const move : {&character.special_move_1(), &character.special_move_2()}) {
        if (move->special_move_i_d().empty()) continue;
        (*moves.mutable_progression())[move->special_move_i_d()] = move->level();
    }
    const auto snapshot = roster.CreateDisposableCharacterSnapshot(hero, nullptr, {});
    return snapshot ? snapshot->Now()->PowerLevel : 0;
}

base::Task<> DuelsManager::SetLobbyPlayerTeam(CharacterPtr mainCharacter,
                                              CharacterPtr benchCharacter) {
    // Starts from the local data, which includes writes that the lobby hasn't shown yet, so
    // setting the team right after the ready flag keeps both.
    PlayerData data = _data;
    SetTeam(data, mainCharacter, benchCharacter);
    return Write(Root().MustGetManagerOfType<DuoLobbyManager2>().CurrentLobby(), std::move(data));
}

base::Task<> DuelsManager::SetLobbyPlayerReady(bool ready) {
    PlayerData data = _data;
    data.set_ready(ready);
    return Write(Root().MustGetManagerOfType<DuoLobbyManager2>().CurrentLobby(), std::move(data));
}

// The parameters are taken by value because the coroutine still needs them after the caller's
// arguments may be gone.
base::Task<> DuelsManager::Write(DuoLobbyPtr lobby, PlayerData data) {
    const auto hold = Hold();
    // Without a lobby the change is dropped, and `_data` stays as it was.
    if (!lobby) co_return;
    // Has to come before the assignment, which would make both equal. Unchanged data is sent too,
    // but isn't listed, because the lobby might never show a change that would remove it again.
    if (!AreSame(data, _data)) _onTheirWay.push_back(data.SerializeAsString());
    _data = data;
    // A local variable, so that the pointer passed below stays valid until the update is finished.
    const auto privateData = GetDuelsPrivateData();
    co_await lobby->UpdateLobbyPlayerData(data, privateData ? &*privateData : nullptr);
}

PlayerData DuelsManager::CreatePlayerDataForMatchMaking(const CharacterPtr& mainCharacter,
                                                        const CharacterPtr& benchCharacter) {
    // Independent of the lobby and of `_data`, so the ready flag has its default, false.
    PlayerData data;
    SetTeam(data, mainCharacter, benchCharacter);
    return data;
}

std::optional<PlayerPrivateData> DuelsManager::GetDuelsPrivateData() const {
    PlayerPrivateData data;
    const auto regions = Root().MustGetManagerOfType<FerroxManager>().Regions();
    // Regions that haven't been loaded count as an empty list. Without any measured ping the
    // result is empty, and `Write` then passes null instead of an empty message.
    for (const Region& region : regions.value_or(std::vector<Region>())) {
        if (region.Ping > 0) data.mutable_pings()->insert({region.Name, region.Ping});
    }
    return data.pings().empty() ? std::nullopt : std::optional(std::move(data));
}

base::Task<ResolveDuelResponse> DuelsManager::ResolveDuel(ResolveState resolveState,
                                                          FightEncounterResolveData data,
                                                          platform::CallOptions options) {
    // Neither reads nor changes the lobby data kept here; the outcome reaches the caller only
    // through the response.
    ResolveDuelRequest request;
    request.set_resolve_state(resolveState);
    *request.mutable_resolve_data() = std::move(data);
    return _client.ResolveDuel(std::move(request), std::move(options)).Response();
}

}  // namespace modes
