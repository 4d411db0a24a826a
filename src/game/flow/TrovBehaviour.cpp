/*
 * Implements the hooks that steps of the flow share: announcing the step on start, timing it and
 * sending the duration when it ends. The asynchronous variant starts its task in `OnInitialize`,
 * polls it in `OnUpdate` and sends telemetry in `OnTerminate`. Both timed variants send it
 * whatever the final status is.
 */
#include "game/flow/TrovBehaviour.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "game/diagnostics/LoadTimeTelemetry.h"
#include "game/flow/GameStateContext.h"

namespace game {
namespace {

// The type of a stored exception can be examined only by rethrowing it. `error` must not be null,
// which `OnUpdate` checks first.
bool IsCancelled(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const base::CancelledError&) {
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace

TrovBehaviour::TrovBehaviour(std::string name, std::string localizedStepName)
    : BehaviourNode(std::move(name)), _localizedStepName(std::move(localizedStepName)) {}

std::string TrovBehaviour::TelemetryName() const {
    const std::string name = base::ReplaceAll(Name(), "Behaviour_", "");
    std::string result;
    for (size_t i = 0; i < name.size(); ++i) {
        const auto isUpper = [](char c) { return c >= 'A' && c <= 'Z'; };
        const auto isLower = [](char c) { return c >= 'a' && c <= 'z'; };
        // A word starts only where a capital follows a small letter. "LoadScreen" becomes
        // "load_screen", but a run of capitals isn't split: "LoadHTTPData" becomes
        // "load_httpdata".
        if (i > 0 && isLower(name[i - 1]) && isUpper(name[i])) result += '_';
        result += name[i];
    }
    return base::ToLowerAscii(result);
}

void TrovBehaviour::OnInitialize(GameStateContext& context) {
    // The counter tells repeated runs of one step apart: the second run of Behaviour_LoadScreen is
    // reported as "Behaviour_LoadScreen #2".
    engine::CrashReporter::Current().SetCustomKey(
        CrashReportKeys::LoadStep, base::CompositeFormat("{0} #{1}", Name(), ++_initCount));
    // A step with an empty text sends nothing, so it doesn't replace the text of the step before.
    if (!_localizedStepName.empty()) context.LoadingStepSubject.OnNext(_localizedStepName);
}

void TrovTimedBehaviour::OnInitialize(GameStateContext& context) {
    TrovBehaviour::OnInitialize(context);
    _stopwatch.Start();
}

void TrovTimedBehaviour::OnTerminate(BehaviourStatus) {
    LoadTimeTelemetry::SendLoadTimeTelemetry(TelemetryName(), _stopwatch.Elapsed());
}

void TrovTimedBehaviour::OnReset(BehaviourStatus) { _stopwatch.Reset(); }

void TrovAsyncBehaviour::OnInitialize(GameStateContext& context) {
    TrovBehaviour::OnInitialize(context);
    // Started before `DoTask`, so that the work done before the task is returned counts too.
    _stopwatch.Restart();
    _task = DoTask(context);
}

BehaviourStatus TrovAsyncBehaviour::OnUpdate(GameStateContext&) {
    // An empty task skips the wait and has no error, so the step succeeds in its first update.
    if (_task && !_task.IsDone()) return BehaviourStatus::Running;
    _stopwatch.Stop();
    const std::exception_ptr error = _task ? _task.Error() : nullptr;
    if (error && !IsCancelled(error)) {
        engine::Log::Error(Name() + " task exception: " + base::MessageOf(error));
        return BehaviourStatus::Failed;
    }
    engine::Log::Information(
        Name() + ": time: " +
        std::to_string(
            std::chrono::duration_cast<std::chrono::milliseconds>(_stopwatch.Elapsed()).count()));
    return BehaviourStatus::Succeeded;
}

void TrovAsyncBehaviour::OnTerminate(BehaviourStatus) {
    // Time spent on the player's input is left out: a step of 12 s with 9 s of interaction is
    // reported as 3 s.
    LoadTimeTelemetry::SendLoadTimeTelemetry(TelemetryName(), ElapsedTime() - InteractiveTime(),
                                             TelemetryFightID(), BuildTelemetryMetadata());
}

void TrovAsyncBehaviour::OnReset(BehaviourStatus) { _task = {}; }

}  // namespace game
