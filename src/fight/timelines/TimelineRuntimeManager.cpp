/*
 * Keeps the list of timeline controllers and drives timelines in two phases of a frame. `OnCreate`
 * hooks `UpdatePlayers` into the frame loop's `Directors` step, which updates the players, while
 * `LateUpdate` passes control to the controllers. A run's ID contains its controller's ID, which
 * is how a run is traced back to the controller that can stop it.
 */
#include "fight/timelines/TimelineRuntimeManager.h"

#include "engine/core/CreateKept.h"
#include "engine/core/World.h"
#include "fight/timelines/TimelineController.h"

namespace fight {
namespace {

engine::Ref<TimelineRuntimeManager> instance;

}  // namespace

TimelineRuntimeManager* TimelineRuntimeManager::Instance() { return instance.Get(); }

TimelineRuntimeManager& TimelineRuntimeManager::Get() {
    if (!instance) {
        instance = engine::CreateKept<TimelineRuntimeManager>("TimelineRuntimeManager");
    }
    return *instance;
}

void TimelineRuntimeManager::OnCreate() {
    engine::World::Current().Loop.Set(engine::FrameLoop::Directors, [this] { UpdatePlayers(); });
}

void TimelineRuntimeManager::OnDestroy() {
    // The hook captures `this`, so it has to be cleared before the manager is gone.
    engine::World::Current().Loop.Set(engine::FrameLoop::Directors, {});
}

std::int32_t TimelineRuntimeManager::RegisterController(TimelineController& controller) {
    _controllers.push_back(&controller);
    // The counter only grows, so the first controller gets 1, and an ID that was given up isn't
    // found again.
    return ++_lastId;
}

void TimelineRuntimeManager::UnregisterController(TimelineController& controller) {
    std::erase(_controllers, &controller);
}

// Indexes are positions in the list and shift when a controller is unregistered: after the first
// of three is removed, index 1 is the former third one. Use the ID to remember a controller.
TimelineController* TimelineRuntimeManager::GetControllerAt(int index) const {
    return index >= 0 && index < NumControllers() ? _controllers[static_cast<size_t>(index)]
                                                  : nullptr;
}

TimelineController* TimelineRuntimeManager::GetController(std::int32_t id) const {
    for (TimelineController* const controller : _controllers) {
        if (controller->ControllerID() == id) return controller;
    }
    return nullptr;
}

void TimelineRuntimeManager::StopTimelinePlayerInstance(TimelineInstanceID run) {
    if (TimelineController* const controller = GetController(run.ControllerID)) {
        controller->Stop(run);
    }
}

void TimelineRuntimeManager::UpdatePlayers() {
    // Updates can create and remove players, so iterate over a copy.
    _updating = TimelinePlayer::All();
    for (TimelinePlayer* const player : _updating) {
        // This is checked at the player's turn, so changes made by earlier updates in the same
        // pass count.
        if (player->IsRunning()) player->DoUpdate(engine::Time().delta);
    }
}

void TimelineRuntimeManager::LateUpdate() {
    for (TimelineController* const controller : _controllers) controller->LateUpdateController();
}

}  // namespace fight
