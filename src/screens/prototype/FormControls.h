#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace toolkit {
class DropDown;
}

namespace ui {

/// Base class of the form controls of developer tools. They are styled by the sheet
/// "TailwindStyleDoc".
template <class T>
class UIComponent : public VisualElementWithSubscriptions {
public:
    std::function<void(const T& value)> ValueChangeEvent;

protected:
    void Notify(const T& value) {
        if (const auto changed = ValueChangeEvent) changed(value);
    }
};

/// A toggle switch: the button "toggle-button" with "toggle-bg", which contains "toggle-handle" and
/// the label "toggle-label".
class UIToggle final : public UIComponent<bool> {
public:
    bool Status() const { return _status; }
    void SetStatus(bool status);
    /// Sets the style classes of the background for both states.
    void SetColors(const std::string& on, const std::string& off);

protected:
    void Bind() override;

private:
    bool _status = false;
    std::string _onClass = "bg-blue-500", _offClass = "bg-white";
};

/// A slider for whole numbers: the toolkit's slider and the label "slider-value-text".
class UISlider final : public UIComponent<float> {
public:
    float Value() const { return _value; }
    void SetSliderValue(float value);

protected:
    void Bind() override;

private:
    float _value = 0;
};

/// A group of radio buttons. The value is the text of the selected one.
class UIRadio final : public UIComponent<std::string> {
public:
    /// Replaces the buttons. None of the new ones is selected.
    void DrawButtons(const std::vector<std::string>& names);
};

/// A drop-down list, based on the toolkit's `DropDown`. The value is the index of the selected
/// entry.
class UIDropdown final : public UIComponent<int> {
public:
    /// Returns -1 if nothing is selected.
    int Value() const;
    void DrawButtons(const std::vector<std::string>& names, int current = 0);
    /// Logs an error and does nothing if `index` is out of range.
    void SetValue(int index);
    /// Shows `text` instead of the selected entry, until another one is selected.
    void SetDisplayText(const std::string& text);

protected:
    void Bind() override;

private:
    toolkit::DropDown* Field() const;
};

/// A lineup of slots that the user fills from a `UIDropdown`. Each filled slot is shown as a chip
/// in "chips-container", with a button that clears the slot if it is editable. The label
/// "lineup-title" shows how many slots are filled.
class UIChipSelector final : public UIComponent<std::vector<std::string>> {
public:
    struct Place {
        std::string Value;  ///< empty if the slot is
        bool Editable = true;
    };
    /// Called when the number of filled slots reaches the required one, or falls below it.
    std::function<void(bool isComplete)> OnLineUpStatusChange;

    bool Status() const { return _isComplete; }
    void DrawLineUp(const std::string& name, int required, std::vector<Place> places,
                    const std::vector<std::string>& candidates);

private:
    void Put(size_t place, const std::string& value);
    void ShowPlaces();

    std::string _name;
    int _required = 0;
    std::vector<Place> _places;
    bool _isComplete = false;
};

}  // namespace ui
