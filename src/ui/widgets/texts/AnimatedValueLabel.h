#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A whole number that counts to its next value. Its parts are the labels "value-label", and
/// "increase-label" and "decrease-label", of which one drifts away with the difference.
class AnimatedValueLabel final : public VisualElementWithSubscriptions {
public:
    /// What is no number changes nothing. Without the animation the text stands as it is given.
    void SetValue(const std::string& value, bool skipAnim = false);

private:
    void ShowValue(int64_t value);
    void FlyAway(engine::Sequence& sequence, int64_t difference);

    int64_t _target = 0, _currentValue = 0;
    Animation _animValueChange{*this};
};

}  // namespace ui
