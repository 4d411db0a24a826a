/*
 * Logs in and then asks for a developer's fight by sending a UI message, without switching the
 * state itself. ConfigFor translates the game config into the message's form ahead of time, and
 * BuildEnterTree sends the result once the platform is set up and the login is done.
 */
#include "game/states/GameStateGameplayLogin.h"

#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using DebugFight = ui::TrovStartDebugFightMessage;

namespace {

// Returns null for an invalid config, which is how a team without a bench character is expressed.
std::shared_ptr<const DebugFight::DebugFightCharacter> CharacterOf(
    const OnlineCharacterConfig& config) {
    if (!config.IsValid()) return nullptr;
    // The values are matched by position, so their order must follow the fields of
    // DebugFightCharacter.
    return std::make_shared<const DebugFight::DebugFightCharacter>(DebugFight::DebugFightCharacter{
        config.TemplateID, config.Cosmetic, config.SpecialMove1, config.SpecialMove1Level,
        config.SpecialMove2, config.SpecialMove2Level, config.Level, config.SigAbilityLevel,
        config.BuffTemplateIDs});
}

// Also filled by position: the AI profile, then the main and the bench character.
DebugFight::DebugFightTeam TeamOf(const OnlineTeamConfig& config) {
    return {config.AIProfile.ID, CharacterOf(config.MainCharacter),
            CharacterOf(config.BenchCharacter)};
}

}  // namespace

std::shared_ptr<const GameStateGameplayLogin::GameStateLoginConfig>
GameStateGameplayLogin::ConfigFor(const GameConfig& config) {
    // Stays changeable here so that the fight can be filled in below, and becomes const when it is
    // returned.
    const auto login = std::make_shared<GameStateLoginConfig>(
        std::make_shared<platform::Config>(config.ZEK.ToZekSDKConfig()), config.ZEK.Authenticator,
        GameStateTutorialConfig{config.Debug.JumpToTutorial, config.Debug.SkipTutorials});
    const OnlineConfig& fight = config.Gameplay.Online;
    login->FightConfig = {.EnvironmentID = fight.Environment,
                          .LeftTeam = TeamOf(fight.LeftTeam),
                          .RightTeam = TeamOf(fight.RightTeam),
                          .SkipIntros = config.Gameplay.SkipIntros,
                          .HideHUD = config.Gameplay.HideHud};
    return login;
}

BehaviourNodePtr GameStateGameplayLogin::BuildEnterTree(GameStateContext&) {
    const auto config = ConfigAs<GameStateLoginConfig>();
    // Unlike home, this state has no default to fall back on, since there would be no fight to
    // request.
    if (!config) throw base::InvalidOperationError("The state has no fight config");
    return BehaviourTreeBuilder()
        .Sequence("enter_gameplay_login")
        .Add<Behaviour_LoadScreen>()
        .Add<Behaviour_SetupZEK>(config->ZekConfig)
        .Add<Behaviour_LoginZEK>(config->Authenticator, true)
        .Add<Behaviour_ZEKToLattix>()
        .Do("start_debug_fight",
            [config] {
                // Runs after the login steps, as the request needs a session. The lambda holds the
                // config by shared pointer, so it outlives this method.
                ui::GameUIManager::SendUIMessage(
                    DebugFight(config->ZekConfig, config->Authenticator, config->FightConfig));
            })
        .Add<Behaviour_CloseLoadScreen>()
        .End()
        .Build();
}

}  // namespace game
