/*
 * Supplies the motion of a round close button, for presses as constant tables and for showing and
 * hiding as tweens added to the caller's sequence. The tables reach the base class once, through
 * the constructor. The show and hide methods look up the round element at each call and add
 * nothing if it is absent.
 */
#include "ui/widgets/buttons/ModalCloseButton.h"

#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;
constexpr Tween Down[] = {{"x", Tween::Turn, {}, -180, 0.15f, Ease::InCirc},
                          {"x", Tween::Scale, {}, 0.45f, 0.2f, Ease::OutCirc, 0.1f},
                          {"close-button", Tween::Scale, {}, 0.65f, 0.2f, Ease::OutBack}};
// The outer scale starts from 0.65, the value at which the table for the press ends.
constexpr Tween Leave[] = {{"x", Tween::Turn, {}, 0, 0.15f, Ease::InCirc},
                           {"x", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f},
                           {"close-button", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack}};
// The same motion as `Leave`, except for the final false on both scale tweens.
constexpr Tween Up[] = {{"x", Tween::Turn, {}, 0, 0.15f, Ease::InCirc},
                        {"x", Tween::Scale, {}, 1, 0.2f, Ease::OutCirc, 0.1f, false},
                        {"close-button", Tween::Scale, 0.65f, 1, 0.2f, Ease::OutBack, 0, false}};
constexpr PressLook Look{.Down = Down,
                         .Leave = Leave,
                         .Up = Up,
                         .DownSound = AudioEvents::NonActive,
                         .ClicksAfterTweens = true};

}  // namespace

ModalCloseButton::ModalCloseButton() : ButtonOfParts("btn-close", Look) {}

void ModalCloseButton::AddShowTweens(engine::Sequence& sequence, float delay) {
    Element* const round = Q("close-button");
    if (!round) return;
    sequence.Insert(delay, MarbolenTween::ScaleFromTo(*round, 0.5f, 0.25f, 1, Ease::OutBack));
    // The turn outlasts the fade: with a delay of 0.2, the element is opaque at 0.35 but turns
    // until 0.7.
    sequence.Insert(delay, MarbolenTween::Rotation(*round, -45, 0, 0.5f, Ease::OutBack));
    sequence.Insert(delay, MarbolenTween::FadeFromTo(*round, 0, 1, 0.15f, Ease::OutQuad));
}

void ModalCloseButton::AddHideTweens(engine::Sequence& sequence, float delay) {
    Element* const round = Q("close-button");
    if (!round) return;
    // Both tweens start 0.15 after the caller's delay, so with a delay of 0 they end together at
    // 0.4.
    sequence.Insert(delay + 0.15f, MarbolenTween::Scale(*round, 0.5f, 0.25f, Ease::InBack));
    sequence.Insert(delay + 0.15f, MarbolenTween::Fade(*round, 0, 0.25f, Ease::InCirc));
}

}  // namespace ui
