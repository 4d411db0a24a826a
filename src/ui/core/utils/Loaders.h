#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// A loading screen that shows the current step in the label "screen-loader__loading-text".
class ScreenLoader : public VisualElementWithSubscriptions {
public:
    void SetLabel(const std::string& text);
};

/// A loading animation: its part "rotator" rotates, and "bit0" to "bit3" move out and back.
class HeroLoader : public StillElement {
protected:
    void Awake() override;

private:
    Animation _animLoading{*this};
};

}  // namespace ui
