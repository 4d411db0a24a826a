#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Compares the power of two teams: "nub" is closer to the stronger team's end of "power-bar".
class VSPowerBar final : public VisualElementWithSubscriptions {
public:
    Element* Bar() { return Q("power-bar"); }
    MarbolenTween::Sequence SetPowerBar(int left, int right);
    /// Returns null if one of the texts isn't a number.
    MarbolenTween::Sequence SetPowerBar(const std::string& left, const std::string& right);
    void SetOpacity(float opacity);

private:
    Animation _animShowPower{*this};
};

}  // namespace ui
