#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// The base of widgets that don't move by themselves when they come and go. What they hand out then
/// is empty, for their owners to fill, and ends with them.
class StillElement : public VisualElementWithSubscriptions {
public:
    MarbolenTween::Sequence Show() { return _animShowHide.Begin(); }
    MarbolenTween::Sequence Hide() { return _animShowHide.Begin(); }

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
