#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A whole number that counts up or down to its next value. Its parts are the labels "value-label",
/// "increase-label" and "decrease-label". One of the last two shows the difference and drifts away.
class AnimatedValueLabel final : public VisualElementWithSubscriptions {
public:
    /// Ignores texts that aren't whole numbers. With `skipAnim`, the text is shown exactly as it is
    /// passed.
    void SetValue(const std::string& value, bool skipAnim = false);

private:
    void ShowValue(int64_t value);
    void FlyAway(engine::Sequence& sequence, int64_t difference);

    int64_t _target = 0, _currentValue = 0;
    Animation _animValueChange{*this};
};

}  // namespace ui
