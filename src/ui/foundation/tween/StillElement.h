#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// The base of widgets that have no animation of their own for showing and hiding. `Show` and
/// `Hide` return empty sequences for the owner to fill. They end when the widget leaves its panel.
class StillElement : public VisualElementWithSubscriptions {
public:
    MarbolenTween::Sequence Show() { return _animShowHide.Begin(); }
    MarbolenTween::Sequence Hide() { return _animShowHide.Begin(); }

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
