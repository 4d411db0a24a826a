#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "fight/timelines/TimelineBindings.h"

namespace fight {

class TimelineController;
class TimelinePlayer;

/// Knows all timeline controllers by their ids and takes their timelines through each frame. It is
/// made when it is first needed and outlives all scenes.
class TimelineRuntimeManager final : public engine::Component {
public:
    static TimelineRuntimeManager& Get();
    /// Null before it was needed.
    static TimelineRuntimeManager* Instance();

    /// Ids count from 1 and never come again.
    std::int32_t RegisterController(TimelineController& controller);
    void UnregisterController(TimelineController& controller);
    int NumControllers() const { return static_cast<int>(_controllers.size()); }
    /// Null where there is none.
    TimelineController* GetControllerAt(int index) const;
    TimelineController* GetController(std::int32_t id) const;
    /// Does nothing for a run that is over.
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
