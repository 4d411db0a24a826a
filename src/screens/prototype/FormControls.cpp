/*
 * Implements form controls that write their state to child elements looked up by name, and skip
 * most parts that a document lacks. User input arrives through toolkit events, updates the control
 * and then goes to the listener through Notify. Setting a toggle or slider from code updates the
 * display without calling the listener. The chip selector builds on the dropdown: a chosen entry
 * goes through Put into a free place, and the chips are redrawn before listeners hear of it.
 */
#include "screens/prototype/FormControls.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Log.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/Slider.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using toolkit::Label;

void UIToggle::Bind() {
    SetStatus(_status);
    if (auto* const button = Q<toolkit::Button>("toggle-button")) {
        Subs.Add(button->OnClicked([this] {
            // The status changes first, so a listener that asks for Status() gets the new value.
            SetStatus(!_status);
            Notify(_status);
        }));
    }
}

void UIToggle::SetStatus(bool status) {
    _status = status;
    if (Element* const background = Q("toggle-bg")) {
        background->EnableClass(_offClass, !status);
        background->EnableClass(_onClass, status);
    }
    WriteText(*this, "toggle-label", status ? "ON" : "OFF");
    if (Element* const handle = Q("toggle-handle")) {
        handle->InlineStyle().SetLeft(toolkit::Length::Percent(status ? 46 : 2));
    }
}

// The old classes must go before their names are overwritten, because SetStatus only switches the
// classes it currently knows.
void UIToggle::SetColors(const std::string& on, const std::string& off) {
    if (Element* const background = Q("toggle-bg")) {
        background->RemoveClass(_onClass);
        background->RemoveClass(_offClass);
    }
    _onClass = on;
    _offClass = off;
    SetStatus(_status);
}

void UISlider::Bind() {
    SetSliderValue(_value);
    if (auto* const slider = Q<toolkit::Slider>()) {
        Subs.Add(slider->On<toolkit::ChangeEvent<float>>([this](const auto& change) {
            SetSliderValue(change.New);
            Notify(_value);
        }));
    }
}

// Fractions are cut towards zero: 3.9 becomes 3 and -3.9 becomes -3. The slider is set without
// notifying, as a change event would lead back here from the handler in Bind.
void UISlider::SetSliderValue(float value) {
    _value = std::trunc(value);
    if (auto* const slider = Q<toolkit::Slider>()) slider->SetValueWithoutNotify(_value);
    WriteText(*this, "slider-value-text", std::to_string(static_cast<int>(_value)));
}

void UIRadio::DrawButtons(const std::vector<std::string>& names) {
    Clear();
    for (const std::string& name : names) {
        const auto button = std::make_shared<toolkit::Button>(name);
        button->AddClass("ui-radio");
        // The name is copied because the list may be gone by the time of a click. The button is
        // captured as a plain pointer, since a shared one would make it own itself through its
        // handler.
        button
            ->OnClicked([this, chosen = button.get(), name] {
                for (const auto& other : Children()) {
                    other->EnableClass("ui-radio--on", other.get() == chosen);
                }
                Notify(name);
            })
            .Keep();
        Add(button);
    }
}

// The cast lets the const method Value() share this lookup.
toolkit::DropDown* UIDropdown::Field() const {
    return const_cast<UIDropdown*>(this)->Q<toolkit::DropDown>();
}

void UIDropdown::Bind() {
    if (auto* const field = Field()) {
        // Listeners get the index, not the text carried by the event.
        Subs.Add(field->On<toolkit::ChangeEvent<std::string>>([this](auto&) { Notify(Value()); }));
    }
}

int UIDropdown::Value() const { return Field() ? Field()->Index() : -1; }

void UIDropdown::DrawButtons(const std::vector<std::string>& names, int current) {
    auto* const field = Field();
    if (!field) return;
    field->SetChoices(names);
    // With three names, 2 shows the third, while 3 or -1 shows an empty text. An empty list makes
    // the default 0 unknown too.
    const bool isKnown = current >= 0 && current < static_cast<int>(names.size());
    field->SetValueWithoutNotify(isKnown ? names[current] : "");
}

void UIDropdown::SetValue(int index) {
    auto* const field = Field();
    // The field is tested first because the range check needs its choices. A missing field is
    // logged in the same way.
    if (!field || index < 0 || index >= static_cast<int>(field->Choices().size())) {
        engine::Log::Error("Dropdown cannot set value, index out of range. Index(i): " +
                           std::to_string(index));
        return;
    }
    field->SetIndex(index);
}

void UIDropdown::SetDisplayText(const std::string& text) {
    if (auto* const field = Field()) field->SetValueWithoutNotify(text);
}

void UIChipSelector::DrawLineUp(const std::string& name, int required, std::vector<Place> places,
                                const std::vector<std::string>& candidates) {
    _name = name;
    _required = required;
    _places = std::move(places);
    // Without places or without candidates there is nothing to choose, so the whole control is
    // hidden.
    SetVisible(this, !_places.empty() && !candidates.empty());
    ShowPlaces();
    auto* const choice = Q<UIDropdown>();
    if (!choice) return;
    SetVisible(choice, std::ranges::any_of(_places, &Place::Editable));
    choice->DrawButtons(candidates);
    choice->SetDisplayText("ADD");
    // Holds its own copy of the candidates, as it runs long after this call. The label returns to
    // "ADD" after each pick, and a pick is dropped when all places are filled.
    choice->ValueChangeEvent = [this, choice, candidates](int index) {
        if (index < 0) return;
        const auto free = std::ranges::find(_places, "", &Place::Value);
        choice->SetDisplayText("ADD");
        if (free != _places.end()) Put(free - _places.begin(), candidates[index]);
    };
}

// Both adding and clearing end here. Redrawing comes first, so OnLineUpStatusChange is called
// before the value listener. The list passed on includes empty places, so positions stay stable.
void UIChipSelector::Put(size_t place, const std::string& value) {
    _places[place].Value = value;
    ShowPlaces();
    std::vector<std::string> values;
    for (const Place& each : _places) values.push_back(each.Value);
    Notify(values);
}

void UIChipSelector::ShowPlaces() {
    int filled = 0;
    Element* const chips = Q("chips-container");
    if (chips) chips->Clear();
    for (size_t i = 0; i < _places.size(); ++i) {
        // Empty places get no chip but keep their index: with "A", "" and "B", the close button of
        // "B" clears place 2 and the title ends in (2/3).
        if (_places[i].Value.empty()) continue;
        ++filled;
        const auto chip = std::make_shared<Element>();
        chip->SetName("chip");
        chip->AddClass("chip");
        chip->Add(std::make_shared<Label>(_places[i].Value));
        if (_places[i].Editable) {
            const auto close = std::make_shared<toolkit::Button>("×");
            close->AddClass("closeBtn");
            close->OnClicked([this, i] { Put(i, ""); }).Keep();
            chip->Add(close);
        }
        if (chips) chips->Add(chip);
    }
    WriteText(*this, "lineup-title",
              _name + " (" + std::to_string(filled) + "/" + std::to_string(_places.size()) + ")");
    const bool isComplete = filled >= _required;
    // Reports only a crossing of the limit. With 2 required, going from 1 to 2 filled calls back
    // with true, 2 to 3 is silent, and dropping to 1 calls back with false.
    if (std::exchange(_isComplete, isComplete) == isComplete) return;
    if (const auto changed = OnLineUpStatusChange) changed(isComplete);
}

}  // namespace ui
