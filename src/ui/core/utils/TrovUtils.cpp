/*
 * Builds rich text tags, parses colors and creates tweens that move an element through its inline
 * translation. The four translate functions differ only in their axis and in where the start value
 * comes from, and share the template Translate. Shake writes x and y together, so it conflicts
 * with a translate tween that runs on the same element at the same time.
 */
#include "ui/core/utils/TrovUtils.h"

#include "engine/device/Log.h"
#include "toolkit/look/ReadText.h"
#include "ui/foundation/tween/Animate.h"

namespace ui::TrovUtils {
namespace {

using engine::Ease;
using toolkit::Element;
using toolkit::Length;
using toolkit::Translation;

// `Axis` selects x or y at compile time, and `from` is a function that yields the start value.
template <Length Translation::*Axis, class Get>
MarbolenTween::Tween Translate(Element& element, Get from, float to, bool isPercentage,
                               MarbolenTween::Run run) {
    const toolkit::Unit unit = isPercentage ? toolkit::Unit::Percent : toolkit::Unit::Pixel;
    return MarbolenTween::Animate<float>(
        element, from,
        [unit](Element& e, float value) {
            // The translation is read anew for each update and only one axis is replaced. If y is
            // 20 while x moves to 100, y stays at 20 or follows its own tween.
            Translation next = e.InlineStyle().Translate();
            next.*Axis = Length(value, unit);
            e.InlineStyle().SetTranslate(next);
        },
        to, std::move(run));
}

template <Length Translation::*Axis>
float Now(Element& element) {
    // Gives the number without its unit, so the unit that the element already uses has to agree
    // with `isPercentage`.
    return (element.InlineStyle().Translate().*Axis).Value;
}

}  // namespace

std::string ColorizeText(const std::string& message, const std::string& hexColor) {
    return "<color=" + hexColor + ">" + message + "</color>";
}

std::string Highlight(const std::string& message) { return ColorizeText(message, "#79FFFF"); }

toolkit::Color HexToColor(std::string_view text) {
    const std::string_view digits = text.substr(text.starts_with('#') ? 1 : 0);
    toolkit::Color color = toolkit::Color::Black;
    // The length is checked first, so a short form such as "#FFF" is rejected whatever ParseColor
    // accepts. Both "79FFFF" and "#79FFFF" are parsed as "#79FFFF".
    if ((digits.size() != 6 && digits.size() != 8) ||
        !toolkit::ParseColor("#" + std::string(digits), color)) {
        engine::Log::Error("Invalid Hex String");
    }
    return color;
}

void AddUsageHints(Element* element, uint32_t usageHints) {
    // Adds to the hints that the element already has instead of replacing them.
    if (element) element->SetUsageHints(element->UsageHints() | usageHints);
}

MarbolenTween::Tween TranslateX(Element& element, float to, float speed, Ease ease, float delay,
                                MarbolenTween::Callback callback, bool isPercentage) {
    // `Now` is handed over uncalled, so Animate reads the start value itself. `speed` fills the
    // field in which TrovBackground passes the length of its wipe, so a larger value is slower.
    return Translate<&Translation::x>(element, Now<&Translation::x>, to, isPercentage,
                                      {speed, ease, delay, std::move(callback)});
}

MarbolenTween::Tween TranslateXFromTo(Element& element, float from, float to, float speed,
                                      Ease ease, float delay, MarbolenTween::Callback callback,
                                      bool isPercentage) {
    return Translate<&Translation::x>(element, MarbolenTween::From(from), to, isPercentage,
                                      {speed, ease, delay, std::move(callback)});
}

MarbolenTween::Tween TranslateY(Element& element, float to, float speed, Ease ease, float delay,
                                MarbolenTween::Callback callback, bool isPercentage) {
    return Translate<&Translation::y>(element, Now<&Translation::y>, to, isPercentage,
                                      {speed, ease, delay, std::move(callback)});
}

MarbolenTween::Tween TranslateYFromTo(Element& element, float from, float to, float speed,
                                      Ease ease, float delay, MarbolenTween::Callback callback,
                                      bool isPercentage) {
    return Translate<&Translation::y>(element, MarbolenTween::From(from), to, isPercentage,
                                      {speed, ease, delay, std::move(callback)});
}

MarbolenTween::Tween Shake(Element& element, MarbolenTween::Callback callback, float duration,
                           engine::Vector3 strengths, int vibrato, float randomness, bool fade,
                           float delay) {
    // Captured once, so a delayed shake still centers on the translation at the time of the call,
    // even if the element has moved since.
    const Translation start = element.InlineStyle().Translate();
    const std::weak_ptr<Element> weak = element.weak_from_this();
    auto tween = engine::TweenShake(
        [start] { return engine::Vector3(start.x.Value, start.y.Value, start.z); },
        [weak](engine::Vector3 value) {
            const auto target = weak.lock();
            if (!target) return;
            // The z value of the shake is dropped in favor of the element's own.
            const float z = target->InlineStyle().Translate().z;
            target->InlineStyle().SetTranslate(Translation{value.x, value.y, z});
        },
        duration,
        {.Strength = strengths,
         .Vibrato = vibrato,
         .Randomness = randomness,
         .FadeOut = fade,
         .IgnoreZ = false});
    tween->Delay = delay;
    tween->OnComplete = std::move(callback);
    return tween;
}

}  // namespace ui::TrovUtils
