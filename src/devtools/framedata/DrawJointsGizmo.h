#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace fight {
class Figure;
}

namespace devtools {

/// Draws over a training fight the joints of the fighters on the field. The left one is selected:
/// its joints have axes, too.
class DrawJointsGizmo final : public ScheduledOverlayElement {
public:
    DrawJointsGizmo() : ScheduledOverlayElement("joints-gizmo") {}

private:
    Content Tick() override;
    void AddJoints(Content& content, const fight::Figure& figure, bool isSelected) const;
};

}  // namespace devtools
