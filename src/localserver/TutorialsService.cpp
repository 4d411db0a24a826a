/*
 * Tracks how far each player has come in tutorials, which consist of stages with steps. A run is
 * created by `Begin` in the saved list of active tutorials, and `MoveTo` is the one place that
 * changes its position, tells the client and moves a finished run to the completed list. Starting,
 * progressing, failing and the debug calls differ only in the position that they pass to it.
 * `Reset` removes a tutorial from both lists. References to a run point into the saved list, so
 * they mustn't be used after the run has been erased.
 */
#include "localserver/TutorialsService.h"

#include <algorithm>
#include <set>

#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/services/tutorials/common/v1/errors.pb.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/services/tutorials/diagnostic/errors.pb.h"
#include "pursuits/services/tutorials/diagnostic/tutorials.methods.h"
#include "pursuits/services/tutorials/game/v1/tutorials.methods.h"

namespace localserver {

using namespace pursuits::services::tutorials::common::v1;
using namespace pursuits::services::tutorials::diagnostic;
using namespace pursuits::services::tutorials::game::v1;

namespace {

/// The tutorials that a player has completed and is playing.
using Saved = GetTutorialStateResponse;

// Builds the id under which a variant is stored in the assets: "intro" and "short" give
// "tutorials/intro/short".
std::string FullIDOf(const std::string& tutorialID, const std::string& variant) {
    return "tutorials/" + tutorialID + "/" + variant;
}

// Removes all runs of the tutorial, whatever their variant, and does nothing if there are none.
// The id mustn't refer to a string inside the list, because the elements move during the removal.
void Erase(google::protobuf::RepeatedPtrField<TutorialProgress>& runs,
           const std::string& tutorialID) {
    runs.erase(std::remove_if(runs.begin(), runs.end(),
                              [&](const auto& run) { return run.tutorial_i_d() == tutorialID; }),
               runs.end());
}

}  // namespace

TutorialsService::TutorialsService(Server& server)
    : _server(server), _assets(server.Get<AssetsService>()) {
    server.Handle(TutorialsServiceMethods::GetTutorialState,
                  [](const auto&, Player& player) { return player.State<Saved>(); });
    server.Handle(
        TutorialsServiceMethods::StartTutorial,
        [this](const StartTutorialRequest& request, Player& player) {
            const std::string& id = request.tutorial_asset_i_d();
            // This only builds the error, and the callers throw it. The details carry the full id
            // from the request, also when no tutorial was found.
            const auto refuse = [&](const std::string& reason) {
                StartTutorialError details;
                details.mutable_tutorial_asset_i_d()->set_full_asset_i_d(id);
                return Error(grpc::FAILED_PRECONDITION, reason + ": " + id).With(details);
            };
            const auto tutorial = _assets.Find<Tutorial>(id);
            if (!tutorial) throw refuse("there is no such tutorial");
            // Runs are saved under this short id, while the request contains the full one.
            const std::string& name = tutorial->i_d();
            const auto& completed = player.State<Saved>().completed_tutorials();
            // This check is needed because `Begin` would silently replace the run in progress.
            if (RunOf(player, name)) throw refuse("the tutorial is in progress");
            if (!tutorial->repeatable() &&
                std::ranges::find(completed, name, &Progress::tutorial_i_d) != completed.end()) {
                throw refuse("the tutorial is completed");
            }
            // The variant is what follows the last slash of the full id, such as "short" in
            // "tutorials/intro/short". `MoveTo` puts the id together again from the two parts in
            // order to find the tutorial.
            StartTutorialResponse reply;
            *reply.mutable_started_tutorial() =
                MoveTo(player, Begin(player, name, id.substr(id.rfind('/') + 1)), 0, 0);
            return reply;
        });
    server.Handle(TutorialsServiceMethods::ProgressTutorial,
                  [this](const ProgressTutorialRequest& request, Player& player) {
                      Progress* const run = RunOf(player, request.tutorial_i_d());
                      if (!run) {
                          ProgressTutorialError details;
                          details.set_tutorial_i_d(request.tutorial_i_d());
                          throw Error(grpc::FAILED_PRECONDITION, "the tutorial isn't in progress")
                              .With(details);
                      }
                      // Going one step further may point past the end of the stage. `MoveTo` turns
                      // that into the next stage or the end of the tutorial.
                      ProgressTutorialResponse reply;
                      *reply.add_progress_tutorial_step_results()->mutable_progressed_tutorial() =
                          MoveTo(player, *run, run->stage_idx(), run->step_idx() + 1);
                      return reply;
                  });
    server.Handle(TutorialsServiceMethods::FailTutorial, [this](const FailTutorialRequest& request,
                                                                Player& player) {
        Progress* const run = RunOf(player, request.tutorial_i_d());
        if (!run) {
            FailTutorialError details;
            details.set_tutorial_i_d(request.tutorial_i_d());
            throw Error(grpc::FAILED_PRECONDITION, "the tutorial isn't in progress").With(details);
        }
        // The attempt is counted before the move, since `MoveTo` sets the number back to 1 if the
        // stage changes. Failing the second attempt at a stage therefore starts the third, but a
        // forced return from a later stage to the start begins with 1.
        run->set_stage_attempt_num(run->stage_attempt_num() + 1);
        FailTutorialResponse reply;
        *reply.mutable_failed_tutorial() =
            MoveTo(player, *run, request.force_reset_to_tutorial_start() ? 0 : run->stage_idx(), 0);
        return reply;
    });
    HandleDebug();
}

void TutorialsService::HandleDebug() {
    // Both parts of the id must match an asset, so an unknown variant of a known tutorial is
    // refused, too. The handlers copy this function, because they are called after this method has
    // returned.
    const auto mustFind = [this](const auto& request, const char* api) {
        if (Find(request.tutorial_i_d(), request.variant())) return;
        DebugTutorialAPIError details;
        details.mutable_tutorial_asset_i_d()->set_tutorial_i_d(request.tutorial_i_d());
        details.mutable_tutorial_asset_i_d()->set_variant(request.variant());
        details.set_debug_a_p_i(api);
        throw Error(grpc::NOT_FOUND, "there is no such tutorial").With(details);
    };
    _server.Handle(DebugTutorialsServiceMethods::DebugResetAllTutorials,
                   [this](const auto&, Player& player) {
                       // The ids are collected first because `Reset` erases from the lists that
                       // are read here. The set also makes sure that a tutorial in both lists is
                       // reset, and reported to the client, only once.
                       std::set<std::string> all;
                       for (const auto& run : player.State<Saved>().active_tutorials()) {
                           all.insert(run.tutorial_i_d());
                       }
                       for (const auto& run : player.State<Saved>().completed_tutorials()) {
                           all.insert(run.tutorial_i_d());
                       }
                       for (const std::string& id : all) Reset(player, id);
                       return DebugResetAllTutorialsResponse();
                   });
    _server.Handle(DebugTutorialsServiceMethods::DebugResetTutorial,
                   [this, mustFind](const DebugResetTutorialRequest& request, Player& player) {
                       mustFind(request, "DebugResetTutorial");
                       Reset(player, request.tutorial_i_d());
                       return DebugResetTutorialResponse();
                   });
    _server.Handle(
        DebugTutorialsServiceMethods::DebugSetTutorialProgressToStep,
        [this, mustFind](const DebugSetTutorialProgressToStepRequest& request, Player& player) {
            mustFind(request, "DebugSetTutorialProgressToStep");
            // A new run replaces any active one, and neither completion nor `repeatable` is
            // checked. Step 5 of a stage with 5 steps is past its end and becomes step 0 of the
            // next stage.
            MoveTo(player, Begin(player, request.tutorial_i_d(), request.variant()),
                   request.stage_idx(), request.step_idx());
            return DebugSetTutorialProgressToStepResponse();
        });
    _server.Handle(DebugTutorialsServiceMethods::DebugCompleteTutorial,
                   [this, mustFind](const DebugCompleteTutorialRequest& request, Player& player) {
                       mustFind(request, "DebugCompleteTutorial");
                       // The result can be dereferenced because `mustFind` has just made the same
                       // lookup.
                       const auto tutorial = Find(request.tutorial_i_d(), request.variant());
                       // The number of stages is one more than the last index, so `MoveTo`
                       // completes the run at once.
                       MoveTo(player, Begin(player, request.tutorial_i_d(), request.variant()),
                              static_cast<uint32_t>(tutorial->stages_size()), 0);
                       return DebugCompleteTutorialResponse();
                   });
}

std::shared_ptr<const TutorialsService::Tutorial> TutorialsService::Find(
    const std::string& tutorialID, const std::string& variant) const {
    return _assets.Find<Tutorial>(FullIDOf(tutorialID, variant));
}

// Returns a pointer into the saved list, so that callers can change the run in place, or null if
// the tutorial isn't active.
TutorialsService::Progress* TutorialsService::RunOf(Player& player, const std::string& tutorialID) {
    auto& runs = *player.State<Saved>().mutable_active_tutorials();
    const auto found = std::ranges::find(runs, tutorialID, &Progress::tutorial_i_d);
    return found == runs.end() ? nullptr : &*found;
}

// Replaces an active run of the same tutorial but keeps a completed one, which `MoveTo` removes
// once the new run is completed. The new run has no state or position yet, so the callers pass it
// to `MoveTo` right away.
TutorialsService::Progress& TutorialsService::Begin(Player& player, const std::string& tutorialID,
                                                    const std::string& variant) {
    Saved& saved = player.State<Saved>();
    uint32_t last = 0;
    // The highest number is searched in both lists before the old run is erased. If the completed
    // run was number 2, the new one is number 3, and a tutorial without saved runs begins with 1.
    for (const auto* const runs : {&saved.active_tutorials(), &saved.completed_tutorials()}) {
        for (const Progress& run : *runs) {
            if (run.tutorial_i_d() == tutorialID) last = std::max(last, run.instance_i_d());
        }
    }
    Erase(*saved.mutable_active_tutorials(), tutorialID);
    Progress& run = *saved.add_active_tutorials();
    auto& id = *run.mutable_tutorial_asset_i_d();
    id.set_tutorial_i_d(tutorialID);
    id.set_variant(variant);
    id.set_full_asset_i_d(FullIDOf(tutorialID, variant));
    run.set_tutorial_i_d(tutorialID);
    run.set_instance_i_d(last + 1);
    run.set_stage_attempt_num(1);
    run.set_step_attempt_num(1);
    return run;
}

// Returns a copy of the run, which stays valid when the run itself is erased on completion.
TutorialsService::Progress TutorialsService::MoveTo(Player& player, Progress& run,
                                                    uint32_t stageIdx, uint32_t stepIdx) {
    const auto tutorial = Find(run.tutorial_i_d(), run.tutorial_asset_i_d().variant());
    // A tutorial that can't be found has no stages, so its run is completed instead of getting
    // stuck. `stepsOf` isn't called then.
    const auto stages = static_cast<uint32_t>(tutorial ? tutorial->stages_size() : 0);
    const auto stepsOf = [&](uint32_t stage) {
        return static_cast<uint32_t>(tutorial->stages(static_cast<int>(stage)).steps_size());
    };
    // Carries a step past the end over to the next stage and skips stages without steps. If the
    // stages have 2, 0 and 1 steps, stage 0 with step 2 becomes stage 1 with step 0 and then stage
    // 2 with step 0. One step further is stage 3, which means completed.
    while (stageIdx < stages && stepIdx >= stepsOf(stageIdx)) {
        ++stageIdx;
        stepIdx = 0;
    }
    // This compares with the old position, so it must come before the new stage is stored.
    if (run.stage_idx() != stageIdx) run.set_stage_attempt_num(1);
    run.set_stage_idx(stageIdx);
    run.set_step_idx(stepIdx);
    *run.mutable_step_start_time() = base::ToTimestamp(_server.Now());
    // After the loop, a valid stage also has a valid step, so both can be looked up.
    if (stageIdx < stages) {
        const auto& stage = tutorial->stages(static_cast<int>(stageIdx));
        run.set_stage_i_d(stage.i_d());
        run.set_step_i_d(stage.steps(static_cast<int>(stepIdx)).i_d());
        run.set_state(TUTORIAL_STATE_IN_PROGRESS);
        player.Push(run);
        return run;
    }
    // The stage index now equals the number of stages, or more if a debug call asked for more. The
    // ids of the stage and step are left as they were.
    run.set_state(TUTORIAL_STATE_COMPLETED);
    player.Push(run);
    Saved& saved = player.State<Saved>();
    // The copy is needed because `run` is an element of the list that is erased next, and so is
    // the id passed to `Erase`. An older completed run is erased as well, which leaves one entry
    // for each tutorial.
    const Progress completed = run;
    Erase(*saved.mutable_active_tutorials(), completed.tutorial_i_d());
    Erase(*saved.mutable_completed_tutorials(), completed.tutorial_i_d());
    *saved.add_completed_tutorials() = completed;
    return completed;
}

// After this, `Begin` finds no earlier run and counts from 1 again.
void TutorialsService::Reset(Player& player, const std::string& tutorialID) {
    Saved& saved = player.State<Saved>();
    Erase(*saved.mutable_active_tutorials(), tutorialID);
    Erase(*saved.mutable_completed_tutorials(), tutorialID);
    // The client is told even if nothing was saved. The message has just the id and the state,
    // since there is no run left to describe.
    Progress push;
    push.set_tutorial_i_d(tutorialID);
    push.set_state(TUTORIAL_STATE_NOT_STARTED);
    player.Push(push);
}

}  // namespace localserver
