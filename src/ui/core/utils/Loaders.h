#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// Tells what is going on, in the label "screen-loader__loading-text".
class ScreenLoader : public VisualElementWithSubscriptions {
public:
    void SetLabel(const std::string& text);
};

/// Turns its part "rotator" and lets "bit0" to "bit3" fly out and back for as long as it is there.
class HeroLoader : public StillElement {
protected:
    void Awake() override;

private:
    Animation _animLoading{*this};
};

}  // namespace ui
