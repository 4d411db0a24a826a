/*
 * Connects switches and sliders to their owner's callbacks and keeps their labels current. A press
 * on a toggle changes its value and then calls back, while setting its value from code stays
 * silent. A slider takes its displayed value from the field's change events or straight from its
 * setters. Missing parts are tolerated, so a layout may leave out labels or the control itself.
 */
#include "ui/widgets/inputs/Switches.h"

#include <cmath>

#include "base/CompositeFormat.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Slider.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/FEButton.h"

namespace ui {

namespace {

void Write(toolkit::Element& element, const char* label, const std::string& text) {
    auto* const found = element.Q<toolkit::Label>(label);
    // An empty text keeps what the label already shows, so callers can pass one to retain the text
    // from the layout.
    if (found && !text.empty()) found->SetText(text);
}

}  // namespace

void Toggle::Bind() {
    auto* const button = Q<toolkit::Button>();
    if (!button) return;
    Subs.Add(button->OnClicked([this] {
        // Flipped first, so the sound and the callback get the new state: a press on an inactive
        // toggle plays the sound for on and passes true.
        SetValue(!_isActive);
        PlayAudioEvent(_isActive ? AudioEvents::ToggleOn : AudioEvents::ToggleOff);
        if (auto* const notifier = Q<ButtonInteractionNotifier>()) notifier->Show();
        if (const auto callback = Callback) callback(_isActive);
    }));
}

void Toggle::SetValue(bool value) {
    _isActive = value;
    EnableClass("toggle-switch--on", value);
}

void Toggle::SetData(bool value, const std::string& on, const std::string& off) {
    Write(*this, "label-on", on);
    Write(*this, "label-off", off);
    SetValue(value);
}

void ToggleRow::SetData(const std::string& label, bool value, const std::string& on,
                        const std::string& off, std::function<void(bool isOn)> callback) {
    Write(*this, "label", label);
    auto* const toggle = Q<Toggle>();
    if (!toggle) return;
    // Without a toggle this isn't reached and the callback is dropped. Setting the value below
    // doesn't call it.
    toggle->Callback = std::move(callback);
    toggle->SetData(value, on, off);
}

void ToggleRow::SetValue(bool value) {
    if (auto* const toggle = Q<Toggle>()) toggle->SetValue(value);
}

toolkit::Slider* Slider::Field() { return Q<toolkit::Slider>(); }

void Slider::Bind() {
    auto* const field = Field();
    if (!field) return;
    Subs.Add(field->On<toolkit::ChangeEvent<float>>([this](auto& change) {
        ShowValue(change.New);
        if (const auto callback = ValueChangeCallback) callback(change.New);
    }));
    // Searched for first, so that binding again reuses the notifier instead of adding a second one
    // to the handle.
    auto* notifier = field->Handle().Q<ButtonInteractionNotifier>();
    if (!notifier) notifier = &AddInstance<ButtonInteractionNotifier>(field->Handle());
    notifier->SetStyle(ButtonInteractionNotifier::Style::ROUND);
    Subs.Add(field->On<toolkit::PointerDownEvent>([notifier](auto&) { notifier->Show(); }));
}

void Slider::ShowValue(float value) {
    Write(*this, "slider-value-label",
          base::CompositeFormat(base::Culture::Device(), "{0}",
                                ShouldRound ? std::nearbyint(value) : value));
}

void Slider::SetData(float value, const std::string& label, std::optional<float> low,
                     std::optional<float> high) {
    Write(*this, "slider-label", label);
    if (auto* const field = Field()) {
        // The bounds come before the value, which may lie outside the old range: 5 fits a new
        // range of 0 to 10 but not a previous one of 0 to 1. An omitted bound stays as it is.
        if (low) field->SetLow(*low);
        if (high) field->SetHigh(*high);
        field->SetValueWithoutNotify(value);
    }
    ShowValue(value);
}

void Slider::SetValue(float value) {
    // Written directly, so the label is right even if there is no field or it raises no change
    // event.
    ShowValue(value);
    if (auto* const field = Field()) field->SetValue(value);
}

}  // namespace ui
