#include "ui/foundation/tween/Animation.h"

#include "toolkit/core/Element.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

void Animation::End(bool complete) {
    const auto last = std::exchange(_sequence, nullptr);
    if (!last || !last->IsPlaying()) return;
    last->OnComplete = nullptr;
    last->Kill(complete);
}

Animation::Animation(toolkit::Element& owner)
    : _detached(owner.On<toolkit::DetachEvent>([this](auto&) {
          const Silence unseen;
          End(true);
      })) {}

MarbolenTween::Sequence Animation::Begin() {
    End();
    return _sequence = MarbolenTween::MarbolenTweenSequence();
}

}  // namespace ui
