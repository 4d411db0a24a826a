/*
 * Packs the recording of a fight together with the heroes of both teams, and writes the result as
 * JSON. The session and its frame are read on the calling thread. Only the finished file object
 * goes to the worker, which therefore never touches the running simulation.
 */
#include "game/fight/AutoReplaySaver.h"

#include "base/FieldsJson.h"
#include "base/Json.h"
#include "base/WorkerPool.h"
#include "engine/device/Log.h"
#include "game/fight/Replay.h"
#include "simulation/core/Frame.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/RuntimeConfig.h"

namespace game {

using simulation::RuntimePlayer;

std::shared_ptr<const TrovReplayFile> AutoReplaySaver::GenerateTrovReplayFile(
    const simulation::Session& fight) {
    const auto record = fight.CreateReplay();
    const simulation::Frame* const frame = fight.VerifiedFrame();
    if (!record || !frame) return nullptr;
    const auto file = std::make_shared<TrovReplayFile>();
    file->LattixReplay = std::move(*record);
    for (const auto [entity, link, team] :
         frame->Filter<simulation::PlayerLink, simulation::TeamComponent>()) {
        const auto* const player = frame->Context().RuntimePlayer<RuntimePlayer>(link.Player);
        // Links without a player's data are skipped, which leaves the fields of that side as they
        // were.
        if (!player) continue;
        // Team 1 is the left side, and any other number counts as right.
        const bool isLeft = team.TeamID == 1;
        (isLeft ? file->LeftMain : file->RightMain) = player->MainCharacter.CharacterPrototype.Id;
        (isLeft ? file->LeftBench : file->RightBench) =
            player->BenchCharacter.CharacterPrototype.Id;
    }
    return file;
}

base::Task<std::string> AutoReplaySaver::Save() {
    try {
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        const auto file = fight ? GenerateTrovReplayFile(*fight) : nullptr;
        if (!file) co_return "";
        // The lambda shares ownership of the file, so it stays alive until the worker is done. An
        // exception from the worker arrives at the `co_await` and is caught below.
        co_return co_await base::RunOnWorker([file] {
            return base::WriteJson(base::ToJson(*base::TypeOf<TrovReplayFile>, file.get()));
        });
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Problem Saving Replay");
    }
    co_return "";
}

}  // namespace game
