#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Weighs the powers of two teams: "nub" lies nearer to the stronger one's end of "power-bar".
class VSPowerBar final : public VisualElementWithSubscriptions {
public:
    Element* Bar() { return Q("power-bar"); }
    MarbolenTween::Sequence SetPowerBar(int left, int right);
    /// None for what is no number.
    MarbolenTween::Sequence SetPowerBar(const std::string& left, const std::string& right);
    void SetOpacity(float opacity);

private:
    Animation _animShowPower{*this};
};

}  // namespace ui
