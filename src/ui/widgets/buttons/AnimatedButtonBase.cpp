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
    if (!AnimatedContainer && !Parts().empty()) AnimatedContainer = Parts().front().get();
    if (!_button) {
        _button = std::make_shared<toolkit::Button>();
        _button->AddClass("invisible-button");
        (ButtonContainer ? *ButtonContainer : *this).Add(_button);
        _press.SetTarget(_button.get());
    }
    TrovVisualElement::Bind();
}

void AnimatedButtonBase::SetIsEnabled(bool enabled) {
    _press.IsEnabled = enabled;
    EnableClass("button--disabled", !enabled);
}

MarbolenTween::Sequence AnimatedButtonBase::Play(Animation& animation, Scaling scale) {
    const auto sequence = animation.Begin();
    if (AnimatedContainer) sequence->Insert(0, scale(*AnimatedContainer));
    return sequence;
}

void AnimatedButtonBase::AnimateDown() {
    Play(AnimButtonPress, [](Element& e) { return MarbolenTween::ScaleFromTo(e, 0.25f, 1, 0.9f); });
}

void AnimatedButtonBase::AnimateLeave() {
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
