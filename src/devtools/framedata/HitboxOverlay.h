#pragma once

#include <vector>

#include "base/Subscription.h"
#include "devtools/framedata/ScheduledOverlayElement.h"
#include "simulation/core/Frame.h"

namespace devtools {

/// Outlines in a training fight where both fighters can be hit, and the hits: those that are
/// pending, and one that connects for as long as it freezes the fight.
class HitboxOverlay final : public ScheduledOverlayElement {
public:
    HitboxOverlay();

    /// In the scene's units.
    struct WorldBox {
        simulation::FPVector2 Min, Max;
        simulation::FP Z;
        bool IsHurtbox = false;
    };

private:
    /// Its entity is gone within the tick.
    struct Connected {
        WorldBox Box;
        int From = 0, Until = 0;  ///< ticks
    };

    Content Tick() override;

    std::vector<Connected> _connected;
    base::Subscription _hits;
};

}  // namespace devtools
