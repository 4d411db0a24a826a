#pragma once

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace fight {
class Figure;
}

namespace devtools {

/// Draws the joints of both active fighters over a training fight. The left fighter counts as
/// selected, and can have a style of its own.
class DrawJointsGizmo final : public ScheduledOverlayElement {
public:
    DrawJointsGizmo() : ScheduledOverlayElement("joints-gizmo") {}

private:
    Content Tick() override;
    void AddJoints(Content& content, const fight::Figure& figure, bool isSelected) const;
};

}  // namespace devtools
