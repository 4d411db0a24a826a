#pragma once

#include <vector>

#include "base/Subscription.h"
#include "devtools/framedata/ScheduledOverlayElement.h"
#include "simulation/core/Frame.h"

namespace devtools {

/// Outlines the hurtboxes of both fighters in a training fight, and the hitboxes: those of pending
/// hits, and that of a hit that has connected, for as long as it freezes the fight.
class HitboxOverlay final : public ScheduledOverlayElement {
public:
    HitboxOverlay();

    /// In world units.
    struct WorldBox {
        simulation::FPVector2 Min, Max;
        simulation::FP Z;
        bool IsHurtbox = false;
    };

private:
    /// A hit that has connected. Copied, because its entity is destroyed within the same tick.
    struct Connected {
        WorldBox Box;
        int From = 0, Until = 0;  ///< ticks
    };

    Content Tick() override;

    std::vector<Connected> _connected;
    base::Subscription _hits;
};

}  // namespace devtools
