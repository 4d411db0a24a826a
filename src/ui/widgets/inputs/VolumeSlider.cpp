/*
 * Shows a volume on a toolkit slider, with a separate element that fills the track up to the
 * value. `_value` is the shared state: the player's changes and `SetSliderValue` both store it and
 * then call `ShowValue`. Only the player's changes go on to the owner's callback.
 */
#include "ui/widgets/inputs/VolumeSlider.h"

#include "toolkit/controls/Label.h"
#include "toolkit/controls/Slider.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void VolumeSlider::Bind() {
    const auto setImage = [this](const char* part, const char* key) {
        if (auto* const image = Q<TrovImage>(part)) image->SetImage(key);
    };
    setImage("volume-slider__volume-off", "icon-volume");
    setImage("volume-slider__volume-on", "icon-volume-1");
    WriteText(*this, "volume-slider__muted-label", SettingsStrings::Muted);
    if (auto* const slider = Q<toolkit::Slider>("volume-slider__slider")) {
        // Keeps the fill in a member, so that binding again doesn't insert a second one. It
        // ignores picking, so that it doesn't catch presses meant for the slider.
        if (!_fill) {
            _fill = std::make_shared<Element>();
            _fill->AddClass("volume-slider__fill");
            _fill->SetPicking(toolkit::Picking::Ignore);
            slider->Track().InsertPart(0, _fill);
        }
        AddSubscription(slider->On<toolkit::ChangeEvent<float>>([this](auto& change) {
            _value = change.New;
            ShowValue();
            // Calls a copy, because the callback may replace `_changed` while it runs.
            if (const auto changed = _changed) changed(change.New);
        }));
        AddSubscription(slider->Track().On<toolkit::PointerCaptureOutEvent>([this](auto&) {
            if (const auto released = OnReleased) released();
        }));
    }
    TrovVisualElement::Bind();
}

void VolumeSlider::ShowValue() {
    auto* const slider = Q<toolkit::Slider>("volume-slider__slider");
    if (!slider) return;
    // Sets the value without an event, since this also runs inside the change handler. The width
    // uses the value read back from the slider: with a range of 0 to 100, 30 gives a share of 0.3
    // and a width of 30 %. An empty range gives 0 instead of a division by zero.
    slider->SetValueWithoutNotify(_value);
    const float range = slider->High() - slider->Low();
    const float share = range > 0 ? (slider->Value() - slider->Low()) / range : 0;
    if (_fill) _fill->InlineStyle().SetWidth(toolkit::Length::Percent(share * 100));
}

void VolumeSlider::UpdateElement() {
    // Applies state and value again, as they may have been set before the slider part could be
    // found.
    SetSliderState(_state);
    ShowValue();
}

void VolumeSlider::SetData(float value, SliderStateOption state, ValueChanged changed) {
    SetSliderValue(value);
    SetSliderState(state);
    // Without a new callback the old one stays. To remove it, pass an empty function to
    // `SetOnValueChangedCallback`.
    if (changed) SetOnValueChangedCallback(std::move(changed));
}

void VolumeSlider::SetSliderState(SliderStateOption state) {
    _state = state;
    EnableClass("muted", state == SliderStateOption::Muted);
    EnableClass("show-slider-value", state == SliderStateOption::ShowSliderValue);
}

void VolumeSlider::SetSliderValue(float value) {
    _value = value;
    ShowValue();
}

void VolumeSlider::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("slider-state", &VolumeSlider::SetSliderState);
    attributes.Add("slider-value", &VolumeSlider::SetSliderValue);
}

}  // namespace ui
