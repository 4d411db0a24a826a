#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Tells how long a finger still has to stay: a disc under it, around which a ring closes. It only
/// measures the time; its owner shows it at a press and hides it when the finger leaves.
class TrovRadialnputMeter : public VisualElementWithSubscriptions {
public:
    /// Called when the ring has closed, unless the meter is hidden before.
    std::function<void()> onTimerCompleteCallback;

    TrovRadialnputMeter();

    void Show();
    void Hide();
    /// Shows the time that is left as an angle, in degrees.
    void UpdateTimer(float angle);

protected:
    void Dispose() override;

private:
    const toolkit::ElementPtr _circle = std::make_shared<Element>();
    float _currentAngle = 0;
    Animation _animShow{*this};
};

}  // namespace ui
