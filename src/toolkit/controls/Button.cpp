/*
 * Turns click and submit events into the controls' own reactions: a button sends itself a
 * ClickedEvent, while a toggle or foldout flips its value. Both of these update their looks in
 * SetValueWithoutNotify, so a silent change shows too. The foldout listens to its heading button
 * and so shares the button's limit of one press per frame.
 */
#include "toolkit/controls/Button.h"

#include "toolkit/core/Panel.h"

namespace toolkit {

Button::Button() {
    AddClass("ui-button");
    On<ClickEvent>([this](auto&) { Clicked(); }).Keep();
    On<SubmitEvent>([this](auto&) { Clicked(); }).Keep();
}

void Button::Clicked() {
    // The added 1 keeps 0 free for "no panel". Outside a panel there are no frames to compare, so
    // each press is sent.
    const uint64_t frame = GetPanel() ? GetPanel()->FrameNumber() + 1 : 0;
    if (frame != 0 && frame == _clickedIn) return;
    _clickedIn = frame;
    Send(ClickedEvent());
}

Toggle::Toggle() {
    AddClass("ui-toggle");
    auto mark = std::make_shared<Element>();
    mark->AddClass("ui-toggle__mark");
    mark->SetPicking(toolkit::Picking::Ignore);
    AddPart(std::move(mark));
    On<ClickEvent>([this](auto&) { SetValue(!Value()); }).Keep();
    On<SubmitEvent>([this](auto&) { SetValue(!Value()); }).Keep();
}

void Toggle::SetValueWithoutNotify(const bool& value) {
    Field::SetValueWithoutNotify(value);
    SetChecked(value);
}

Foldout::Foldout() {
    AddClass("ui-foldout");
    _heading->AddClass("ui-foldout__heading");
    _heading->OnClicked([this] { SetValue(!Value()); }).Keep();
    _content->AddClass("ui-foldout__content");
    AddPart(_heading);
    AddPart(_content);
    Foldout::SetValueWithoutNotify(true);
}

void Foldout::SetValueWithoutNotify(const bool& open) {
    Field::SetValueWithoutNotify(open);
    SetChecked(open);
    _content->InlineStyle().SetDisplay(open ? Display::Flex : Display::None);
}

void Foldout::DeclareAttributes(Attributes& attributes) const {
    Field::DeclareAttributes(attributes);
    attributes.Add("text", &Foldout::SetText);
}

}  // namespace toolkit
