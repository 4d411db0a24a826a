/*
 * Keeps three kinds of on/off widget and their look in step. The container has no state besides
 * its style class, while the button and the tick box store a flag and draw from it. Presses flip
 * that flag first and then update the look, and the "is-on" attributes go through the same setters
 * as code does.
 */
#include "ui/widgets/inputs/ToggleContainer.h"

#include "toolkit/core/Attributes.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

void ToggleContainer::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-on", &ToggleContainer::SetIsOn);
}

ToggleContainerButton::ToggleContainerButton() {
    ButtonCallback = [this] {
        SetIsOn(!_isOn);
        // Runs after the flip, so it receives the new state. The copy keeps the function alive if
        // it replaces `ToggleCallback` while it runs.
        if (const auto callback = ToggleCallback) callback(_isOn);
    };
}

void ToggleContainerButton::UpdateElement() {
    AnimatedButtonBase::UpdateElement();
    // Applies the stored state again, because `SetIsOn` only stores it if the container part can't
    // be found yet.
    SetIsOn(_isOn);
}

void ToggleContainerButton::SetIsOn(bool on) {
    _isOn = on;
    if (auto* const container = Q("toggle-button__container")) {
        container->EnableClass("toggle-button--on", on);
    }
}

void ToggleContainerButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("is-on", &ToggleContainerButton::SetIsOn);
}

TickBox::TickBox() : _press(*this) {
    _press.OnClick = [this] { Toggle(); };
}

void TickBox::Bind() {
    // Adds the pressable element only while there is no target, so that binding again doesn't add
    // a second one.
    if (!_press.Target()) {
        const auto button = std::make_shared<Element>();
        button->AddClass("invisible-button");
        Add(button);
        _press.SetTarget(button.get());
    }
    TrovVisualElement::Bind();
}

void TickBox::Toggle() {
    _isChecked = !_isChecked;
    PlayAudioEvent(_isChecked ? AudioEvents::ToggleOn : AudioEvents::ToggleOff);
    Show(false);
}

void TickBox::Show(bool skipAnim) {
    constexpr float Quick = 0.15f, Slow = 0.25f;
    const auto sequence = _animToggle.Begin();
    const auto insert = [&](const char* name, auto tween, float at, float to, float seconds) {
        if (auto* const part = Q(name)) {
            sequence->Insert(at, tween(*part, to, seconds, Ease::OutCubic, 0, {}, false));
        }
    };
    // Checking moves the bars to 12 from 0 to 0.15 s, then opens the mask to 24 until 0.4 s.
    // Unchecking runs the other way round: the mask closes by 0.15 s, and the bars go back to 0 by
    // 0.3 s.
    const float bars = _isChecked ? 12 : 0, barsAt = _isChecked ? 0 : Quick;
    for (const char* name : {"top", "bot"})
        insert(name, MarbolenTween::Height, barsAt, bars, Quick);
    for (const char* name : {"left", "right"}) {
        insert(name, MarbolenTween::Width, barsAt, bars, Quick);
    }
    insert("icon-mask", MarbolenTween::Width, _isChecked ? Quick : 0, _isChecked ? 24 : 0,
           _isChecked ? Slow : Quick);
    if (skipAnim) sequence->Complete();
}

}  // namespace ui
