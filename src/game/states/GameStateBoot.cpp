/*
 * Builds the behaviour tree that takes the game from startup to its first real state. The boot
 * config is turned into a state name and then into a config for that name, both before the tree
 * exists, so the switch step carries values fixed at build time. The tree then sets up downloads
 * and assets, loads the boot scene, waits for dependencies, shows the logo and load screens, and
 * switches state. Three stopwatches shared between the steps time the boot, and the last step
 * copies their results into the context.
 */
#include "game/states/GameStateBoot.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ReadAsset.h"
#include "game/downloads/DownloadSteps.h"
#include "game/flow/Behaviour_SwitchState.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SceneAddresses.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateGameplayLogin.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "game/steps/flow/LoadTimeSteps.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/SceneSteps.h"
#include "game/steps/flow/ScreenSteps.h"
#include "game/steps/flow/UtilitySteps.h"

namespace game {
namespace {

/// Loads the assets of the home scene in advance, while the logo is shown and the player logs in.
/// Does nothing if some of them aren't on the device, because the player must first agree to the
/// download.
void PrepareHome(const GameStateContext& context) {
    const auto& assets = engine::AssetSystem::Current();
    for (const auto& scene : assets.Catalog().Locate(SceneAddresses::Home)) {
        for (const auto* const bundle : scene->Dependencies) {
            // Bundles that aren't remote never block the preload. The first remote one missing
            // from the cache ends the whole function, so no load is requested for a partly
            // downloaded home.
            if (bundle->IsRemote() && !assets.Cache().Contains(*bundle->Options)) return;
        }
    }
    // Nothing awaits this load, so the boot sequence goes on while it runs.
    base::FireAndForget(context.StateManager.GetState(GameStateHome::StateName)
                            .LoadAssetAsync<engine::NodeAsset>(SceneAddresses::Home));
}

}  // namespace

std::string GameStateBoot::GetModifiedFirstGameState(const GameConfig& config) {
    const std::string& name = config.FirstGameState;
    // Only the two gameplay names are open to correction; any other name is returned as
    // configured.
    if (name != GameStateGameplay::StateName && name != GameStateGameplayLogin::StateName)
        return name;
    // The gameplay type outranks the configured name. With Online, a configured GameStateGameplay
    // becomes GameStateGameplayLogin; with any other type, a configured GameStateGameplayLogin
    // becomes GameStateGameplay.
    return config.Gameplay.Type == GameplayConfig::ConfigType::Online
               ? GameStateGameplayLogin::StateName
               : GameStateGameplay::StateName;
}

GameStateConfigPtr GameStateBoot::BuildStateConfigFromGameConfig(const GameConfig& config,
                                                                 const std::string& stateName) {
    if (stateName == GameStateGameplayLogin::StateName) {
        return GameStateGameplayLogin::ConfigFor(config);
    }
    if (stateName == GameStateGameplay::StateName) {
        return FightConfigFor(config.Gameplay);
    }
    // Every name other than the two gameplay ones gets the login config, so a first state that
    // expects a different config type needs its own branch above.
    return std::make_shared<LoginGameStateConfig>(
        std::make_shared<platform::Config>(config.ZEK.ToZekSDKConfig()), config.ZEK.Authenticator,
        GameStateTutorialConfig{config.Debug.JumpToTutorial, config.Debug.SkipTutorials});
}

BehaviourNodePtr GameStateBoot::BuildEnterTree(GameStateContext&) {
    const auto config = ConfigAs<BootConfig>();
    if (!config) throw base::InvalidOperationError("The boot has no config");
    // The corrected name must be used for both the config and the switch, since the config type is
    // chosen by name.
    const std::string nextState = GetModifiedFirstGameState(*config->Config);
    const auto nextConfig = BuildStateConfigFromGameConfig(*config->Config, nextState);
    // Held by shared pointer because the steps use the stopwatches after this function has
    // returned.
    const auto boot = std::make_shared<base::Stopwatch>();
    const auto dependencies = std::make_shared<base::Stopwatch>();
    const auto residency = std::make_shared<base::Stopwatch>();

    return BehaviourTreeBuilder()
        .Sequence("enter_boot")
        .Add<Behaviour_StartStopwatch>(boot, "enter_boot")
        .Add<Behaviour_InitializeDownloads>()
        .Add<Behaviour_GenericAsync>(
            [] { return engine::AddressableManager::Instance().EnsureInitializationStarted(); })
        .Add<Behaviour_LoadScene>("boot")
        .Add<Behaviour_StartStopwatch>(dependencies, "wait_for_boot_dependencies")
        .Add<Behaviour_WaitForBootDependencies>()
        .Add<Behaviour_StopStopwatch>(dependencies, "wait_for_boot_dependencies")
        .Add<Behaviour_SetupUIGlobals>()
        .Add<Behaviour_InitOperators>()
        .Do("prepare_home",
            [leadsHome = nextState == GameStateLaunch::StateName ||
                         nextState == GameStateHome::StateName](GameStateContext& context) {
                // Other first states skip the preload but still report success, so the sequence
                // continues either way.
                if (leadsHome) PrepareHome(context);
                return BehaviourStatus::Succeeded;
            })
        .Add<Behaviour_LogoScreen>()
        .Add<Behaviour_LoadScreen>()
        .Add<Behaviour_StartStopwatch>(residency, "wait_for_ui_material_residency")
        .Add<Behaviour_WaitForUiMaterialResidency>()
        .Add<Behaviour_StopStopwatch>(residency, "wait_for_ui_material_residency")
        .Add<Behaviour_SwitchState>(nextState, nextConfig)
        .Add<Behaviour_StartDownload>("Boot", downloads::DownloadPriority::Background,
                                      std::vector<std::string>{"DownloadShaders"})
        .Add<Behaviour_CloseLoadScreen>()
        .Add<Behaviour_StopStopwatch>(boot, "enter_boot")
        .Do("SetBootLoadTime",
            [=](GameStateContext& context) {
                // Read when the step runs, after all three stopwatches have stopped. The boot time
                // includes the other two waits, as its stopwatch starts before them and stops
                // after them, so the three values must not be added up.
                context.BootLoadTime = boot->Elapsed();
                context.WaitForBootDependenciesLoadTime = dependencies->Elapsed();
                context.WaitForUiMaterialResidencyLoadTime = residency->Elapsed();
                return BehaviourStatus::Succeeded;
            })
        .End()
        .Build();
}

}  // namespace game
