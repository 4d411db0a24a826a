/*
 * Plays the opening logos and waits for the player to press start. Both screens report through
 * callbacks in `CallbackScreenData`: `Legal` at the end of its show sequence, `PressStart` from
 * its button.
 */
#include "screens/boot/BootScreens.h"

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using engine::Ease;

std::shared_ptr<engine::Sequence> Legal::ShowSequence(Callback done, Direction) {
    const auto sequence = _anim.Begin();
    // Each logo takes one second, half to fade in and half to fade out, and `at` is its start. The
    // second logo runs from 1 to 2.
    float at = 0;
    for (const char* const name : {"publisher-logos", "studio-logo"}) {
        auto& logo = MustQ(*this, name);
        // Hides the logo at once, since the second one would otherwise be visible until its fade
        // begins.
        logo.InlineStyle().SetOpacity(0);
        sequence->Insert(at, MarbolenTween::FadeFromTo(logo, 0, 1, 0.5f, Ease::OutQuad));
        sequence->Insert(at, MarbolenTween::ScaleFromTo(logo, 1, 0.75f, 1.15f, Ease::Linear));
        sequence->Insert(at + 0.5f, MarbolenTween::FadeFromTo(logo, 1, 0, 0.5f, Ease::InQuad));
        at += 1;
    }
    sequence->OnComplete = [data = Data(), done = std::move(done)] {
        if (done) done();
        if (data && data->OnShowCallback) data->OnShowCallback();
    };
    return sequence;
}

// Nothing is animated here; the sequence only carries `done` to its completion.
std::shared_ptr<engine::Sequence> Legal::HideSequence(Callback done, Direction) {
    const auto sequence = _anim.Begin();
    sequence->OnComplete = std::move(done);
    return sequence;
}

void PressStart::Bind() {
    Subs.Add(MustQ<toolkit::Button>(*this, "button-start").OnClicked(WithClickSound([this] {
        OnPressStart();
    })));
    MustQFromInstance<StandardButton>(*this, "button-login")
        .SetUp(StandardButtonStyle::Primary, "ID_LOGIN_BOOT_BASE_LOG_IN",
               [this] { HideSequence([this] { ShowSequence({}, {}); }, {}); });
    const auto breath = MarbolenTween::LetterSpacingFromTo(MustQ(*this, "label-start"), 0, 10, 3.5f,
                                                           Ease::InOutQuad);
    breath->Loops = -1;
    breath->LoopType = engine::LoopType::BackAndForth;
    // Ties the tween to the screen's other subscriptions, so it is killed with them.
    Subs.Add(base::Subscription([breath] { breath->Kill(); }));
}

// Missing data and a missing callback are logged separately, and the press then has no other
// effect.
void PressStart::OnPressStart() {
    const auto data = Data();
    if (!data) {
        engine::Log::Error("CallbackScreenData has not been set - wait for OnInit!");
    } else if (data->OnCompleteCallback) {
        data->OnCompleteCallback();
    } else {
        engine::Log::Error("CallbackScreenData OnCompleteCallback not set!");
    }
}

}  // namespace ui
