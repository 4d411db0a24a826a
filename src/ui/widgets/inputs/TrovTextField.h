#pragma once

#include "base/Observable.h"
#include "toolkit/controls/TextField.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

class TrovTextFieldData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override { _text.SetValue(Text()); }
    /// Emits the current text, and then every new one.
    base::Observable<std::string> TextAsObservable() const { return _text; }

    UI_PROP(std::string, PlaceholderText)
    UI_PROP(std::string, Text)
    /// In characters; -1 for no limit.
    UI_PROP(int, MaxLength, -1)

private:
    const base::BehaviorSubject<std::string> _text;
};

/// A text field that shows the text of its data, and stores what the player types there. It
/// contains the toolkit's text field, which has several lines if the document sets `multiline`.
class TrovTextField final : public VisualElementWithSubscriptionsOf<TrovTextFieldData> {
protected:
    void Bind() override;
};

/// A text field with a title. Its parts are the label "text-box__title" and a `TrovTextField`. The
/// document "TextArea" is a variant with several lines.
class TextBox final : public TrovVisualElement {
public:
    void SetTitle(const std::string& title);
    void SetPlaceholderText(const std::string& text) { _data->SetPlaceholderText(text); }
    std::string GetValue() const { return _data->Text(); }
    void SetValue(const std::string& value) { _data->SetText(value); }
    /// The callback receives the current text at once, and then every new one.
    void SetOnValueChangedCallback(std::function<void(const std::string& text)> callback);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    std::string _title;
    const std::shared_ptr<TrovTextFieldData> _data = std::make_shared<TrovTextFieldData>();
    base::Subscription _changes;
};

}  // namespace ui
