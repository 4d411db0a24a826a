/*
 * Runs the animations of a container that pops up and of a loading screen's background. The
 * container resets its first child to small and transparent and then tweens it to full size and
 * opacity. The background keeps two flags that say what should be visible: fades update them, and
 * attaching applies them without an animation.
 */
#include "ui/widgets/texts/AnimatedContainer.h"

namespace ui {

using engine::Ease;

void AnimatedContainer::AnimateSetup() {
    // The old animation must end before the start values are written, or it could overwrite them.
    _animShowHide.End();
    Element* const container = Container();
    if (!container) return;
    container->InlineStyle().SetOpacity(0);
    container->SetTransformScale({_scaleInFrom, _scaleInFrom, 1});
}

void AnimatedContainer::AnimateIn() {
    AnimateSetup();
    Element* const container = Container();
    if (!container) return;
    const auto sequence = _animShowHide.Begin();
    // Both tweens start after the same delay. With the default settings, the child is opaque after
    // 0.15 s but keeps growing until 0.3 s.
    sequence->Insert(_delay, MarbolenTween::Scale(*container, 1, _scaleInDuration, _scaleInEasing));
    sequence->Insert(_delay, MarbolenTween::Fade(*container, 1, _fadeInDuration, _fadeInEasing));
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
    // The sequence below fades the scrim too, so a separate scrim fade has to end first; otherwise
    // both would write the same opacity.
    _animShowHideScrim.End();
    const auto sequence = _animShowHide.Begin();
    for (const auto& [name, to] :
         {std::pair("loading-screen-background__background-image", background),
          std::pair("loading-screen-background__scrim", scrim)}) {
        if (auto* const part = Q(name)) {
            sequence->Insert(0, MarbolenTween::Fade(*part, to, seconds, ease));
        }
    }
    return sequence;
}

MarbolenTween::Sequence ScreenBackground::Show() {
    _isShowing = true;
    // Hiding leaves `_isScrimShowing` as it was, so a scrim that was on before comes back with the
    // background.
    return Fade(1, _isScrimShowing ? 1 : 0, 0.35f, Ease::OutCirc);
}

MarbolenTween::Sequence ScreenBackground::Hide() {
    _isShowing = false;
    return Fade(0, 0, 0.25f, Ease::InCirc);
}

void ScreenBackground::FadeScrim(float to, float seconds, Ease ease) {
    // The flag is set even if there is no scrim element yet, so that `OnAttach` and `Show` can
    // apply it later.
    _isScrimShowing = to > 0;
    auto* const scrim = Q("loading-screen-background__scrim");
    if (scrim)
        _animShowHideScrim.Begin()->Insert(0, MarbolenTween::Fade(*scrim, to, seconds, ease));
}

void ScreenBackground::ShowScrim() { FadeScrim(1, 0.35f, Ease::OutCirc); }

void ScreenBackground::HideScrim() { FadeScrim(0, 0.25f, Ease::InCirc); }

}  // namespace ui
