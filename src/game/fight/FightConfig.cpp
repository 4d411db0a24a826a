/*
 * Turns two descriptions of a fight, a developer's local config and a server's setup, into the one
 * config type that the gameplay state starts from. The local path copies plain values and parses
 * GUID strings into asset references, building each team from a main and a bench character. The
 * server path is a coroutine: it settles the arena first, then awaits the simulation content that
 * the conversion needs. Both paths load the scene named by the fight's arena, so the two can't
 * differ.
 */
#include "game/fight/FightConfig.h"

#include "game/client/ZEK.h"
#include "game/fight/FightSetupUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/core/Root.h"
#include "simulation/setup/FightData.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace game {
namespace {

template <class T>
simulation::AssetRef<T> Asset(const std::string& guid) {
    return simulation::AssetRef<T>(simulation::AssetGuid::Parse(guid));
}

// The profile passed in is that of the character's own team, so main and bench characters share
// one AI setting. Without a valid profile, AISettings keeps its defaults.
simulation::CharacterSetupData CharacterOf(const OfflineCharacterConfig& config,
                                           const AIProfileConfig& opponent) {
    simulation::CharacterSetupData character;
    character.CharacterPrototype = Asset<simulation::EntityPrototype>(config.CharacterGuid);
    character.Special1.SpecialAttackId = Asset<simulation::SpecialAttack>(config.Special1Guid);
    character.Special2.SpecialAttackId = Asset<simulation::SpecialAttack>(config.Special2Guid);
    character.HealthModifiers = {.StartingHealthPercent = 1, .MaxHPMultiplier = 1};
    if (opponent.IsValid()) {
        character.AISettings = {.HasAI = true, .Difficulty = opponent.Difficulty};
    }
    return character;
}

simulation::RuntimePlayer PlayerOf(const OfflineTeamConfig& config, const char* name) {
    simulation::RuntimePlayer player;
    player.NickName = name;
    player.MainCharacter = CharacterOf(config.MainCharacter, config.AIProfile);
    player.BenchCharacter = CharacterOf(config.BenchCharacter, config.AIProfile);
    return player;
}

}  // namespace

FightConfigPtr FightConfigFor(const GameplayConfig& config) {
    if (config.Type == GameplayConfig::ConfigType::Online) return nullptr;
    const auto fight = std::make_shared<simulation::FightData>();
    fight->Arena = config.Offline.Arena;
    fight->SkipIntros = config.SkipIntros;
    fight->TimeLimitSeconds = config.TimeLimit;
    fight->Left = PlayerOf(config.Offline.LeftTeam, "Left");
    fight->Right = PlayerOf(config.Offline.RightTeam, "Right");
    const auto gameplay = std::make_shared<GameplayGameStateConfig>();
    gameplay->Scene = fight->Arena;
    gameplay->Fight = fight;
    gameplay->HideHud = config.HideHud;
    return gameplay;
}

// The setup is taken by value because it is read again after the await, when a caller's reference
// might be gone.
base::Task<FightConfigPtr> FightConfigFor(FightSetupPtr setup, bool isDuel) {
    const auto root = ZEK::Instance().Root();
    const auto arena =
        root->MustGetManagerOfType<platform::EnvironmentsManager>().TryGetEnvironment(
            setup->environment());
    // Checked before the await, so an unknown arena fails without loading any content.
    if (!arena && !isDuel) {
        throw base::ArgumentError("Invalid Environment '" + setup->environment() + "'");
    }
    const auto content = co_await SimulationContent::Load();
    const auto fight = FightSetupUtils::ToFightData(
        *setup, content->Assets, root->MustGetManagerOfType<heroes::CharactersManager>());
    // Without a known arena only a duel gets this far, and its environment is then used as the
    // scene name itself.
    fight->Arena = arena ? arena->Asset->solo_scene() : setup->environment();
    const auto gameplay = std::make_shared<GameplayGameStateConfig>();
    gameplay->Scene = fight->Arena;
    gameplay->Fight = fight;
    // Moved last, since the lines above still read the setup.
    gameplay->Setup = std::move(setup);
    co_return gameplay;
}

}  // namespace game
