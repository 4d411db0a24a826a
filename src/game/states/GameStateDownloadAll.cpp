/*
 * Builds the enter tree that shows a load screen while all content downloads, then hands this
 * state's own config on to home. The download is requested while the tree is being built and
 * passed to the load screen step, so the steps after it in the sequence wait until that one has
 * succeeded.
 */
#include "game/states/GameStateDownloadAll.h"

#include "engine/device/Log.h"
#include "game/downloads/FightDownloads.h"
#include "game/flow/Behaviour_SwitchState.h"
#include "game/states/GameStateHome.h"
#include "game/steps/flow/LoadTimeSteps.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/UtilitySteps.h"

namespace game {

BehaviourNodePtr GameStateDownloadAll::BuildEnterTree(GameStateContext&) {
    if (!ConfigAs<DownloadAllConfig>()) {
        SetConfig(std::make_shared<DownloadAllConfig>());
        engine::Log::Warning("GameStateDownloadAll config is not set, using default config");
    }
    // Read again, because the branch above may just have replaced it. Home receives this same
    // object.
    const auto config = ConfigAs<DownloadAllConfig>();
    const auto download = FightDownloads::DownloadAll();
    const auto stopwatch = std::make_shared<base::Stopwatch>();

    return BehaviourTreeBuilder()
        .Sequence("enter_download_all")
        .Add<Behaviour_StartStopwatch>(stopwatch, "enter_download_all")
        .Add<Behaviour_LoadScreen>(download)
        .Add<Behaviour_UpdateLoadStep>("ID_DOWNLOAD_BOOT_BASE_COMPLETE")
        .Add<Behaviour_StopStopwatch>(stopwatch, "enter_download_all")
        .Add<Behaviour_SendLoadTimeTelemetry>("download_all", [=] { return stopwatch->Elapsed(); })
        .Add<Behaviour_SwitchState>(GameStateHome::StateName, config)
        .End()
        .Build();
}

}  // namespace game
