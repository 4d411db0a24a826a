#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class SlidingPanelData : public ScreenData {
public:
    SlidingPanelData() = default;
    explicit SlidingPanelData(UIPosition attachPoint) : PanelAttachPoint(attachPoint) {}

    UIPosition PanelAttachPoint = UIPosition::Default;  ///< `Left` or `Right`
};

/// A screen that slides in from a side, by the width of its part "content", and out again.
class SlidingPanel : public Screen<SlidingPanelData> {
public:
    void Show(Callback done = {}, Direction direction = {}, bool reused = false) override;
    void Hide(Callback done = {}, Direction direction = {}) override;

protected:
    void Awake() override;

private:
    /// Returns nothing before the first layout, or if the side or the content is missing.
    std::optional<float> ContentWidth();
    void SlideIn();
    void Slide(float to, float seconds, engine::Ease ease, Callback done);

    bool _isWaiting = false;  // shown at the first layout
    Callback _shown;
    MarbolenTween::Tween _sliding;
};

}  // namespace ui
