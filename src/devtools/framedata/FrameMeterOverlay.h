#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace devtools {

struct SideState;

/// Shows a strip of squares for each fighter of a training fight, one square for each frame. The
/// colors show the phases of the fighter's own move, or the stun that the opponent's move caused.
/// The number at the end is the fighter's frame advantage.
class FrameMeterOverlay final : public ScheduledOverlayElement {
public:
    FrameMeterOverlay() : ScheduledOverlayElement("frame-meter-overlay") {}

private:
    Content Tick() override;
    void AddStrip(Content& content, const SideState& side, const SideState& opponent, float top);
};

}  // namespace devtools
