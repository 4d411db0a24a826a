#include "ui/widgets/buttons/ModalCloseButton.h"

#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;
constexpr Tween Down[] = {{"x", Tween::Turn, {}, -180, 0.15f, Ease::InCirc},
                          {"x", Tween::Scale, {}, 0.45f, 0.2f, Ease::OutCirc, 0.1f},
                          {"close-button", Tween::Scale, {}, 0.65f, 0.2f, Ease::OutBack}};
constexpr Tween Leave[] = {{"x", Tween::Turn, {}, 0, 0.15f, Ease::InCirc},
                           {"x", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f},
                           {"close-button", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack}};
constexpr Tween Up[] = {{"x", Tween::Turn, {}, 0, 0.15f, Ease::InCirc},
                        {"x", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f, false},
                        {"close-button", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack, 0, false}};
constexpr PressLook Look{.Down = Down,
                         .Leave = Leave,
                         .Up = Up,
                         .DownSound = AudioEvents::NonActive,
                         .ClicksAfterTweens = true};

}  // namespace

ModalCloseButton::ModalCloseButton() : _press(*this, Look) {}

MarbolenTween::Sequence ModalCloseButton::Begin() {
    MarbolenTween::CancelAnim(_animShowHide);
    return _animShowHide = MarbolenTween::MarbolenTweenSequence();
}

MarbolenTween::Sequence ModalCloseButton::Show(bool skipAnim) {
    const auto sequence = Begin();
    if (auto* const round = Q("close-button")) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*round, 0.5f, 0.25f, 1, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::Rotation(*round, -45, 0, 0.5f, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::FadeFromTo(*round, 0, 1, 0.15f, Ease::OutQuad));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence ModalCloseButton::Hide(bool skipAnim) {
    const auto sequence = Begin();
    if (auto* const round = Q("close-button")) {
        sequence->Insert(0.15f, MarbolenTween::Scale(*round, 0.5f, 0.25f, Ease::InBack));
        sequence->Insert(0.15f, MarbolenTween::Fade(*round, 0, 0.25f, Ease::InCirc));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

void ModalCloseButton::Dispose() {
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
