/*
 * Parses a text as a whole number and counts from the shown value to it in steps, shaking the
 * label at each one. Meanwhile, a second label with the signed difference fades and drifts off.
 * `_currentValue` follows what is displayed, and `_target` holds where the count must end.
 */
#include "ui/widgets/texts/AnimatedValueLabel.h"

#include <algorithm>
#include <charconv>

#include "engine/core/World.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
namespace Random = engine::Random;

namespace {
constexpr float Seconds = 0.75f, LongestStep = 0.15f;
constexpr int64_t MostSteps = 50;
}  // namespace

void AnimatedValueLabel::ShowValue(int64_t value) {
    _currentValue = value;
    WriteText(*this, "value-label", std::to_string(value));
}

void AnimatedValueLabel::FlyAway(engine::Sequence& sequence, int64_t difference) {
    if (difference == 0) return;
    const bool rises = difference > 0;
    auto* const label = Q<toolkit::Label>(rises ? "increase-label" : "decrease-label");
    if (!label) return;
    // Only the plus sign is added by hand, because `std::to_string` already writes the minus of a
    // negative difference.
    label->SetText((rises ? "+" : "") + std::to_string(difference));
    const toolkit::Vector2 to(
        static_cast<float>(Random::Range(-10, 10)),
        static_cast<float>(rises ? Random::Range(-40, -30) : Random::Range(30, 41)));
    sequence.Insert(0, MarbolenTween::FadeFromTo(*label, 1, 0, Seconds, Ease::OutQuad));
    sequence.Insert(0, MarbolenTween::PosXYFromTo(*label, {}, to, Seconds, Ease::OutQuad));
}

void AnimatedValueLabel::SetValue(const std::string& value, bool skipAnim) {
    // Ended before `_currentValue` is read, so that callbacks of the old count can't interfere
    // with the new one.
    _animValueChange.End();
    for (const char* name : {"increase-label", "decrease-label"}) {
        if (auto* const label = Q(name)) label->InlineStyle().SetOpacity(0);
    }
    int32_t number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // The whole text has to be a number that fits into 32 bits: "1,200" stops at the comma and is
    // ignored, and the value label keeps its text.
    if (error != std::errc() || end != value.data() + value.size()) return;
    _target = number;
    auto* const label = Q<toolkit::Label>("value-label");
    if (skipAnim || !label || !IsAttached()) {
        _currentValue = number;
        if (label) label->SetText(value);
        return;
    }

    const auto sequence = _animValueChange.Begin();
    const int64_t from = _currentValue, difference = _target - from;
    FlyAway(*sequence, difference);
    // A difference of 7 gives 3 steps of 0.15 s; one of 1,000 is limited to 50 steps of 0.015 s.
    // The lower limit of 1 also avoids a division by zero.
    const int64_t steps = std::clamp<int64_t>(std::abs(difference) / 2, 1, MostSteps);
    const float stepTime = std::min(LongestStep, Seconds / static_cast<float>(steps));
    for (int64_t step = 1; step <= steps; ++step) {
        const float at = static_cast<float>(step - 1) * stepTime;
        sequence->InsertCallback(
            at, [this, shown = from + difference / steps * step] { ShowValue(shown); });
        sequence->Insert(at, MarbolenTween::Shake(*label, {}, stepTime, {3, 3, 0}, 20, 0, true));
    }
    // Integer division can leave the steps short of the target: a difference of 7 shows +2, +4 and
    // +6. This last callback writes the exact value.
    sequence->AppendCallback([this] { ShowValue(_target); });
}

}  // namespace ui
