#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// Tells what is going on, in the label "screen-loader__loading-text".
class ScreenLoader : public VisualElementWithSubscriptions {
public:
    void SetLabel(const std::string& text);
};

/// Turns its part "rotator" and lets "bit0" to "bit3" fly out and back for as long as it is there.
class HeroLoader : public VisualElementWithSubscriptions {
public:
    /// For those who animate it as a whole: an empty sequence, which ends the one given out before.
    MarbolenTween::Sequence Show() { return Begin(_showHide); }
    MarbolenTween::Sequence Hide() { return Begin(_showHide); }

protected:
    void Awake() override { DoLoadingAnim(); }
    void Dispose() override;

private:
    static MarbolenTween::Sequence Begin(MarbolenTween::Sequence& sequence);
    void DoLoadingAnim();

    MarbolenTween::Sequence _showHide, _loading;
};

}  // namespace ui
