#pragma once

#include "toolkit/controls/Field.h"

namespace toolkit {

/// Sent by a button to itself when it is pressed, at most once per frame.
struct ClickedEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};

/// A text or other content that can be pressed, with a click or a submit event.
class Button : public TextElement {
public:
    Button();
    explicit Button(const std::string& text) : Button() { SetText(text); }

    base::Subscription OnClicked(std::function<void()> clicked) {
        return On<ClickedEvent>([clicked = std::move(clicked)](auto&) { clicked(); });
    }

private:
    void Clicked();

    uint64_t _clickedIn = 0;  // frame number
};

/// An on/off switch that a click toggles. While it is on, it matches ":checked" in style sheets.
class Toggle : public Field<bool> {
public:
    Toggle();

    void SetValueWithoutNotify(const bool& value) override;
};

/// A heading that shows or hides the foldout's children when it is clicked.
class Foldout : public Field<bool> {
public:
    Foldout();

    Element& ContentContainer() override { return *_content; }
    void SetValueWithoutNotify(const bool& open) override;
    void SetText(const std::string& text) { _heading->SetText(text); }

    void DeclareAttributes(Attributes& attributes) const override;

private:
    std::shared_ptr<Button> _heading = std::make_shared<Button>();
    ElementPtr _content = std::make_shared<Element>();
};

}  // namespace toolkit
