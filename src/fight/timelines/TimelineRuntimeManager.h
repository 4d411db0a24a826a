#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "fight/timelines/TimelineBindings.h"

namespace fight {

class TimelineController;
class TimelinePlayer;

/// Knows all timeline controllers by their IDs and updates their timelines in each frame. It is
/// created on first use and outlives all scenes.
class TimelineRuntimeManager final : public engine::Component {
public:
    static TimelineRuntimeManager& Get();
    /// Returns null if it hasn't been created yet.
    static TimelineRuntimeManager* Instance();

    /// Returns the controller's ID. IDs start at 1 and are never reused.
    std::int32_t RegisterController(TimelineController& controller);
    void UnregisterController(TimelineController& controller);
    int NumControllers() const { return static_cast<int>(_controllers.size()); }
    /// These return null if there is no such controller.
    TimelineController* GetControllerAt(int index) const;
    TimelineController* GetController(std::int32_t id) const;
    /// Does nothing if the run has ended.
    void StopTimelinePlayerInstance(TimelineInstanceID run);

    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void UpdatePlayers();

    std::vector<TimelineController*> _controllers;
    std::vector<TimelinePlayer*> _updating;
    std::int32_t _lastId = 0;
};

}  // namespace fight
