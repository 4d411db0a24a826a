/*
 * Surrounds the loading of a fight with a shader prewarm run: one step begins it, one draws over
 * as many updates as the routine needs, and one ends it. The steps share no members. They are
 * linked by the static functions of `MxShaderPrewarmRun`, so the tree has to run them in this
 * order. Their work goes through `Try`, which turns a standard exception into a log entry.
 */
#include "game/steps/fight/ShaderPrewarmSteps.h"

#include "engine/Application.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "fight/timelines/TimelineController.h"
#include "fight/timelines/TimelineRuntimeManager.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualMap.h"
#include "render/prewarm/MxShaderPrewarmRun.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"
#include "ui/core/utils/UIVFXController.h"

namespace game {
namespace {

class ShaderPrewarmViolationException : public base::Exception {
public:
    using Exception::Exception;
};

void ReportNonFatal(const std::string& message) {
    engine::CrashReporter::Current().RecordException(
        std::make_exception_ptr(ShaderPrewarmViolationException(message)));
}

// Passed to the prewarm run as a condition. Without a map the answer is no, but a map without a
// scene controller counts as settled, since there is nothing to wait for.
bool ScenesSettled() {
    const fight::VisualMap* const map = fight::GameBehaviour::GetCurrentMap();
    if (!map) return false;
    const fight::SceneController* const scenes = map->SceneController();
    return !scenes || scenes->IsReady();
}

/// Returns the root nodes of effects that are inactive until they are needed: the pooled timeline
/// players, and the bubbles in the ability meters.
std::vector<engine::Node*> HiddenEffects() {
    std::vector<engine::Node*> roots;
    const auto* const manager = fight::TimelineRuntimeManager::Instance();
    // The null test comes first in the condition, so a missing manager ends the loop before it is
    // used.
    for (int i = 0; manager && i < manager->NumControllers(); ++i) {
        manager->GetControllerAt(i)->CollectPooledPlayerRoots(roots);
    }
    const auto* const interface = ui::UIVFXController::Instance();
    if (interface && interface->VenomParticlesMainLeft) {  // the others look the same
        roots.push_back(&interface->VenomParticlesMainLeft->SceneNode());
    }
    return roots;
}

/// Runs a step and logs its errors. A failure only causes short delays during the fight.
template <class Step>
void Try(const char* name, Step&& step) {
    try {
        step();
    } catch (const std::exception&) {
        engine::Log::Exception(std::current_exception(), name);
    }
}

}  // namespace

BehaviourStatus Behaviour_BeginShaderPrewarm::OnUpdate(GameStateContext&) {
    Try("Behaviour_BeginShaderPrewarm", [] {
        render::MxShaderPrewarmViolation::NonFatalReporter = ReportNonFatal;
        render::MxShaderPrewarmRun::Begin(engine::Application::Current().Graphics(),
                                          render::MxShaderPrewarmPhaseKind::Fight, ScenesSettled);
    });
    return BehaviourStatus::Succeeded;
}

BehaviourStatus Behaviour_EndShaderPrewarm::OnUpdate(GameStateContext&) {
    // Stays true if `Try` catches an error, so a failing run ends the step instead of being
    // repeated on the next update.
    bool isDone = true;
    Try("Behaviour_EndShaderPrewarm", [&] {
        // Created on the first update and kept in the member, so later updates continue the same
        // routine.
        if (!_run) _run = render::MxShaderPrewarmRun::Draw(HiddenEffects);
        isDone = _run->Step();
    });
    if (!isDone) return BehaviourStatus::Running;
    _run.reset();
    return BehaviourStatus::Succeeded;
}

void Behaviour_EndShaderPrewarm::OnTerminate(BehaviourStatus status) {
    TrovTimedBehaviour::OnTerminate(status);
    _run.reset();
}

void Behaviour_EndShaderPrewarm::OnReset(BehaviourStatus lastStatus) {
    TrovTimedBehaviour::OnReset(lastStatus);
    // Without this, a repeated step would continue the old routine instead of drawing anew.
    _run.reset();
}

BehaviourStatus Behaviour_ReportShaderPrewarm::OnUpdate(GameStateContext&) {
    Try("Behaviour_ReportShaderPrewarm", render::MxShaderPrewarmRun::End);
    return BehaviourStatus::Succeeded;
}

}  // namespace game
