/*
 * Links a toolkit text field to a data object in both directions: typed text goes into the data,
 * and property changes go to the field. `TextBox` owns one such object for its whole life, so
 * values set before `Bind` reach the field once it is bound.
 */
#include "ui/widgets/inputs/TrovTextField.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void TrovTextField::Bind() {
    auto& field = MustQ<toolkit::TextField>(*this);
    AddSubscription(field.On<toolkit::ChangeEvent<std::string>>([this](auto& change) {
        // Looks up the data on each change, so the text goes to the current data source; without
        // one it is dropped.
        if (auto* const data = DataSourceOfType()) data->SetText(change.New);
    }));
    RegisterPropertyChangeCallback("PlaceholderText", [&field](TrovTextFieldData& data) {
        field.SetPlaceholder(data.PlaceholderText());
    });
    RegisterPropertyChangeCallback(
        "Text", [&field](TrovTextFieldData& data) { field.SetValue(data.Text()); });
    RegisterPropertyChangeCallback(
        "MaxLength", [&field](TrovTextFieldData& data) { field.SetMaxLength(data.MaxLength()); });
}

void TextBox::Bind() {
    if (auto* const field = Q<TrovTextField>()) field->SetDataSource(_data);
    TrovVisualElement::Bind();
}

void TextBox::UpdateElement() { WriteText(*this, "text-box__title", _title); }

void TextBox::SetTitle(const std::string& title) {
    _title = title;
    UpdateElement();
}

void TextBox::SetOnValueChangedCallback(std::function<void(const std::string& text)> callback) {
    // Ends the old subscription first, so at most one callback is active. An empty function just
    // unsubscribes.
    _changes.End();
    if (callback) _changes = _data->TextAsObservable().Subscribe(std::move(callback));
}

void TextBox::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("title", &TextBox::SetTitle);
    attributes.Add("placeholder-text", &TextBox::SetPlaceholderText);
}

}  // namespace ui
