#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace toolkit {
class Slider;
}

namespace ui {

enum class SliderStateOption : int32_t { ShowSliderValue, Muted };
ENUM_NAMES(SliderStateOption, ShowSliderValue, Muted)

/// Sets a volume from 0 to 100, and keeps none itself. Its parts are the slider
/// "volume-slider__slider", the images "volume-slider__volume-off" and "volume-slider__volume-on",
/// and the label "volume-slider__muted-label".
class VolumeSlider final : public TrovVisualElement {
public:
    using ValueChanged = std::function<void(float value)>;

    void SetData(float value, SliderStateOption state = SliderStateOption::ShowSliderValue,
                 ValueChanged changed = {});
    void SetSliderState(SliderStateOption state);
    float SliderValue() const { return _value; }
    void SetSliderValue(float value);
    /// Sets who hears of a new value, only of what the player does.
    void SetOnValueChangedCallback(ValueChanged changed) { _changed = std::move(changed); }
    /// Called once the player lets go of the slider.
    std::function<void()> OnReleased;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    void ShowValue();

    SliderStateOption _state = SliderStateOption::ShowSliderValue;
    float _value = 42;
    ValueChanged _changed;
    std::shared_ptr<Element> _fill;  // from the track's beginning to the handle
};

}  // namespace ui
