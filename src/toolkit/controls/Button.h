#pragma once

#include "toolkit/controls/Field.h"

namespace toolkit {

/// Sent by a button to itself when it was pressed, once a frame at most.
struct ClickedEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};

/// A text or other content that can be pressed: by a click on it, or by a submit event.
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

/// On or off; a click changes it. While it is on, ":checked" matches it.
class Toggle : public Field<bool> {
public:
    Toggle();

    void SetValueWithoutNotify(const bool& value) override;
};

/// A heading that shows and hides what is below it. Its children are what it hides.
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
