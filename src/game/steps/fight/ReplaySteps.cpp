/*
 * Starts a fight simulation from a replay file. Settings, runtime config and player count come
 * from the record, and the characters to preload come from the file's four entries. The assets
 * have to be preloaded before `LoadViews`, which walks the views that the preloader has collected,
 * and the session starts last.
 */
#include "game/steps/fight/ReplaySteps.h"

#include "engine/device/Log.h"
#include "game/flow/GameStateContext.h"
#include "simulation/session/Runners.h"

namespace game {

Behaviour_InitLattixReplay::Behaviour_InitLattixReplay(ReplayConfig config)
    : Behaviour_InitLattixBase("Behaviour_InitLattixReplay", nullptr), _config(std::move(config)) {}

base::AnyTask Behaviour_InitLattixReplay::DoTask(GameStateContext& context) {
    return Start(_config, _preloader, context.CurrentState());
}

base::Task<> Behaviour_InitLattixReplay::Start(ReplayConfig config, PreloaderPtr preloader,
                                               GameState& state) {
    // The result is dropped. The call makes the step fail early, because it throws if the scene
    // has no map data.
    MapOfScene();
    const auto file = TrovReplayFile::Load(config.ReplayFilePath);
    engine::Log::Information("### Starting lattix in local replay mode ###");

    const ContentPtr content = co_await SimulationContent::Load();
    // This pointer shares ownership of `file` but points at a member inside it, so the whole file
    // stays in memory while the session arguments hold the record.
    const std::shared_ptr<const simulation::ReplayRecord> record(file, &file->LattixReplay);
    simulation::SessionArguments arguments = SimulationContent::ArgumentsFor(content, FIGHT_RUNNER);
    arguments.Mode = simulation::SessionMode::Replay;
    arguments.RuntimeConfig = record->ReadRuntimeConfig(content->Rules);
    arguments.Settings = record->SessionSettings;
    arguments.PlayerCount = record->SessionSettings.PlayerCount;
    arguments.Replay = record;
    co_await PreloadConfig(preloader, content, arguments.RuntimeConfig->SimulationConfig.Id);
    co_await LattixAssetsPreloader::PreloadFromRootsAsync(
        preloader, content, {file->LeftMain, file->LeftBench, file->RightMain, file->RightBench},
        &LattixAssetsPreloader::Characters);
    co_await LoadViews(preloader, state);

    const auto session = simulation::Runners::Instance().Start(std::move(arguments));
    session->VerifyChecksums(record->Checksums);
}

}  // namespace game
