#pragma once

#include "fight/cues/PendingEvents.h"
#include "simulation/model/Events.h"

namespace fight {

class VisualEntityBase;
class VisualEntityManager;
struct TimelineMarkerEventData;

/// Shows the effects of hits: the timelines and camera shakes that the attacker's move defines, and
/// the common effects of blocks and critical hits.
class HitResultTimelinesManager {
public:
    static constexpr const char *VFX_Block_React = "vfx_block_react",
                                *VFX_Status_Crit = "vfx_status_crit";

    explicit HitResultTimelinesManager(VisualEntityManager& entities);

    void LateUpdate(const Frames& frames) { _hits.Update(frames); }

private:
    using Shown = PendingEvents::Shown;

    void Show(const simulation::HitResult& result, const Frames& frames, float elapsed,
              Shown& shown);
    void Play(const TimelineMarkerEventData& data, const simulation::HitResult& result,
              float markerTime, float startTime, Shown& shown);

    VisualEntityManager& _entities;
    PendingEvents _hits;
};

}  // namespace fight
