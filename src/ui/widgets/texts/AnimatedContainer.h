/*
 * Declares two elements that animate their own parts. The container's setters all go through one
 * helper, which stores the value and restarts the pop-up once the element is initialized. The
 * background separates the wanted state, held in flags, from the tweens that lead to it.
 */
#pragma once

#include "toolkit/core/Attributes.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Makes its first child pop up when it is shown. Changing a setting repeats the animation.
class AnimatedContainer final : public TrovVisualElement {
public:
    void SetDelay(float seconds) { Change(_delay, seconds); }
    void SetScaleInFrom(float scale) { Change(_scaleInFrom, scale); }
    void SetScaleInDuration(float seconds) { Change(_scaleInDuration, seconds); }
    void SetScaleInEasing(engine::Ease ease) { Change(_scaleInEasing, ease); }
    void SetFadeInDuration(float seconds) { Change(_fadeInDuration, seconds); }
    void SetFadeInEasing(engine::Ease ease) { Change(_fadeInEasing, ease); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void AnimateSetup() override;
    void AnimateIn() override;

private:
    // Before initialization the value is only stored, so setting several attributes in a row
    // doesn't start an animation. Afterwards even an equal value restarts it, because nothing is
    // compared.
    template <class T>
    void Change(T& setting, T value) {
        setting = value;
        if (IsInitialized()) AnimateIn();
    }
    // Looked up on each use, so the child may be replaced between animations. Null if there are no
    // children, which callers must check.
    Element* Container() { return ChildCount() ? Children().front().get() : nullptr; }

    float _delay = 0, _scaleInFrom = 0.25f, _scaleInDuration = 0.3f, _fadeInDuration = 0.15f;
    engine::Ease _scaleInEasing = engine::Ease::OutBack, _fadeInEasing = engine::Ease::InCirc;
    Animation _animShowHide{*this};
};

/// The background of loading screens: "loading-screen-background__background-image", and on top of
/// it "loading-screen-background__scrim", which can be shown and hidden separately.
class ScreenBackground final : public VisualElementWithSubscriptions {
public:
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();
    void ShowScrim();
    void HideScrim();

protected:
    void OnAttach() override;

private:
    MarbolenTween::Sequence Fade(float background, float scrim, float seconds, engine::Ease ease);
    void FadeScrim(float to, float seconds, engine::Ease ease);

    bool _isShowing = false, _isScrimShowing = false;
    // Separate animations let the scrim start fading without replacing the sequence that `Show` or
    // `Hide` has returned.
    Animation _animShowHide{*this}, _animShowHideScrim{*this};
};

}  // namespace ui
