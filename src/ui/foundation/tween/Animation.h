#pragma once

#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// What an element animates for one purpose, such as showing and hiding, or a press: whoever begins
/// another one stops the last one where it is. When the element leaves its panel, the animation is
/// taken to its end without a sound, so that the element comes back as it was to be. A member of
/// that element.
class Animation {
public:
    explicit Animation(toolkit::Element& owner);
    Animation(const Animation&) = delete;
    Animation& operator=(const Animation&) = delete;
    ~Animation() { End(); }

    /// A new one, for the caller to fill.
    MarbolenTween::Sequence Begin();
    /// The one that was begun last, for others to add to; none where it has ended.
    const MarbolenTween::Sequence& Current() const { return _sequence; }
    /// Stops it where it is, or takes it to its end. Its completion callback isn't called.
    void End(bool complete = false);
    bool IsPlaying() const { return _sequence && _sequence->IsPlaying(); }

private:
    MarbolenTween::Sequence _sequence;
};

}  // namespace ui
