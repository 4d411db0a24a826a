/*
 * Builds the sequences that open and close a modal, plays the matching sound and returns the
 * sequence to the caller. Tweens inserted at overlapping times run together, and `done` becomes
 * the completion callback of the sequence.
 */
#include "ui/modals/ModalAnimation.h"

#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/ModalCloseButton.h"

namespace ui::ModalAnimation {

using engine::Ease;

MarbolenTween::Sequence Show(Animation& animation, toolkit::Element& modal,
                             ModalCloseButton* closeButton, std::function<void()> done) {
    auto sequence = animation.Begin();
    // Ignore touches until the modal has its full size, so that a double tap doesn't open it and
    // press one of its buttons.
    const auto ignored = std::make_shared<base::Subscription>(modal.On<toolkit::PointerDownEvent>(
        [](auto& down) { down.StopPropagation(); }, toolkit::Phase::Trickle));
    // The callback shares ownership of the subscription, which therefore outlives this function.
    // It ends at 0.25 s, just when the scaling is finished.
    sequence->InsertCallback(0.25f, [ignored] { ignored->End(); });
    sequence->Insert(0, MarbolenTween::ScaleFromTo(modal, 0.25f, 0.5f, 1, Ease::OutBack));
    sequence->Insert(0, MarbolenTween::FadeFromTo(modal, 0, 1, 0.2f, Ease::OutQuad));
    sequence->Insert(0.15f, MarbolenTween::Shake(modal, {}, 0.35f, {3, 2, 0}));
    if (closeButton) {
        // The lambda holds a plain pointer to the button, so `WhileAlive` ties it to the button's
        // lifetime.
        sequence->InsertCallback(0.25f,
                                 WhileAlive(*closeButton, [closeButton] { closeButton->Show(); }));
    }
    sequence->OnComplete = std::move(done);
    PlayAudioEvent(AudioEvents::ModalOpen);
    return sequence;
}

MarbolenTween::Sequence Hide(Animation& animation, toolkit::Element& modal,
                             std::function<void()> done) {
    auto sequence = animation.Begin();
    // Both tweens start at 0 and take 0.2 s, so the modal shrinks to half its size while it fades
    // out.
    sequence->Insert(0, MarbolenTween::Scale(modal, 0.5f, 0.2f, Ease::InBack));
    sequence->Insert(0, MarbolenTween::Fade(modal, 0, 0.2f, Ease::InCirc));
    sequence->OnComplete = std::move(done);
    PlayAudioEvent(AudioEvents::ModalClose);
    return sequence;
}

}  // namespace ui::ModalAnimation
