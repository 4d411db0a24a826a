#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace devtools {

/// Outlines in a training fight where both fighters can be hit, and whatever hits at present.
class HitboxOverlay final : public ScheduledOverlayElement {
public:
    HitboxOverlay() : ScheduledOverlayElement("hitbox-overlay") {}

private:
    Content Tick() override;
};

}  // namespace devtools
