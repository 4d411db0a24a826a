/*
 * Builds the sequences that bring the elements of a screen in or take them out one after the
 * other. The overloads for plain elements turn them into scale configs and pass them on to the
 * overloads for configs. There each config puts its main tween on the sequence, with a fade beside
 * it if requested, at a start time that grows from element to element. An object has one current
 * sequence, and `Begin` cancels it before it creates the next.
 */
#include "ui/core/utils/TrovAnim.h"

#include "engine/device/Log.h"
#include "toolkit/core/Element.h"

namespace ui {
namespace {

using engine::Ease;

MarbolenTween::Tween Move(const ElementAnimConfig& config) {
    // Every type but `MoveLeft` ends up at the right offset. The callers handle `Fade` and `Scale`
    // themselves, so those don't get here.
    const auto move = config.Type == AnimationType::MoveLeft ? MarbolenTween::LeftFromTo
                                                             : MarbolenTween::RightFromTo;
    return move(*config.Element, config.StartValue, config.EndValue, config.Duration, config.Ease,
                0, {}, false);
}

bool IsMissing(const ElementAnimConfig& config) {
    if (!config.Element) engine::Log::Warning(":: TrovAnim - an element to animate is missing");
    return !config.Element;
}

}  // namespace

// The member is already null when the cancel runs, so the old sequence can't be cancelled twice
// through it.
void TrovAnim::CancelAnim() { MarbolenTween::CancelAnim(std::exchange(_currentSequence, nullptr)); }

TrovAnim::Sequence TrovAnim::Begin(Callback callback, float timeScale) {
    CancelAnim();
    _currentSequence = MarbolenTween::MarbolenTweenSequence();
    _currentSequence->TimeScale = timeScale;
    _currentSequence->OnComplete = std::move(callback);
    return _currentSequence;
}

std::vector<ElementAnimConfig> TrovAnim::ConfigsOf(
    const std::vector<toolkit::Element*>& elements) const {
    std::vector<ElementAnimConfig> configs;
    for (toolkit::Element* element : elements) {
        // `ElementScaleSpeed` is used as a duration, so a larger value makes the elements scale
        // more slowly.
        configs.push_back(
            {.Element = element, .Type = AnimationType::Scale, .Duration = ElementScaleSpeed});
    }
    return configs;
}

TrovAnim::Sequence TrovAnim::CreateShowSequence(Callback callback, Direction direction,
                                                const std::vector<toolkit::Element*>& elements,
                                                float initialDelay) {
    return CreateShowSequence(std::move(callback), direction, ConfigsOf(elements), initialDelay);
}

TrovAnim::Sequence TrovAnim::CreateHideSequence(Callback callback, Direction direction,
                                                const std::vector<toolkit::Element*>& elements) {
    auto configs = ConfigsOf(elements);
    // Elements leave with an ease that starts slowly and speeds up towards the end.
    for (ElementAnimConfig& config : configs) config.Ease = Ease::InCirc;
    return CreateHideSequence(std::move(callback), direction, configs);
}

TrovAnim::Sequence TrovAnim::CreateShowSequence(Callback callback, Direction direction,
                                                const std::vector<ElementAnimConfig>& customConfigs,
                                                float initialDelay) {
    const Sequence sequence = Begin(std::move(callback), 1.25f);
    // Going forward, elements grow from 0 to 1; going back, they shrink from 1.25 to 1. The
    // direction affects only configs of type `Scale`.
    const float scaleFrom = direction == ScreenDirection::Backward ? 1.25f : 0;
    float at = initialDelay;
    for (const ElementAnimConfig& config : customConfigs) {
        // Skips the step at the end of the loop too, so a missing element leaves no gap in time
        // before the next one.
        if (IsMissing(config)) continue;
        toolkit::Element& element = *config.Element;
        // Hides the element at once, as its tweens may start much later and it would be visible
        // until then.
        element.InlineStyle().SetOpacity(0);
        // The delay moves only this element. With a step of 0.1, no initial delay and a delay of
        // 0.5 on the second of three elements, they start at 0, 0.6 and 0.2.
        const float start = at + config.Delay;
        switch (config.Type) {
            case AnimationType::Fade:
                sequence->Insert(
                    start, MarbolenTween::FadeFromTo(element, config.StartValue, config.EndValue,
                                                     config.Duration, config.Ease));
                break;
            case AnimationType::Scale:
                sequence->Insert(start, MarbolenTween::ScaleFromTo(element, config.Duration,
                                                                   scaleFrom, 1, config.Ease));
                break;
            default:
                sequence->Insert(start, Move(config));
        }
        // The fade starts together with the main tween but has its own duration and ease, which
        // fall back to common values if the config sets none.
        if (config.IncludeFade) {
            sequence->Insert(
                start, MarbolenTween::FadeFromTo(element, 0, 1,
                                                 config.FadeDuration.value_or(ElementOpacitySpeed),
                                                 config.FadeEase.value_or(Ease::OutCirc)));
        }
        at += ElementDelayStepIn;
    }
    return sequence;
}

TrovAnim::Sequence TrovAnim::CreateHideSequence(
    Callback callback, Direction direction, const std::vector<ElementAnimConfig>& customConfigs) {
    const Sequence sequence = Begin(std::move(callback), 1.5f);
    // Continues the movement of the show sequence: going forward, elements grow on from 1 to 1.25,
    // and going back, they shrink to 0.
    const float scaleTo = direction == ScreenDirection::Backward ? 0 : 1.25f;
    float at = 0;
    for (const ElementAnimConfig& config : customConfigs) {
        if (IsMissing(config)) continue;
        toolkit::Element& element = *config.Element;
        const float start = at + config.Delay;
        switch (config.Type) {
            case AnimationType::Fade:
                // Ignores the start and end values of the config, unlike the fade in the show
                // sequence, and goes from 1 to 0.
                sequence->Insert(
                    start, MarbolenTween::FadeFromTo(element, 1, 0, config.Duration, config.Ease));
                break;
            case AnimationType::Scale:
                sequence->Insert(start, MarbolenTween::ScaleFromTo(element, config.Duration, 1,
                                                                   scaleTo, config.Ease));
                break;
            default:
                // A move runs from its start value to its end value here as well, so a config for
                // hiding must give them in the order for leaving.
                sequence->Insert(start, Move(config));
        }
        if (config.IncludeFade) {
            sequence->Insert(
                start, MarbolenTween::FadeFromTo(element, 1, 0,
                                                 config.FadeDuration.value_or(ElementOpacitySpeed),
                                                 config.FadeEase.value_or(Ease::InCirc)));
        }
        // Hiding has its own step between elements, so it can run at another pace than showing.
        at += ElementDelayStepOut;
    }
    return sequence;
}

}  // namespace ui
