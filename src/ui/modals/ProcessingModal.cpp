/*
 * Lets overlapping requests share one modal. `OnInit` counts a request before `Show` runs, so
 * `Show` recognises the first one by a count of 1. Being open and being seen are separate: the
 * modal is open at once, while a sequence makes it visible after the delay.
 */
#include "ui/modals/ProcessingModal.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace ui {

/// Returns true for notices without buttons, which say what the player is waiting for.
static bool IsNotice(const ScreenBase& overlay) {
    // The cast gives null for overlays with other data, which are therefore no notices.
    const auto data = std::dynamic_pointer_cast<ModalConfirmationScreenData>(overlay.GetData());
    return data && !data->OnConfirmClicked && !data->IncludeCancelButton;
}

ProcessingScreenData::ProcessingScreenData() {
    IncludeBlockingScrim = false;  // the modal has its own
    // Each request must reach the open modal to be counted there.
    IgnoreDuplicates = false;
    UpdateExisting = true;
    IsInSnapshots = false;  // nothing would close it after a restore
    // Does nothing, so going back can't dismiss the modal while a request is running.
    OnBackOverride = [] {};
}

void ProcessingModal::OnInit() {
    ++_requests;
    WriteText(*this, "processing__label", CommonStrings::ProcessingText);
}

void ProcessingModal::Show(Callback done, Direction, bool) {
    Build();
    const float delay = Data()->Delay.value_or(1);
    const double from = engine::Time().time + delay;
    // A further request can only make the modal visible sooner.
    if (_requests == 1 || from < _seenFrom) {
        // A request with 3 seconds at time 0 sets this to 3. One with the default delay at 0.5
        // gives 1.5 and restarts the sequence; another at 1 gives 2 and changes nothing.
        _seenFrom = from;
        if (_requests == 1) {
            PlaceBehindNotice();
            SetIsSeen(false);
        }
        const auto sequence = _animShow.Begin();
        sequence->InsertCallback(delay, [this] { SetIsSeen(true); });
        if (Element* const background = Q("processing__background")) {
            sequence->Insert(delay, MarbolenTween::FadeFromTo(*background, 0, 1, 0.25f));
        }
    }
    // Doesn't wait for the delay: the modal counts as shown while it is still invisible.
    if (done) done();
}

void ProcessingModal::PlaceBehindNotice() {
    for (const auto& overlay : ScreenManager::Instance()->OverlayScreens()) {
        if (!IsNotice(*overlay)) continue;
        // A notice's scrim lies below the notice, so the modal goes behind the scrim if there is
        // one.
        return PlaceBehind(overlay->BlockingScrim ? *overlay->BlockingScrim : *overlay);
    }
}

void ProcessingModal::Hide(Callback done, Direction) {
    _requests = 0;
    // Comes before hiding, because the sequence holds the callback that makes the modal visible.
    _animShow.End();
    SetIsSeen(false);
    if (done) done();
}

void ProcessingModal::SetIsSeen(bool seen) {
    if (Element* const background = Q("processing__background")) {
        background->InlineStyle().SetBackgroundColor(seen ? _shown : _hidden);
    }
    SetVisible(Q("processing__content"), seen);
}

void ProcessingModal::DeclareAttributes(toolkit::Attributes& attributes) const {
    Screen::DeclareAttributes(attributes);
    attributes.Add("scrim-start-color", &ProcessingModal::SetScrimStartColor);
    attributes.Add("scrim-end-color", &ProcessingModal::SetScrimEndColor);
}

}  // namespace ui
