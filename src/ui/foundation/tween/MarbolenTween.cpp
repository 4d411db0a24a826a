#include "ui/foundation/tween/MarbolenTween.h"

#include "engine/core/World.h"
#include "ui/foundation/tween/Animate.h"

namespace ui::MarbolenTween {

namespace {

IAudioForTweens* audioForTweens = nullptr;

float Opacity(Element& element) { return element.ResolvedStyle().Opacity; }
void SetOpacity(Element& element, float opacity) { element.InlineStyle().SetOpacity(opacity); }

Tween FadeTo(Element& element, float to, Run run) {
    return Animate<float>(element, Opacity, SetOpacity, to, std::move(run));
}

/// Alternates between visible and invisible in `count` steps. The callback is called with the last
/// one.
Sequence Blink(Element& element, int count, float at, float interval, Callback callback) {
    Sequence sequence = MarbolenTweenSequence();
    for (int i = 0; i < count; ++i) {
        const float opacity = i % 2 == 0 ? 1 : 0;
        sequence->Insert(at, FadeTo(element, opacity,
                                    {0, Ease::OutCirc, 0, i == count - 1 ? callback : Callback()}));
        at += interval;
    }
    return sequence;
}

Sequence With(std::initializer_list<std::pair<float, Tween>> parts, Callback callback) {
    Sequence sequence = MarbolenTweenSequence();
    for (const auto& [at, part] : parts) sequence->Insert(at, part);
    sequence->OnComplete = std::move(callback);
    return sequence;
}

}  // namespace

IAudioForTweens* AudioForTweens() { return audioForTweens; }
void SetAudioForTweens(IAudioForTweens* audio) { audioForTweens = audio; }

Sequence MarbolenTweenSequence() { return engine::TweenSequence(); }

Sequence Func(Callback callback, float delay) {
    Sequence sequence = MarbolenTweenSequence();
    sequence->Delay = delay;
    sequence->AutoRelease = false;
    sequence->OnComplete = std::move(callback);
    return sequence;
}

void CancelAnim(const Sequence& anim) {
    if (anim) anim->Kill();
}

void Kill(const Element& target, bool complete) {
    engine::World::Current().Tweens.KillTarget(&target, complete);
}

Tween FadeFromTo(Element& element, float from, float to, float speed, Ease ease, float delay,
                 Callback callback) {
    return Animate<float>(element, From(from), SetOpacity, to,
                          {speed, ease, delay, std::move(callback)});
}

Sequence Fade(Element& element, float to, float speed, Ease ease, float delay, Callback callback) {
    return With({{delay, FadeTo(element, to, {speed, ease, 0, std::move(callback)})}}, {});
}

Tween FadeOut(Element& element, const FadeConfiguration& c, Callback callback) {
    return FadeFromTo(element, c.From, c.To, c.Speed, c.Ease, c.Delay, std::move(callback));
}

Tween FadeIn(Element& element, const FadeConfiguration& configuration, Callback callback) {
    return FadeOut(element, configuration, std::move(callback));
}

Sequence FlickerIn(Element& element, float delay, Callback callback) {
    return Blink(element, 3, delay, FlickerSpeed, std::move(callback));
}

Sequence FlickerOut(Element& element, float delay, float flickerAlpha, Callback callback) {
    return With({{delay, FadeTo(element, 0, {})},
                 {delay + FlickerSpeed, FadeTo(element, flickerAlpha, {})},
                 {delay + 2 * FlickerSpeed, FadeTo(element, 0, {.Done = std::move(callback)})}},
                {});
}

Sequence FlickerInOut(Element& element, float delay, Callback callback) {
    return Blink(element, 4, delay, FlickerSpeed, std::move(callback));
}

Sequence Flicker(Element& element, int flickers, float time, float delay, Callback callback,
                 bool endOnFullOpacity) {
    const int count = flickers + (endOnFullOpacity && flickers % 2 == 0 ? 1 : 0);
    return Blink(element, count, delay, flickers ? time / static_cast<float>(flickers) : 0,
                 std::move(callback));
}

Sequence FlickerInWithAudio(Element& element, int flickers, float delay, const std::string& sound,
                            Callback callback) {
    if (!sound.empty() && audioForTweens) audioForTweens->PlaySoundForTween(sound);
    return Blink(element, flickers < 0 ? 0 : flickers | 1, delay, FlickerSpeed,
                 std::move(callback));
}

Sequence FlickerInWithAudio(Element& element, float delay, const std::string& sound,
                            Callback callback) {
    if (!sound.empty()) {
        element
            .Schedule([sound](toolkit::TimerState) {
                if (audioForTweens) audioForTweens->PlaySoundForTween(sound);
            })
            ->StartingIn(std::trunc(delay * 1000));
    }
    return FlickerIn(element, delay, std::move(callback));
}

Sequence ScreenIn(Element& screen, Callback callback) {
    return With({{0, Scale(screen, 1, 0, Ease::Linear)},
                 {0, TopFromTo(screen, 200, 0, 0.45f, Ease::OutBack)},
                 {0, FadeFromTo(screen, 0, 1, 0.25f, Ease::OutQuad)}},
                std::move(callback));
}

Sequence ScreenInBack(Element& screen, Callback callback) {
    return With({{0, ScaleFromTo(screen, 0.45f, 0.45f, 1, Ease::OutBack)},
                 {0, FadeFromTo(screen, 0, 1, 0.25f, Ease::OutQuad)}},
                std::move(callback));
}

Sequence ScreenOut(Element& screen, Callback callback) {
    return With({{0, Scale(screen, 0.45f, 0.35f, Ease::InBack)},
                 {0.2f, Fade(screen, 0, 0.15f, Ease::InQuad)}},
                std::move(callback));
}

Sequence ScreenOutBack(Element& screen, Callback callback) {
    return With(
        {{0, Top(screen, 200, 0.35f, Ease::InBack)}, {0.2f, Fade(screen, 0, 0.15f, Ease::InQuad)}},
        std::move(callback));
}

}  // namespace ui::MarbolenTween
