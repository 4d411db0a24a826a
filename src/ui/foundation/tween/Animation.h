#pragma once

#include "base/Subscription.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// The animation of an element for one purpose, such as showing and hiding it, or a press.
/// Beginning a new animation stops the previous one where it is. When the element leaves its panel,
/// the animation jumps to its end without playing sounds, so that the element comes back in its
/// final state. It's usually a member of the element.
class Animation {
public:
    explicit Animation(toolkit::Element& owner);
    Animation(const Animation&) = delete;
    Animation& operator=(const Animation&) = delete;
    ~Animation() { End(); }

    /// Returns a new sequence, to which the caller adds the tweens.
    MarbolenTween::Sequence Begin();
    /// The current sequence, to which others can add tweens; null after `End`.
    const MarbolenTween::Sequence& Current() const { return _sequence; }
    /// Stops the animation where it is, or at its end if `complete` is true. Its completion
    /// callback isn't called.
    void End(bool complete = false);
    bool IsPlaying() const { return _sequence && _sequence->IsPlaying(); }

private:
    MarbolenTween::Sequence _sequence;
    base::Subscription _detached;
};

}  // namespace ui
