#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace toolkit {
class DropDown;
}

namespace ui {

/// The plain controls of the developers' tools. Their look is the sheet "TailwindStyleDoc".
template <class T>
class UIComponent : public VisualElementWithSubscriptions {
public:
    std::function<void(const T& value)> ValueChangeEvent;

protected:
    void Notify(const T& value) {
        if (const auto changed = ValueChangeEvent) changed(value);
    }
};

/// A switch: the button "toggle-button", and in it "toggle-bg" with "toggle-handle" and the label
/// "toggle-label".
class UIToggle final : public UIComponent<bool> {
public:
    bool Status() const { return _status; }
    void SetStatus(bool status);
    /// The classes that the background has from now on.
    void SetColors(const std::string& on, const std::string& off);

protected:
    void Bind() override;

private:
    bool _status = false;
    std::string _onClass = "bg-blue-500", _offClass = "bg-white";
};

/// Whole numbers: the toolkit's slider with the label "slider-value-text".
class UISlider final : public UIComponent<float> {
public:
    float Value() const { return _value; }
    void SetSliderValue(float value);

protected:
    void Bind() override;

private:
    float _value = 0;
};

/// One choice of several, told by its text.
class UIRadio final : public UIComponent<std::string> {
public:
    /// None of them is marked.
    void DrawButtons(const std::vector<std::string>& names);
};

/// A list that opens, of which one entry is shown: the toolkit's `DropDown`.
class UIDropdown final : public UIComponent<int> {
public:
    /// -1 for none.
    int Value() const;
    void DrawButtons(const std::vector<std::string>& names, int current = 0);
    /// What is no index is logged, and changes nothing.
    void SetValue(int index);
    /// In the place of the entry, until the next choice.
    void SetDisplayText(const std::string& text);

protected:
    void Bind() override;

private:
    toolkit::DropDown* Field() const;
};

/// A row of places that the player fills from a `UIDropdown`. Each that is filled is a chip in
/// "chips-container", whose button empties it if it may. The label "lineup-title" counts them.
class UIChipSelector final : public UIComponent<std::vector<std::string>> {
public:
    struct Place {
        std::string Value;  ///< empty where there is none
        bool Editable = true;
    };
    /// Whenever as many places are filled as must be, or no longer.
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
