#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace devtools {

struct SideState;

/// A strip of squares for each fighter of a training fight: the frames of his move in the colours
/// of its phases, or those of his opponent's move with the stun that it caused. At its end stands
/// how much earlier than the other he was free again.
class FrameMeterOverlay final : public ScheduledOverlayElement {
public:
    FrameMeterOverlay() : ScheduledOverlayElement("frame-meter-overlay") {}

private:
    Content Tick() override;
    void AddStrip(Content& content, const SideState& side, const SideState& opponent, float top);
};

}  // namespace devtools
