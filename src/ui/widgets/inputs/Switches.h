#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace toolkit {
class Slider;
}

namespace ui {

/// A switch with a text for each state: the knob "switch" and the labels "label-on" and
/// "label-off". The style sheet moves them for the class "toggle-switch--on".
class Toggle final : public VisualElementWithSubscriptions {
public:
    std::function<void(bool isOn)> Callback;  ///< called when the player taps it

    Toggle() { SetValue(true); }

    bool IsActive() const { return _isActive; }
    void SetValue(bool value);
    /// Empty texts leave the labels as they are.
    void SetData(bool value, const std::string& on = {}, const std::string& off = {});

protected:
    void Bind() override;

private:
    bool _isActive = true;
};

/// A `Toggle` with a description in the label "label".
class ToggleRow final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::string& label, bool value, const std::string& on = {},
                 const std::string& off = {}, std::function<void(bool isOn)> callback = {});
    void SetValue(bool value);
};

/// The toolkit's slider with a description, "slider-label", and its value, "slider-value-label".
class Slider final : public VisualElementWithSubscriptions {
public:
    bool ShouldRound = true;
    std::function<void(float value)> ValueChangeCallback;

    /// Without `low` or `high`, that end of the range stays the same.
    void SetData(float value, const std::string& label, std::optional<float> low = {},
                 std::optional<float> high = {});
    void SetValue(float value);

protected:
    void Bind() override;

private:
    toolkit::Slider* Field();
    void ShowValue(float value);
};

}  // namespace ui
