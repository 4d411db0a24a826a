/*
 * Builds the home screen's enter and exit trees. Entering prepares the language, the platform
 * session and the state's components before it loads the home scene and shows the menu, then holds
 * the load screen until the hero stage is ready or has taken too long. Only after that do the menu
 * simulation, kept links, notifications, toasts and tutorials start, so that they meet a finished
 * menu. The map cache lives from shortly before the menu is shown until the exit tree releases it.
 */
#include "game/states/GameStateHome.h"

#include "engagement/links/LinkRoutingManager.h"
#include "engine/audio/AudioEngine.h"
#include "engine/device/Log.h"
#include "game/downloads/FightDownloads.h"
#include "game/fight/LattixAssetLoader.h"
#include "game/flow/SceneAddresses.h"
#include "game/flow/SetupConfig.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "game/scenes/Home.h"
#include "game/scenes/HomeStage.h"
#include "game/steps/fight/SimulationSteps.h"
#include "game/steps/flow/LoadTimeSteps.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"
#include "game/steps/flow/SceneSteps.h"
#include "game/steps/flow/ScreenSteps.h"
#include "game/steps/flow/UtilitySteps.h"
#include "game/tutorials/TutorialSteps.h"
#include "game/wiring/ToastHandlers.h"

namespace game {

// Components are only registered here. The trees initialize and release them, which happens again
// on each visit to home.
GameStateHome::GameStateHome() : GameState(StateName) {
    AddComponent<FrontEndDirector>();
    AddComponent<FrontEndStageManager>();
}

BehaviourNodePtr GameStateHome::BuildEnterTree(GameStateContext&) {
    // Home can be entered without a config, so it makes a default one instead of throwing. The
    // config is read again below to pick up either.
    if (!ConfigAs<HomeConfig>()) {
        SetConfig(std::make_shared<HomeConfig>());
        engine::Log::Warning("GameStateHome config is not set, using default config");
    }
    const auto config = ConfigAs<HomeConfig>();
    // Dereferenced at once, so the language service must be registered before home is entered.
    auto& languages = *engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>();
    // Start the download now, so that it runs while the old state is being left.
    const auto download = FightDownloads::DownloadHome();
    const auto stopwatch = std::make_shared<base::Stopwatch>();
    // Shared between the tree, which runs it, and the telemetry at the end, which subtracts the
    // time the player spent on it.
    const auto login = std::make_shared<Behaviour_LoginZEK>(config->Authenticator, true);

    // The login precedes the components, and these precede the scene that shows them. The cache is
    // emplaced before the menu is shown, which also drops any earlier cache. Several steps capture
    // this, so the state must outlive its tree. The load time includes the wait for the stage but
    // not the login's interactive time: 12 seconds with 3 at the login are reported as 9.
    return BehaviourTreeBuilder()
        .Sequence("enter_home")
        .Do("stay_home_after_fights", [] { SetupConfig::BackToUIState.clear(); })
        .Add<Behaviour_StartStopwatch>(stopwatch, "enter_home")
        .Add<Behaviour_UnloadUnusedAssets>()
        .Add<Behaviour_GCCollect>("enter_home")
        .Add<Behaviour_LoadScreen>(download)
        .Add<Behaviour_LoadBuildInfo>()
        .Sequence("language_selection")
        .Add<Behaviour_SelectLanguage>(languages, config->ZekConfig, true)
        .End()
        .Sequence("ZEK")
        .Add<Behaviour_SetupZEK>(config->ZekConfig)
        .Add(login)
        .End()
        .Do("init_components", [this](auto& context) { return InitializeComponents(context); })
        .Add<Behaviour_SetRendererWorldSubStateId>(render::MxRendererWorldSubStateId::FrontEnd)
        .Add<Behaviour_SuspendCameraRendering>()
        .Add<Behaviour_LoadAddressableScene>(SceneAddresses::Home)
        .Add<Behavior_InitLattixAssetLoader>()
        .Add<Behaviour_InitFrontEndScriptingManager>()
        .Do("init_home_cache", [this] { _mapCache.emplace(); })
        .Add<Behaviour_ShowHomeMenu>()
        .Add<Behaviour_UpdateLoadStep>("ID_COMMON_BOOT_BASE_LOAD_COMPLETE")
        .Do("wait_for_stage",
            [waiting = std::make_shared<base::Stopwatch>()](GameStateContext&) {
                // Don't delay the menu for long if the hero isn't ready yet.
                waiting->Start();
                // Null until the stage exists, which counts as not ready.
                const auto* const shown = HomeStage::Instance();
                // The stopwatch is shared by all updates of this step, and the limit works only
                // because a repeated Start doesn't reset it. A stage that is ready after 2 seconds
                // ends the wait then. One that never is ends it at the first update after more
                // than 5 seconds.
                const bool isLate = waiting->Elapsed() > std::chrono::seconds(5);
                return isLate || (shown && shown->IsReady()) ? BehaviourStatus::Succeeded
                                                             : BehaviourStatus::Running;
            })
        .Add<Behaviour_GCCollect>("home_loaded")
        .Add<Behaviour_ResumeCameraRendering>()
        .Add<Behaviour_CloseLoadScreen>()
        // Resume the simulation of the menus only now, when the elements that its scripts wait for
        // exist again.
        .Add<Behaviour_SetLattixFESimPaused>(false)
        .Do("follow_kept_link", [] { engagement::LinkRoutingManager::Instance().ProcessKept(); })
        .Do("follow_notifications",
            [] {
                if (auto* const home = Home::Instance()) home->FollowNotifications();
            })
        .Do("show_toasts", StartToasts)
        .Add<Behaviour_InitGameTutorialsManager>(config->TutorialConfig)
        .Add<Behaviour_StopStopwatch>(stopwatch, "enter_home")
        .Add<Behaviour_SendLoadTimeTelemetry>(
            "home", [=] { return stopwatch->Elapsed() - login->InteractiveTime(); })
        .End()
        .Build();
}

// Suspends rendering first, so that the steps below can take things away unseen. Toasts end before
// the cache and the components are released, and the audio is stopped last. No load screen is
// shown here; that is left to the state that follows.
BehaviourNodePtr GameStateHome::BuildExitTree(GameStateContext&) {
    return BehaviourTreeBuilder()
        .Sequence("exit_home")
        .Add<Behaviour_SuspendCameraRendering>()  // keeps the last picture of the stage
        .Do("silence_toasts", EndToasts)
        .Do("release_home_cache", [this] { _mapCache.reset(); })
        .Do("unload_components", [this](auto& context) { return UnInitializeComponents(context); })
        .Do("audio",
            [] {
                // Both loops are stopped by name, so these must match the events that play in the
                // menu.
                for (const char* const event :
                     {"event:/Amb/Ambiance_HomeMenu", "event:/Music/Music_Menu"}) {
                    engine::AudioEngine::StopAudioEvent(event);
                }
            })
        .End()
        .Build();
}

}  // namespace game
