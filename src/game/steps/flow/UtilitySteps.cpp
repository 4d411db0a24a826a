/*
 * Provides small steps for booting and for changes of state: they publish texts, wait for
 * services, install the handler for unhandled errors, trim memory and wrap tasks. Steps that wait
 * are polled through OnUpdate and return Running until their condition holds. The others do their
 * work at once or hand a task to the asynchronous base class.
 */
#include "game/steps/flow/UtilitySteps.h"

#include <malloc.h>

#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "engine/core/GameServices.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "game/flow/GameStateContext.h"
#include "game/operators/ErrorOperator.h"
#include "game/operators/UIMessageOperator.h"
#include "game/scenes/Launch.h"
#include "game/services/BootDependencies.h"
#include "game/services/BootServices.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using enum BehaviourStatus;

namespace {

/// Shows an unhandled error to the player, unless a dialog is already open.
base::Task<> TellOfUnhandled(std::exception_ptr error) {
    // The switch comes first, so that the screens are read and the dialog is opened on the main
    // thread, wherever the error arose.
    co_await base::SwitchToMainThread();
    const auto* const screens = ui::ScreenManager::Instance();
    // Without screens, or with a confirmation on top, the error isn't shown. It is in the log by
    // then, because the handler writes it before starting this task.
    if (screens && screens->TopOfOverlayStackID() != "ModalConfirmation") {
        co_await ErrorOperator::Instance().Process(error);
    }
}

}  // namespace

Behaviour_UpdateLoadStep::Behaviour_UpdateLoadStep(std::string loadStep)
    : TrovTimedBehaviour("Behaviour_UpdateLoadStep"), _loadStep(std::move(loadStep)) {}

void Behaviour_UpdateLoadStep::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    context.LoadingStepSubject.OnNext(_loadStep);
}

BehaviourStatus Behaviour_WaitForBootDependencies::OnUpdate(GameStateContext&) {
    // The object is searched for until it is found and then kept. If it isn't in the world, the
    // step fails at once instead of waiting for it.
    if (!_dependencies) _dependencies = engine::World::Current().Find<BootDependencies>();
    if (!_dependencies) {
        engine::Log::Error("Failed to find BootDependencies in scene!");
        return Failed;
    }
    return _dependencies->AreDependenciesLoaded() ? Succeeded : Running;
}

BehaviourStatus Behaviour_WaitForUiMaterialResidency::OnUpdate(GameStateContext&) {
    // A missing service is treated like one that is still loading, so it delays the boot until the
    // timeout but doesn't stop it.
    const auto* service = engine::ServiceLocator::Resolve<UiMaterialResidencyService>();
    if (service && service->IsResident()) return Succeeded;
    const double now = engine::Time().realtime;
    // A negative value means that the clock hasn't started. If it starts at 5.0 s, the step still
    // waits at 35.0 s and gives up on the first update after that.
    if (_startTime < 0) _startTime = now;
    if (now - _startTime <= TimeoutSeconds) return Running;
    engine::Log::Warning(
        "[UiResidency] Residency load did not complete within 30s; the boot goes on. The "
        "interface's materials may look wrong until it does.");
    return Succeeded;
}

BehaviourStatus Behaviour_InitOperators::OnUpdate(GameStateContext&) {
    // Called for its side effect: the first access creates the operator.
    UIMessageOperator::Instance();
    base::SetUnhandledHandler([](const std::exception_ptr& error, std::string_view where) {
        engine::Log::Exception(error, where);
        base::FireAndForget(TellOfUnhandled(error));
    });
    return Succeeded;
}

Behaviour_GCCollect::Behaviour_GCCollect(std::string site)
    : TrovTimedBehaviour("Behaviour_GCCollect"), _site(std::move(site)) {}

void Behaviour_GCCollect::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    auto& reporter = engine::CrashReporter::Current();
    reporter.SetCustomKey(CrashReportKeys::GCSite, _site);
    // The phase is set before and after the call, so a report with "collect1" means that the crash
    // came before the trimming was finished.
    reporter.SetCustomKey(CrashReportKeys::GCPhase, "collect1");
    malloc_trim(0);  // returns the memory of the previous state to the system
    reporter.SetCustomKey(CrashReportKeys::GCPhase, "done");
}

base::AnyTask Behaviour_LoadBuildInfo::DoTask(GameStateContext&) {
    return Launch::PublishBuildInfo();
}

// Stores the function without calling it. The task starts when the step runs, not when the step is
// constructed.
Behaviour_GenericAsync::Behaviour_GenericAsync(std::function<base::AnyTask()> taskFactory)
    : TrovAsyncBehaviour("Behaviour_GenericAsync"), _taskFactory(std::move(taskFactory)) {}

Behaviour_Delay::Behaviour_Delay(base::Ticks delay)
    : TrovAsyncBehaviour("Behaviour_Delay"), _delay(delay) {}

}  // namespace game
