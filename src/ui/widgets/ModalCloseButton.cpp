/*
 * Animates a round close button and reports its click. A pointer press on "btn-close" starts the
 * press animation and listens for the pointer's leave or lift, either of which ends the press
 * through Release; only the lift leads to ButtonCallback, once the release sequence has completed.
 * Press and Release share one stored sequence, Show and Hide another, and a new animation cancels
 * the one before it in the same slot.
 */
#include "ui/widgets/ModalCloseButton.h"

#include "toolkit/controls/Button.h"

namespace ui {

using engine::Ease;

// Cancels what runs in the given slot and puts a fresh, empty sequence there, which the caller
// fills.
MarbolenTween::Sequence ModalCloseButton::Begin(MarbolenTween::Sequence& sequence) {
    MarbolenTween::CancelAnim(sequence);
    return sequence = MarbolenTween::MarbolenTweenSequence();
}

void ModalCloseButton::Bind() {
    auto* const button = Q<toolkit::Button>("btn-close");
    if (!button) return;
    AddSubscription(
        button->On<toolkit::PointerDownEvent>([this](auto&) { Press(); }, toolkit::Phase::Trickle));
}

void ModalCloseButton::Press() {
    auto* const button = Q<toolkit::Button>("btn-close");
    // Drops the handlers of an earlier press, so that one lift cannot release twice.
    _press.Clear();
    _press.Add(button->On<toolkit::PointerLeaveEvent>(
        [this](auto& leave) {
            if (leave.IsPrimary) Release(false);
        },
        toolkit::Phase::Trickle));
    _press.Add(button->On<toolkit::PointerUpEvent>([this](auto&) { Release(true); },
                                                   toolkit::Phase::Trickle));
    const auto sequence = Begin(_animButtonPress);
    if (auto* const cross = Q("x")) {
        sequence->Insert(0, MarbolenTween::Rotate(*cross, -180, 0.15f, Ease::InCirc));
        sequence->Insert(0, MarbolenTween::Scale(*cross, 0.45f, 0.2f, Ease::OutCirc, 0.1f));
    }
    if (auto* const round = Q("close-button")) {
        sequence->Insert(0, MarbolenTween::Scale(*round, 0.65f, 0.2f, Ease::OutBack));
    }
}

void ModalCloseButton::Release(bool clicked) {
    // After a leave the up handler is gone too, so sliding off, coming back and lifting is no
    // click.
    _press.Clear();
    const auto sequence = Begin(_animButtonPress);
    if (auto* const cross = Q("x")) {
        sequence->Insert(0, MarbolenTween::Rotate(*cross, 0, 0.15f, Ease::InCirc));
        MarbolenTween::Scale(*cross, 1, 0.2f, Ease::OutCirc, 0.1f);
    }
    if (auto* const round = Q("close-button")) {
        MarbolenTween::ScaleFromTo(*round, 0.2f, 0.65f, 1, Ease::OutBack);
    }
    if (!clicked) return;
    sequence->OnComplete = [this] {
        // The copy keeps the function alive while it runs, even if it replaces ButtonCallback or
        // destroys this button.
        if (const auto callback = ButtonCallback) callback();
    };
}

MarbolenTween::Sequence ModalCloseButton::Show(bool skipAnim) {
    const auto sequence = Begin(_animShowHide);
    if (auto* const round = Q("close-button")) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*round, 0.5f, 0.25f, 1, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::Rotation(*round, -45, 0, 0.5f, Ease::OutBack));
        sequence->Insert(0, MarbolenTween::FadeFromTo(*round, 0, 1, 0.15f, Ease::OutQuad));
    }
    // The end state comes from the same tweens; the caller gets a sequence that is already
    // completed.
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence ModalCloseButton::Hide(bool skipAnim) {
    const auto sequence = Begin(_animShowHide);
    if (auto* const round = Q("close-button")) {
        sequence->Insert(0.15f, MarbolenTween::Scale(*round, 0.5f, 0.25f, Ease::InBack));
        sequence->Insert(0.15f, MarbolenTween::Fade(*round, 0, 0.25f, Ease::InCirc));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

void ModalCloseButton::Dispose() {
    _press.Clear();
    // OnComplete of the release sequence captures this, so no sequence may run on after disposal.
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    MarbolenTween::CancelAnim(std::exchange(_animButtonPress, nullptr));
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
