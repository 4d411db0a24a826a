/*
 * Performs the switch as a small state machine that `Tick` advances. `Start` prepares both trees,
 * then the phase goes from `Unloading` to `Loading` to `None`, with a detour through `RollingBack`
 * when entering fails. The tree of the current phase is ticked once per call, and `_data` carries
 * the two states and the callbacks through all phases. The callbacks run last, when the phase is
 * already `None`.
 */
#include "game/flow/GameStateTransition.h"

#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/CrashReportKeys.h"

namespace game {
namespace {

// Ticks a tree. A step that throws counts as failed.
BehaviourStatus TickTree(BehaviourNode& tree, GameStateContext& context) {
    try {
        return tree.Tick(context);
    } catch (...) {
        engine::Log::Exception(std::current_exception(), tree.Name());
        return BehaviourStatus::Failed;
    }
}

/// Calls `OnStateExited`. The state counts as left even if that throws.
void Leave(GameState& state) {
    try {
        state.OnStateExited();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), state.Name());
    }
}

void SetLoadStep(const char* step) {
    engine::CrashReporter::Current().SetCustomKey(CrashReportKeys::LoadStep, step);
}

}  // namespace

void GameStateTransition::Start(TransitionData data, GameStateContext& context) {
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::GameStateTransition,
                               {{"from", data.ExitState.Name()}, {"to", data.EnterState.Name()}});
    // Both trees are built and reset as locals before a member changes. If a build throws, the
    // exception reaches the caller and the trees, data and phase of this object stay as they were.
    auto exitTree = data.ExitState.BuildExitTree(context);
    // The config must be set before the enter tree is built, so that building can use it.
    data.EnterState.SetConfig(data.EnterStateConfig);
    auto enterTree = data.EnterState.BuildEnterTree(context);
    exitTree->Reset();
    enterTree->Reset();
    _exitTree = std::move(exitTree);
    _enterTree = std::move(enterTree);
    // The reference members make `TransitionData` unassignable, so the value is constructed anew
    // in place.
    _data.emplace(std::move(data));
    _type = TransitionTypes::Unloading;
}

void GameStateTransition::Tick(GameStateContext& context) {
    using enum TransitionTypes;
    using enum BehaviourStatus;
    switch (_type) {
        case None:
            return;
        case Unloading:
            // Only success ends this phase. With any other status the phase stays and the tree is
            // ticked again by the next call.
            if (TickTree(*_exitTree, context) == Succeeded) CompleteUnload();
            return;
        case Loading:
            switch (TickTree(*_enterTree, context)) {
                case Succeeded:
                    return CompleteLoad(context);
                case Failed:
                    return StartRollback(context);
                default:
                    return;
            }
        case RollingBack:
            if (TickTree(*_exitTree, context) == Succeeded) CompleteRollback();
            return;
    }
}

void GameStateTransition::CompleteUnload() {
    _exitTree = nullptr;
    // The old state is left before the enter tree gets its first tick, which comes with the next
    // call of `Tick`. From here on a failure can't return to the old state; it can only clean up
    // the new one.
    Leave(_data->ExitState);
    _type = TransitionTypes::Loading;
}

void GameStateTransition::CompleteLoad(GameStateContext& context) {
    try {
        _data->EnterState.OnStateEntered();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), _data->EnterState.Name());
        // An exception from `OnStateEntered` is handled like a failed enter tree, although that
        // tree has succeeded.
        return StartRollback(context);
    }
    _enterTree = nullptr;
    SetLoadStep("Done");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::GameStateEntered,
                               {{"state", _data->EnterState.Name()}});
    // The phase changes before the callback runs, so that `IsTransitioning` is already false
    // inside it and a new `Start` isn't overwritten afterwards.
    _type = TransitionTypes::None;
    // Move the callback out first, because it may start the next transition.
    const auto complete = std::move(_data->OnTransitionComplete);
    // The callback must be set, because calling an empty `std::function` throws.
    complete();
}

void GameStateTransition::StartRollback(GameStateContext& context) {
    GameState& state = _data->EnterState;
    engine::Log::Error("GameStateTransition: enter tree failed for " + state.Name() +
                       "; rolling back via its exit tree.");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::GameStateEnterFailed, {{"state", state.Name()}});
    _enterTree = nullptr;
    try {
        // This is the exit tree of the state that was being entered, built anew to undo what its
        // enter tree has done so far.
        _exitTree = state.BuildExitTree(context);
    } catch (...) {
        engine::Log::Exception(std::current_exception(), state.Name());
        // Without a tree there is nothing to tick, so the rollback ends at once. The state is
        // still left and the failure still reported.
        return CompleteRollback();
    }
    _exitTree->Reset();
    _type = TransitionTypes::RollingBack;
}

void GameStateTransition::CompleteRollback() {
    _exitTree = nullptr;
    SetLoadStep("RolledBack");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::GameStateRolledBack,
                               {{"state", _data->EnterState.Name()}});
    // The state gets `OnStateExited` even if its `OnStateEntered` threw or was never called.
    Leave(_data->EnterState);
    _type = TransitionTypes::None;
    // Moved out for the same reason as in `CompleteLoad`: the callback may start a transition that
    // replaces `_data`.
    const auto failed = std::move(_data->OnTransitionFailed);
    failed();
}

}  // namespace game
