/*
 * Animates a teaser panel and closes it when one of its two buttons is clicked. The show and hide
 * sequences share `_animShowHide`, while the button presses run on `_animPress`, so a press has
 * its own animation beside them. Parts that the document lacks are left out of the sequences.
 */
#include "ui/modals/NewBundleModal.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

void NewBundleModal::Bind() {
    const auto follow = [this](const char* button, auto press) {
        auto* const found = Q<toolkit::Button>(button);
        if (found) AddSubscription(found->OnClicked(press));
    };
    follow("btn-buy", [this] {
        const auto sequence = _animPress.Begin();
        if (Element* const buy = Q("buy-button")) {
            sequence->Insert(0, MarbolenTween::ScaleFromTo(*buy, 0.15f, 0.8f, 1, Ease::InBack));
            sequence->Insert(0.1f, MarbolenTween::Shake(*buy, {}, 0.15f, {5, 5, 0}));
        }
        // Closes only after the whole press animation, unlike the close button below.
        sequence->OnComplete = [this] { Close(); };
    });
    follow("btn-close", [this] {
        const auto sequence = _animPress.Begin();
        if (Element* const cross = Q("x")) {
            sequence->Insert(0, MarbolenTween::Rotate(*cross, -180, 0.15f, Ease::InCirc));
            sequence->Insert(0.1f, MarbolenTween::Scale(*cross, 0, 0.2f));
        }
        // Starts closing when the rotation ends. The cross shrinks from 0.1 to 0.3 seconds and so
        // overlaps the hiding of the panel.
        sequence->InsertCallback(0.15f, [this] { Close(); });
    });
}

std::shared_ptr<engine::Sequence> NewBundleModal::ShowSequence(Callback done, Direction) {
    using namespace MarbolenTween;
    const auto sequence = _animShowHide.Begin();
    // The buttons' tweens start late, so their start values must apply from the beginning;
    // otherwise the buttons would be seen at full size first.
    sequence->FillsBackwards = true;
    sequence->Insert(0, ScaleFromTo(*this, 0.25f, 0.5f, 1, Ease::OutBack));
    sequence->Insert(0, FadeFromTo(*this, 0, 1, 0.2f, Ease::OutQuad));
    sequence->Insert(0.15f, Shake(*this));
    if (Element* const bar = Q("bottom-bar-content")) {
        sequence->Insert(0.15f, PosYFromTo(*bar, 94, 0, 0.2f));
    }
    // Scales and fades a button in from the time `at`. The buy button is opaque at 0.3 + 0.15 =
    // 0.45 seconds, just when the close button starts.
    const auto showButton = [&](const char* name, float at) {
        Element* const button = Q(name);
        if (!button) return;
        sequence->Insert(at, ScaleFromTo(*button, 0.2f, 0.55f, 1, Ease::OutBack));
        sequence->Insert(at, FadeFromTo(*button, 0, 1, 0.15f, Ease::OutQuad));
    };
    showButton("buy-button", 0.3f);
    showButton("close-button", 0.45f);
    sequence->OnComplete = std::move(done);
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Home_Panel_Teaser_Open");
    return sequence;
}

std::shared_ptr<engine::Sequence> NewBundleModal::HideSequence(Callback done, Direction) {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::Scale(*this, 0.5f, 0.25f, Ease::InBack));
    sequence->Insert(0, MarbolenTween::Fade(*this, 0, 0.25f, Ease::InCirc));
    // Both tweens take 0.25 seconds, so the panel has fully faded when `done` is called.
    sequence->OnComplete = std::move(done);
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Home_Panel_Teaser_Close");
    return sequence;
}

}  // namespace ui
