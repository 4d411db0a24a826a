/*
 * Gives a widget press, show and hide animations by laying an invisible button over its parts. The
 * press helper listens to that button and calls back into the Animate methods, which scale one
 * part through Play. Bind creates the button once, and CoverParts puts it back whenever it has
 * been detached.
 */
#include "ui/widgets/buttons/AnimatedButtonBase.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

AnimatedButtonBase::AnimatedButtonBase() : _press(*this, {.ClickSound = AudioEvents::Click}) {
    _press.AnimateDown = [this] { AnimateDown(); };
    _press.AnimateLeave = [this] { AnimateLeave(); };
    _press.AnimateUp = [this] { AnimateUp(); };
}

void AnimatedButtonBase::Bind() {
    // A container chosen beforehand is kept; otherwise the first part is the one that moves.
    if (!AnimatedContainer && !Parts().empty()) AnimatedContainer = Parts().front().get();
    if (!_button) {
        _button = std::make_shared<toolkit::Button>();
        _button->AddClass("invisible-button");
        _press.SetTarget(_button.get());
        _cover = Schedule([this](auto) { CoverParts(); });
        // The button is detached together with the widget, or when others replace the widget's
        // content. In the second case, it has to be added again.
        _uncovered = _button->On<toolkit::DetachEvent>([this](auto&) { _cover->ExecuteLater(0); });
    }
    // Bind may run repeatedly: CoverParts does nothing while the button has a parent.
    CoverParts();
    TrovVisualElement::Bind();
}

void AnimatedButtonBase::CoverParts() {
    if (_button->Parent()) return;
    Element* const container = StillThere(ButtonContainer);
    (container ? *container : *this).Add(_button);
}

toolkit::Element* AnimatedButtonBase::StillThere(const Element* part) {
    Element* found = nullptr;
    // The stored pointer is just compared with elements found in the tree and is never
    // dereferenced, so it may point to an element that is gone. Null matches nothing.
    Walk([&](Element& each) {
        if (&each == part) found = &each;
        return !found;
    });
    return found;
}

toolkit::Element* AnimatedButtonBase::WhatMoves() {
    // Content may have been replaced since Bind, so the choice is checked at each animation, with
    // the first part as fallback.
    if (Element* const chosen = StillThere(AnimatedContainer)) return chosen;
    return Parts().empty() ? nullptr : Parts().front().get();
}

void AnimatedButtonBase::SetIsEnabled(bool enabled) {
    _press.IsEnabled = enabled;
    EnableClass("button--disabled", !enabled);
}

MarbolenTween::Sequence AnimatedButtonBase::Play(Animation& animation, Scaling scale) {
    const auto sequence = animation.Begin();
    // Without a part to move, the sequence stays empty but is still returned, so callers can use
    // it either way.
    if (Element* const part = WhatMoves()) sequence->Insert(0, scale(*part));
    return sequence;
}

void AnimatedButtonBase::AnimateDown() {
    Play(AnimButtonPress, [](Element& e) { return MarbolenTween::ScaleFromTo(e, 0.25f, 1, 0.9f); });
}

void AnimatedButtonBase::AnimateLeave() {
    // Unlike the other two press animations, this one names no starting scale, so a press that is
    // broken off can return to 1 from wherever it stands.
    Play(AnimButtonPress, [](Element& e) { return MarbolenTween::Scale(e, 1, 0.15f); });
}

void AnimatedButtonBase::AnimateUp() {
    Play(AnimButtonPress,
         [](Element& e) { return MarbolenTween::ScaleFromTo(e, 0.25f, 0.9f, 1, Ease::OutBack); });
}

MarbolenTween::Sequence AnimatedButtonBase::Show(bool skipAnim) {
    const auto sequence = Play(AnimShowHide, [](Element& e) {
        return MarbolenTween::ScaleFromTo(e, 0.25f, 0, 1, Ease::OutBack);
    });
    // Skipping completes the same sequence at once, so the part ends at full scale and the caller
    // still gets a sequence.
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence AnimatedButtonBase::Hide(bool skipAnim) {
    const auto sequence = Play(
        AnimShowHide, [](Element& e) { return MarbolenTween::Scale(e, 0, 0.15f, Ease::OutBack); });
    if (skipAnim) sequence->Complete();
    return sequence;
}

void AnimatedButtonBase::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-enabled", &AnimatedButtonBase::SetIsEnabled);
}

}  // namespace ui
