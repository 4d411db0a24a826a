#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace devtools {

/// Outlines in a training fight where both fighters can be hit, and the hits that are pending: one
/// that connects is over in that tick.
class HitboxOverlay final : public ScheduledOverlayElement {
public:
    HitboxOverlay() : ScheduledOverlayElement("hitbox-overlay") {}

private:
    Content Tick() override;
};

}  // namespace devtools
