#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace toolkit {
class Slider;
}

namespace ui {

enum class SliderStateOption : int32_t { ShowSliderValue, Muted };
ENUM_NAMES(SliderStateOption, ShowSliderValue, Muted)

/// A slider for a volume from 0 to 100, which the owner has to save. Its parts are the slider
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
    /// Sets the callback for changes that the player makes.
    void SetOnValueChangedCallback(ValueChanged changed) { _changed = std::move(changed); }
    /// Called when the player releases the slider.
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
    std::shared_ptr<Element> _fill;  // from the start of the track to the handle
};

}  // namespace ui
