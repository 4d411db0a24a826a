/*
 * Builds the trees that lead into a fight and out of it again. The enter tree prepares the
 * platform session, the scene, the simulation and the HUD in a fixed order, with choices that
 * depend on which parts of the config are set: a server setup, a replay or a multiplayer client.
 * The exit tree takes the same things down while the last picture stays on screen. Camera
 * rendering and the depth panel are switched in pairs across these steps, so a step that is moved
 * or removed needs its counterpart changed too.
 */
#include "game/states/GameStateGameplay.h"

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadSteps.h"
#include "game/downloads/FightDownloads.h"
#include "game/flow/SceneAddresses.h"
#include "game/steps/fight/CrashReportSteps.h"
#include "game/steps/fight/HudSteps.h"
#include "game/steps/fight/OnlineSteps.h"
#include "game/steps/fight/PerfMonitorSteps.h"
#include "game/steps/fight/ReplaySteps.h"
#include "game/steps/fight/ShaderPrewarmSteps.h"
#include "game/steps/flow/LoadTimeSteps.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"
#include "game/steps/flow/SceneSteps.h"
#include "game/steps/flow/ScreenSteps.h"
#include "game/steps/flow/UtilitySteps.h"
#include "platform/core/Root.h"
#include "simulation/session/Relay.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
BehaviourNodePtr GameStateGameplay::BuildEnterTree(GameStateContext&) {
    const auto config = ConfigAs<GameplayGameStateConfig>();
    if (!config) throw base::InvalidOperationError("The fight has no config");
    const auto mode = config->AdditiveLoad ? LoadSceneMode::Additive : LoadSceneMode::Single;
    // This is only logged: the tree is still built, and the multiplayer start below still gets the
    // client.
    if (config->Client && !config->Client->CurrentRoom()) {
        engine::Log::Error("Ferrox.Realtime Client not in a room");
    }
    // Start the download now, so that it runs while the old state is being left.
    const auto download = config->Setup ? FightDownloads::DownloadFight(*config->Setup)
                                        : FightDownloads::DownloadFight();
    const auto stopwatch = std::make_shared<base::Stopwatch>();
    // Kept under its own name even when logIn is replaced below, because the telemetry step reads
    // its InteractiveTime in both cases.
    const auto login = std::make_shared<Behaviour_LoginZEK>(config->Authenticator, true);
    BehaviourNodePtr logIn = login;
    // A fight that the server has set up belongs to the current session, so don't log in again.
    if (config->Setup) logIn = BehaviourTreeBuilder().Do("keep_session", [] {}).Build();
    // The first match wins: a replay is started as a replay even if the config also has a client,
    // and a fight with neither runs locally. Only the local start is told whether this is
    // training.
    BehaviourNodePtr start;
    if (config->ReplayConfig) {
        start = std::make_shared<Behaviour_InitLattixReplay>(*config->ReplayConfig);
    } else if (config->Client) {
        start = std::make_shared<Behaviour_InitLattixMultiplayer>(config->Fight, config->Client);
    } else {
        start = std::make_shared<Behaviour_InitLattixLocal>(config->Fight, config->IsTraining);
    }

    // The empty scene comes first so that unused assets are unloaded and memory is collected
    // before the arena is loaded. The simulation is started only after the arena scene has been
    // requested, and the crash report step follows it because it looks up assets through the
    // fight's runner. Rendering stays suspended until the fighters are ready. The stopwatch stops
    // before the wait for other players, so their delay isn't counted. Time spent interacting with
    // the login is subtracted: 20 seconds in total with 8 at the login are reported as 12.
    return BehaviourTreeBuilder()
        .Sequence("enter_gameplay")
        .Add<Behaviour_StartStopwatch>(stopwatch, "enter_gameplay")
        .Add<Behaviour_BeginShaderPrewarm>()
        .Sequence("loadAndInit")
        .Add<Behaviour_LoadScreen>(download)
        .Add<Behaviour_SetLattixFESimPaused>(true)
        .Sequence("ZEK")
        .Add<Behaviour_SetupZEK>(config->ZekConfig)
        .Add(logIn)
        .Add<Behaviour_ZEKToLattix>()
        .End()
        .Sequence("load")
        .Add<Behaviour_SetRendererWorldSubStateId>(render::MxRendererWorldSubStateId::FightPreStart)
        .Add<Behaviour_SuspendCameraRendering>()
        .Add<Behaviour_LoadAddressableScene>(SceneAddresses::Empty, mode)
        .Add<Behaviour_UnloadUnusedAssets>()
        .Add<Behaviour_GCCollect>("gameplay_load")
        .Add<Behaviour_InitHud>(config->Setup, config->ReplayConfig.has_value(), config->HideHud)
        .Add<Behaviour_LoadAddressableScene>(SceneAddresses::GetArenaAddress(config->Scene), mode)
        .Add<Behaviour_ToggleClearDepthPanel>(false)
        .End()
        .Sequence("init")
        .Add(start)
        .Add<Behaviour_WaitForMainScene>()
        .Add<Behaviour_LoadSubScenes>()
        .Add<Behaviour_PostLoadSetupHud>()
        .Add<Behaviour_InitCrashReportHandlers>(config->Fight, config->Client != nullptr)
        .Add<Behaviour_GCCollect>("gameplay_init")
        .End()
        .Add<Behaviour_StartDownload>("Home", downloads::DownloadPriority::Background,
                                      std::vector<std::string>{"DownloadHome"})
        .End()
        .Add<Behaviour_WaitForFightersReady>(config->Client)
        .Add<Behaviour_ResumeCameraRendering>()
        .Add<Behaviour_EndShaderPrewarm>()
        .Add<Behaviour_StopStopwatch>(stopwatch, "enter_gameplay")
        .Add<Behaviour_SendLoadTimeTelemetry>(
            "gameplay", [=] { return stopwatch->Elapsed() - login->InteractiveTime(); },
            config->Fight ? config->Fight->FightID : "")
        .Add<Behaviour_WaitForPlayers>(config->Client)
        .Add<Behaviour_StartFightPerfMonitor>()
        .Add<Behaviour_ClearScreens>()
        .End()
        .Build();
}

// Rendering is suspended before anything is removed, so the player doesn't see the scene fall
// apart. The simulation goes before the HUD, and unused assets are unloaded only after both, when
// their references are gone.
BehaviourNodePtr GameStateGameplay::BuildExitTree(GameStateContext&) {
    return BehaviourTreeBuilder()
        .Sequence("exit_gameplay")
        .Add<Behaviour_ReportShaderPrewarm>()
        .Add<Behaviour_SuspendCameraRendering>()  // keeps the last picture of the fight
        .Add<Behaviour_LoadScreen>()
        .Add<Behaviour_StopFightPerfMonitor>()
        .Add<Behaviour_UnloadSubScenes>()
        .Add<Behaviour_DeInitLattix>()
        .Add<Behaviour_DeInitHud>()
        .Add<Behaviour_ClearCrashReportHandlers>()
        .Add<Behaviour_UnloadUnusedAssets>()
        .Add<Behaviour_GCCollect>("exit_gameplay")
        .Add<Behaviour_ToggleClearDepthPanel>(true)
        .End()
        .Build();
}

// Runs the base class's handling first. The screen manager may already be gone, in which case
// there is no background to show.
void GameStateGameplay::OnStateExited() {
    GameState::OnStateExited();
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->SetRootBackgroundVisible(true);
    }
}

}  // namespace game
