#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// The base of widgets that don't move by themselves when they come and go. What they hand out then
/// is empty, for their owners to fill, and ends with them.
class StillElement : public VisualElementWithSubscriptions {
public:
    MarbolenTween::Sequence Show() { return Begin(); }
    MarbolenTween::Sequence Hide() { return Begin(); }

protected:
    void Dispose() override {
        MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
        VisualElementWithSubscriptions::Dispose();
    }

private:
    MarbolenTween::Sequence Begin() {
        MarbolenTween::CancelAnim(_animShowHide);
        return _animShowHide = MarbolenTween::MarbolenTweenSequence();
    }

    MarbolenTween::Sequence _animShowHide;
};

}  // namespace ui
