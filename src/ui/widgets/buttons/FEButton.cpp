/*
 * Implements simple buttons that flicker when they are used. The press handler turns input on the
 * inner `toolkit::Button` into a call of the virtual `Clicked`, which shows the notifier through
 * `ButtonPressed`; `FEButton` then runs its callback as well. The parts are looked up in the
 * document by type or name, and a missing part is skipped.
 */
#include "ui/widgets/buttons/FEButton.h"

#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

// The frame stays invisible until `Show` flickers it. `Restyle` applies a style or color that was
// set before the frame existed.
void ButtonInteractionNotifier::Bind() {
    if (Element* const frame = Q("frame")) frame->InlineStyle().SetOpacity(0);
    Restyle();
}

void ButtonInteractionNotifier::SetColour(const std::string& className) {
    _colour = className;
    Restyle();
}

void ButtonInteractionNotifier::SetStyle(Style style) {
    _style = style;
    Restyle();
}

void ButtonInteractionNotifier::Restyle() {
    Element* const frame = Q("frame");
    if (!frame) return;
    // Removes every class of the frame, including those from its document, so both the shape and
    // the color have to be added again.
    frame->ClearClasses();
    frame->AddClass(_style == Style::ROUND ? "interaction-notifier-round"
                                           : "interaction-notifier-default");
    frame->AddClass(_colour);
}

// Without a frame the returned sequence has no flicker in it, but callers still get a sequence.
MarbolenTween::Sequence ButtonInteractionNotifier::Show() {
    const auto flicker = _flicker.Begin();
    if (Element* const frame = Q("frame")) {
        flicker->Insert(0, MarbolenTween::FlickerInOut(*frame));
    }
    return flicker;
}

FEButtonPrimary::FEButtonPrimary() : _press(*this, {.ClickSound = AudioEvents::Click}) {
    // `Clicked` is virtual and resolved at the click, when the object is complete, so a subclass's
    // version runs although this is set in the base constructor.
    _press.OnClick = [this] { Clicked(); };
}

void FEButtonPrimary::Bind() { _press.SetTarget(Q<toolkit::Button>()); }

void FEButtonPrimary::ButtonPressed() {
    if (auto* const notifier = Q<ButtonInteractionNotifier>()) notifier->Show();
}

void FEButton::Clicked() {
    ButtonPressed();
    // Runs a copy, so the callback may replace or clear `Callback` while it is running.
    if (const auto callback = Callback) callback();
}

void FEButton::SetButtonText(const std::string& text) {
    if (auto* const button = Q<toolkit::Button>()) button->SetText(text);
}

void FEButton::SetLabel(const std::string& text) { WriteText(*this, "button-label", text); }

void FEButton::SetTextAlign(Style style) {
    if (auto* const button = Q<toolkit::Button>()) {
        button->InlineStyle().SetTextAlign(style == Style::CENTER ? toolkit::TextAlign::MiddleCenter
                                                                  : toolkit::TextAlign::MiddleLeft);
    }
}

void FEButton::SetButtonWidth(float width) {
    // The width isn't remembered: a call before the button has a parent has no effect.
    if (!Parent()) return;
    Parent()->InlineStyle().SetWidth(width == -1 ? toolkit::Length::Auto()
                                                 : toolkit::Length(width));
}

}  // namespace ui
