#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A ring that empties as the seconds run out, around the label "countdown-text" with the seconds
/// left.
class NoticeCountdownTimer : public VisualElementWithSubscriptions {
public:
    NoticeCountdownTimer();

    std::function<void()> OnTimerComplete;

    void SetData(int seconds);
    void UpdateTimerText(const std::string& text);
    void Hide();

    void SetStrokeColor(toolkit::Color color);
    /// Sets how much of the ring is drawn, in degrees.
    void UpdateTimer(float angle);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Show(int seconds);

    toolkit::Color _strokeColor{0.47f, 1, 1, 1};
    float _currentAngle = 0;
    toolkit::ElementPtr _backgroundRing = std::make_shared<toolkit::Element>();
    toolkit::ElementPtr _ring = std::make_shared<toolkit::Element>();
    Animation _animShow{*this};
};

}  // namespace ui
