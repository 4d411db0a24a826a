#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class SlidingPanelData : public ScreenData {
public:
    SlidingPanelData() = default;
    explicit SlidingPanelData(UIPosition attachPoint) : PanelAttachPoint(attachPoint) {}

    UIPosition PanelAttachPoint = UIPosition::Default;  ///< the left or the right
};

/// A screen that slides in from a side, as far as its part "content" is wide, and out again.
class SlidingPanel : public Screen<SlidingPanelData> {
public:
    void Show(Callback done = {}, Direction direction = {}, bool reused = false) override;
    void Hide(Callback done = {}, Direction direction = {}) override;

protected:
    void Awake() override;

private:
    /// None as long as it has no place, or can't have one.
    std::optional<float> ContentWidth();
    void SlideIn();
    void Slide(float to, float seconds, engine::Ease ease, Callback done);

    bool _isWaiting = false;  // to be shown with its first layout
    Callback _shown;
    MarbolenTween::Tween _sliding;
};

}  // namespace ui
