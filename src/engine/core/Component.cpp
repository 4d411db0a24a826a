/*
 * Drives a component through its lifecycle hooks and starts and stops its routines. `Load` runs
 * the first hook once the node is in a scene; `Reconcile` then compares the flags with the node's
 * activation and runs what is due. A flag changes before its hook runs, so a hook that calls back
 * in here, for instance through `SetEnabled`, isn't started a second time. The current `World`
 * holds the running components and the routines.
 */
#include "engine/core/Component.h"

#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

void RunHook(Component& component, void (Component::*hook)(), const char* name) {
    try {
        (component.*hook)();
    } catch (...) {
        Log::Exception(std::current_exception(), component.Name() + "." + name);
    }
}

Routine CallLater(std::function<void()> call, float delay, float interval) {
    float due = Time().time + delay;
    const auto isDue = [&due] { return Time().time >= due; };
    if (delay > 0) co_yield Until{isDue};
    call();
    while (interval > 0) {
        // Count from the previous due time, so that delays don't add up.
        due = std::max(due + interval, Time().time);
        // After a slow frame the missed calls are dropped: with `due` at 2, an interval of 0.5 and
        // the time at 4, the next call is due at 4, not at 2.5.
        co_yield Until{isDue};
        call();
    }
}

}  // namespace

const std::string& Component::Name() const { return _node->Name(); }

void Component::SetName(std::string name) { _node->SetName(std::move(name)); }

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    Reconcile();
}

void Component::Load() {
    if (_loaded || !_node->_scene) return;
    _loaded = true;
    RunHook(*this, &Component::AfterLoad, "AfterLoad");
}

void Component::Reconcile() {
    if (_dying || _node->_dying || !_node->_scene) return;
    if (!_created && _node->_activeInHierarchy) {
        _created = true;
        RunHook(*this, &Component::OnCreate, "OnCreate");
    }
    // `OnCreate` may have destroyed the component or its node, and then `OnEnable` must not
    // follow.
    if (_dying || _node->_dying) return;
    const bool shouldRun = _created && _enabled && _node->_activeInHierarchy;
    if (shouldRun && !_running) {
        _running = true;
        World::Current().Enlist(*this);
        RunHook(*this, &Component::OnEnable, "OnEnable");
    } else if (!shouldRun) {
        Disable();
    }
}

void Component::Disable() {
    if (_running) {
        _running = false;
        World::Current().Delist(*this);
        RunHook(*this, &Component::OnDisable, "OnDisable");
    }
    // Disabling a component on an active node leaves its routines running; only the node's
    // deactivation ends them.
    if (!_node->_activeInHierarchy) StopAllRoutines();
}

void Component::Die() {
    if (std::exchange(_dying, true)) return;
    // A component whose node was never active had no `OnCreate`, so it gets no `OnDestroy` either.
    if (_created) RunHook(*this, &Component::OnDestroy, "OnDestroy");
}

RoutineId Component::StartRoutine(Routine routine) {
    World& world = World::Current();
    const RoutineId id = ++world._lastRoutine;
    world._routines.push_back(
        std::make_unique<World::RunningRoutine>(id, Ref<Component>(this), std::move(routine)));
    world.StepRoutine(*world._routines.back());
    return id;
}

void Component::StopRoutine(RoutineId routine) {
    for (const auto& running : World::Current()._routines) {
        // Only marks the routine and leaves the list as it is, so a routine can stop itself or
        // others while it runs.
        if (running->Id == routine && running->Owner == this) running->Stopped = true;
    }
}

void Component::StopAllRoutines() {
    for (const auto& running : World::Current()._routines) {
        if (running->Owner == this) running->Stopped = true;
    }
}

RoutineId Component::Invoke(std::function<void()> call, float delay, float interval) {
    return StartRoutine(CallLater(std::move(call), delay, interval));
}

}  // namespace engine
