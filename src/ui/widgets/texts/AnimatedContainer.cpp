#include "ui/widgets/texts/AnimatedContainer.h"

namespace ui {

using engine::Ease;

void AnimatedContainer::AnimateSetup() {
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    Element* const container = Container();
    if (!container) return;
    container->InlineStyle().SetOpacity(0);
    container->SetTransformScale({_scaleInFrom, _scaleInFrom, 1});
}

void AnimatedContainer::AnimateIn() {
    AnimateSetup();
    Element* const container = Container();
    if (!container) return;
    _animShowHide = MarbolenTween::MarbolenTweenSequence();
    _animShowHide->Insert(_delay,
                          MarbolenTween::Scale(*container, 1, _scaleInDuration, _scaleInEasing));
    _animShowHide->Insert(_delay,
                          MarbolenTween::Fade(*container, 1, _fadeInDuration, _fadeInEasing));
}

void AnimatedContainer::Dispose() {
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    TrovVisualElement::Dispose();
}

void AnimatedContainer::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("delay", &AnimatedContainer::SetDelay);
    attributes.Add("scale-in-from", &AnimatedContainer::SetScaleInFrom);
    attributes.Add("scale-in-duration", &AnimatedContainer::SetScaleInDuration);
    attributes.Add("scale-in-easing", &AnimatedContainer::SetScaleInEasing);
    attributes.Add("fade-in-duration", &AnimatedContainer::SetFadeInDuration);
    attributes.Add("fade-in-easing", &AnimatedContainer::SetFadeInEasing);
}

void ScreenBackground::OnAttach() {
    if (auto* const background = Q("loading-screen-background__background-image")) {
        background->InlineStyle().SetOpacity(_isShowing ? 1 : 0);
    }
    if (auto* const scrim = Q("loading-screen-background__scrim")) {
        scrim->InlineStyle().SetOpacity(_isShowing && _isScrimShowing ? 1 : 0);
    }
}

MarbolenTween::Sequence ScreenBackground::Fade(float background, float scrim, float seconds,
                                               Ease ease) {
    MarbolenTween::CancelAnim(_animShowHide);
    MarbolenTween::CancelAnim(std::exchange(_animShowHideScrim, nullptr));
    _animShowHide = MarbolenTween::MarbolenTweenSequence();
    for (const auto& [name, to] :
         {std::pair("loading-screen-background__background-image", background),
          std::pair("loading-screen-background__scrim", scrim)}) {
        if (auto* const part = Q(name)) {
            _animShowHide->Insert(0, MarbolenTween::Fade(*part, to, seconds, ease));
        }
    }
    return _animShowHide;
}

MarbolenTween::Sequence ScreenBackground::Show() {
    _isShowing = true;
    return Fade(1, _isScrimShowing ? 1 : 0, 0.35f, Ease::OutCirc);
}

MarbolenTween::Sequence ScreenBackground::Hide() {
    _isShowing = false;
    return Fade(0, 0, 0.25f, Ease::InCirc);
}

void ScreenBackground::FadeScrim(float to, float seconds, Ease ease) {
    _isScrimShowing = to > 0;
    auto* const scrim = Q("loading-screen-background__scrim");
    if (!scrim) return;
    MarbolenTween::CancelAnim(_animShowHideScrim);
    _animShowHideScrim = MarbolenTween::Fade(*scrim, to, seconds, ease);
}

void ScreenBackground::ShowScrim() { FadeScrim(1, 0.35f, Ease::OutCirc); }

void ScreenBackground::HideScrim() { FadeScrim(0, 0.25f, Ease::InCirc); }

void ScreenBackground::Dispose() {
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    MarbolenTween::CancelAnim(std::exchange(_animShowHideScrim, nullptr));
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
