#pragma once

#include <memory>

#include "fight/cues/PendingEvents.h"
#include "fight/cues/VisualCuesPlayer.h"
#include "simulation/model/Events.h"

namespace fight {

/// Shows what the simulation requests: timelines that play once, and cues that last as long as a
/// component exists.
class VisualCuesManager {
public:
    explicit VisualCuesManager(VisualEntityManager& entities);

    void UpdateOneShotEvents(const Frames& frames) { _oneShots.Update(frames); }
    void UpdateDurationalEffects(const Frames& frames);
    /// Describes the active cues, for developers.
    std::string GetDebugString() const;

private:
    void Play(const simulation::EventPlayTimeline& event, const Frames& frames, float elapsed,
              PendingEvents::Shown& shown);

    VisualEntityManager& _entities;
    PendingEvents _oneShots;
    std::vector<std::unique_ptr<IVisualCuesPlayer>> _players;
};

}  // namespace fight
