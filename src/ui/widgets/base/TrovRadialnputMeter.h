#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Shows how long the player still has to hold a press: a disc under the finger, with a ring that
/// closes. The owner has to show it when the press starts and to hide it when the finger leaves.
class TrovRadialnputMeter : public VisualElementWithSubscriptions {
public:
    /// Called when the ring has closed, unless the meter is hidden before.
    std::function<void()> onTimerCompleteCallback;

    TrovRadialnputMeter();

    void Show();
    void Hide();
    /// Draws the ring up to this angle, in degrees.
    void UpdateTimer(float angle);

protected:
    void Dispose() override;

private:
    const toolkit::ElementPtr _circle = std::make_shared<Element>();
    float _currentAngle = 0;
    Animation _animShow{*this};
};

}  // namespace ui
