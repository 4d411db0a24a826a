#pragma once

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"

namespace toolkit {

/// A control with a value. Sends a `ChangeEvent<T>` when the value changes.
template <class T>
class Field : public Element {
public:
    Field() {
        _label->AddClass("ui-field__label");
        _label->InlineStyle().SetDisplay(Display::None);
        AddPart(_label);
    }

    const T& Value() const { return _value; }
    void SetValue(const T& value) {
        const T old = _value;
        SetValueWithoutNotify(value);
        if (_value != old) Send(ChangeEvent<T>(old, _value));
    }
    virtual void SetValueWithoutNotify(const T& value) { _value = value; }

    /// The control's own label. Only shown if it has a text.
    toolkit::Label& GetLabel() { return *_label; }
    void SetLabel(const std::string& text) {
        _label->SetText(text);
        _label->InlineStyle().SetDisplay(text.empty() ? Display::None : Display::Flex);
    }

    void DeclareAttributes(Attributes& attributes) const override {
        Element::DeclareAttributes(attributes);
        attributes.Add("label", &Field::SetLabel);
        DeclareLimits(attributes);
        attributes.Add("value", &Field::SetValue);
    }

protected:
    /// Declares the attributes that must be set before the value.
    virtual void DeclareLimits(Attributes& attributes) const {}

private:
    T _value{};
    std::shared_ptr<toolkit::Label> _label = std::make_shared<toolkit::Label>();
};

}  // namespace toolkit
