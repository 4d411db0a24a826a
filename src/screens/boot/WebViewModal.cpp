/*
 * Animates the frame of a web page and keeps the page, which the device draws, in place over it.
 * Both the show and the hide sequence come from `Begin`, which reports the page's rectangle on
 * updates and once more at the end. The buttons look up their callbacks in the data when they are
 * clicked, so these may be set after `Bind`.
 */
#include "screens/boot/WebViewModal.h"

#include "toolkit/controls/Button.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

void WebViewModal::OnInit() {
    // Keeps the frame from being seen before `ShowSequence` fades it in.
    InlineStyle().SetOpacity(0);
    SetVisible(Q("close-button-container"), Data()->ShowClose);
}

void WebViewModal::Bind() {
    const auto wire = [this](const char* name, std::function<void()> clicked) {
        auto* const button = Q<toolkit::Button>(name);
        if (button) AddSubscription(button->OnClicked(WithClickSound(std::move(clicked))));
    };
    wire("close-button", [this] { OnClosePressed(); });
    for (const auto& [name, action] : {std::pair{"reload-button", &WebViewData::OnReload},
                                       std::pair{"back-button", &WebViewData::OnBack},
                                       std::pair{"forward-button", &WebViewData::OnForward}}) {
        wire(name, [this, action] {
            if (const auto run = Data() ? (*Data()).*action : nullptr) run();
        });
    }
}

MarbolenTween::Sequence WebViewModal::Begin(Callback done) {
    const auto sequence = _animShowHide.Begin();
    // Keep the page aligned with its animated frame.
    const auto place = WhileAlive(*this, [this] { UpdateWebViewMargins(); });
    sequence->OnUpdate = place;
    sequence->OnComplete = [place, done = std::move(done)] {
        // Reports the final position before `done` runs, since `done` may take the screen away.
        place();
        if (done) done();
    };
    return sequence;
}

std::shared_ptr<engine::Sequence> WebViewModal::ShowSequence(Callback done, Direction) {
    const auto sequence = Begin(std::move(done));
    sequence->Insert(0, MarbolenTween::ScaleFromTo(*this, 0.25f, 0.5f, 1, Ease::OutBack));
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.2f, Ease::OutQuad));
    sequence->Insert(0.15f, MarbolenTween::Shake(*this));
    if (auto* const close = Q("close-button-container")) {
        // Its tweens start only at 0.15 seconds; until then the button would be visible at full
        // size.
        close->InlineStyle().SetOpacity(0);
        sequence->Insert(0.15f, MarbolenTween::ScaleFromTo(*close, 0.2f, 0.55f, 1, Ease::OutBack));
        sequence->Insert(0.15f, MarbolenTween::Fade(*close, 1, 0.15f, Ease::OutQuad));
    }
    return sequence;
}

std::shared_ptr<engine::Sequence> WebViewModal::HideSequence(Callback done, Direction) {
    const auto sequence = Begin(std::move(done));
    // The delay is as long as the cross turns in `OnClosePressed`. The frame then shrinks and
    // fades until 0.4 seconds.
    sequence->Insert(0.15f, MarbolenTween::Scale(*this, 0.5f, 0.25f, Ease::InBack));
    sequence->Insert(0.15f, MarbolenTween::Fade(*this, 0, 0.25f, Ease::InCirc));
    return sequence;
}

void WebViewModal::OnClosePressed() {
    if (auto* const cross = Q("x")) {
        MarbolenTween::Rotate(*cross, -180, 0.15f, Ease::InCirc);
        MarbolenTween::Scale(*cross, 0, 0.2f, Ease::OutCirc, 0.1f);
    }
    // A callback in the data takes the place of `Close`, so its owner becomes responsible for
    // closing the modal.
    if (const auto close = Data()->OnClose) return close();
    Close();
}

void WebViewModal::UpdateWebViewMargins() {
    auto* const page = Q("webview");
    if (!page || !GetPanel() || !Data() || !Data()->SetWebViewRect) return;
    const toolkit::Rect bound = page->WorldBound();
    const toolkit::Vector2 at = GetPanel()->PanelToScreen({bound.x, bound.y});
    // The size is converted as if it were a point, which relies on `PanelToScreen` only scaling:
    // at a factor of 2, 100 by 50 becomes 200 by 100. An offset in the conversion would be added
    // to the size as well.
    const toolkit::Vector2 size = GetPanel()->PanelToScreen({bound.width, bound.height});
    Data()->SetWebViewRect({at.x, at.y, size.x, size.y});
}

}  // namespace ui
