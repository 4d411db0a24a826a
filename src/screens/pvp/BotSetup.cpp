/*
 * Answers a lobby's questions from a single bot match message. The local login supplies the host
 * and the message supplies the guest, while heroes are created from the message whenever they are
 * asked for. What a server could change in a real lobby is emitted as a constant here. Only
 * readiness sets something in motion: it publishes the duel setup to those who follow the events.
 */
#include "screens/pvp/BotSetup.h"

#include "base/Clock.h"
#include "base/Operators.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/duels/DuelsManager.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

using heroes::ICharacterPtr;
using modes::AnyPtr;

namespace {

using ProfilePtr = modes::IDuoLobbyPlayer::ProfilePtr;

std::string LocalPlayerID() {
    const auto* const login = GameUIManager::ManagerOfType<platform::LoginManager>();
    return login ? login->LocalPlayerID() : "";
}

// Without a profile manager, subscribers still get a value: a null profile.
base::Observable<ProfilePtr> ProfileOf(const std::string& playerID) {
    auto* const profiles = GameUIManager::ManagerOfType<platform::PlayerProfileManager>();
    return profiles ? profiles->ObservePlayer(playerID) : base::Constant(ProfilePtr());
}

/// Emits the hero described by `hero`, or null if the slot is empty or the hero can't be created.
base::Observable<ICharacterPtr> HeroOf(
    bool isThere, const trov::services::duels::game::v1::LobbyCharacter& hero) {
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    ICharacterPtr shown;
    try {
        // An empty slot, a missing manager and a failed creation all leave `shown` null, so one
        // hero that can't be created doesn't keep the other slots from being shown.
        if (isThere && manager) {
            shown = manager->CreateCharacterProxy(
                hero.character_template_i_d(), hero.character_cosmetic_i_d(),
                heroes::CharacterProxyData(hero.level(), 0,
                                           modes::DuelsManager::PowerOf(hero, *manager)));
        }
    } catch (const base::Exception& error) {  // an older client may not know the skin
        engine::Log::Warning("Can't show the hero " + hero.character_template_i_d() + ": " +
                             error.what());
    }
    return base::Constant(std::move(shown));
}

}  // namespace

// The profile is looked up with the member, because the parameter has been moved from by then.
BotLobbyPlayer::BotLobbyPlayer(std::string playerID)
    : _playerID(std::move(playerID)), _profile(ProfileOf(_playerID)) {}

base::Observable<bool> BotLobbyPlayer::IsConnectedAsObservable() const {
    return base::Constant(true);
}

base::Observable<AnyPtr> BotLobbyPlayer::PlayerDataAasObservable() const {
    return base::Constant(AnyPtr());
}

// `shared_from_this` needs an owning `shared_ptr`, so this can't be called on a player on the
// stack or from the constructor.
base::Observable<modes::DuoLobbyPlayerPtr> BotLobbyPlayer::Changed() const {
    return base::Constant(modes::DuoLobbyPlayerPtr(shared_from_this()));
}

// `match` must not be null. The bot's ID is read through `_match`, since the parameter is already
// empty when `_guest` is built.
BotSetup::BotSetup(std::shared_ptr<const Message> match)
    : _match(std::move(match)),
      _createdAt(base::Clock::Now()),
      _host(std::make_shared<BotLobbyPlayer>(LocalPlayerID())),
      _guest(std::make_shared<BotLobbyPlayer>(_match->bot_entity_i_d())) {}

std::string BotSetup::LobbyID() const { return _match->duel_setup().room_setup().room_i_d(); }

// Counts from the fixed creation time, so repeated calls agree: a setup created at 12:00 reports
// 13:00 each time.
std::optional<base::UtcTime> BotSetup::ExpiresAt() const {
    return _createdAt + std::chrono::hours(1);
}

base::Observable<std::optional<base::UtcTime>> BotSetup::ExpiresAtAsObservable() const {
    return base::Constant(ExpiresAt());
}

base::Observable<AnyPtr> BotSetup::GameModeDataAsObservable() const {
    return base::Constant(AnyPtr());
}

base::Observable<AnyPtr> BotSetup::ServerDataAsObservable() const {
    return base::Constant(AnyPtr());
}

base::Observable<std::optional<modes::DestroyReason>> BotSetup::DestroyReasonAsObservable() const {
    return base::Constant(std::optional<modes::DestroyReason>());
}

base::Observable<modes::DuoLobbyPtr> BotSetup::Changed() const {
    return base::Constant(modes::DuoLobbyPtr(shared_from_this()));
}

// `has_main_character` is needed because protobuf returns a default message for an unset field,
// which would otherwise be taken for a hero without a template.
base::Observable<ICharacterPtr> BotSetup::OpponentMainCharacterAsObservable() const {
    const auto& side = _match->bot_setup();
    return HeroOf(side.has_main_character(), side.main_character());
}

base::Observable<ICharacterPtr> BotSetup::OpponentBenchCharacterAsObservable() const {
    const auto& side = _match->bot_setup();
    return HeroOf(side.has_bench_character(), side.bench_character());
}

base::Observable<ICharacterPtr> BotSetup::SelfMainCharacterAsObservable() const {
    const auto& side = _match->player_setup();
    return HeroOf(side.has_main_character(), side.main_character());
}

base::Observable<ICharacterPtr> BotSetup::SelfBenchCharacterAsObservable() const {
    const auto& side = _match->player_setup();
    return HeroOf(side.has_bench_character(), side.bench_character());
}

base::Task<> BotSetup::SetLobbyPlayerReady(bool ready) {
    // The duel setup lives inside the message, so the message is passed along as its owner. Being
    // unready publishes nothing and doesn't take back an earlier event.
    if (ready) _events.OnNext({_match, &_match->duel_setup()});
    return base::Task<>::FromResult();
}

}  // namespace ui
