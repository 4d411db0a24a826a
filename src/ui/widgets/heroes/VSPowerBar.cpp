/*
 * Moves a marker between two teams according to their share of the total power. The text version
 * parses both numbers and hands them to the numeric one.
 */
#include "ui/widgets/heroes/VSPowerBar.h"

#include <charconv>

#include "engine/device/Log.h"

namespace ui {

MarbolenTween::Sequence VSPowerBar::SetPowerBar(int left, int right) {
    const auto sequence = _animShowPower.Begin();
    // Converted before adding, so that two large powers can't overflow an int.
    const float both = static_cast<float>(left) + static_cast<float>(right);
    // Without any power the marker goes to the middle.
    const float share = both > 0 ? static_cast<float>(left) / both : 0.5f;
    if (Element* const nub = Q("nub")) {
        sequence->Insert(0, MarbolenTween::Left(*nub, (1 - share) * 100, 0.75f,
                                                engine::Ease::OutBack, 0, {}, true));
    }
    return sequence;
}

MarbolenTween::Sequence VSPowerBar::SetPowerBar(const std::string& left, const std::string& right) {
    const auto parse = [](const char* side, const std::string& text) -> std::optional<int> {
        int value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        // The whole text must be a number: "12a" stops early and is refused, as is an empty text.
        if (error == std::errc() && end == text.data() + text.size()) return value;
        engine::Log::Error("VSPowerBar, " + std::string(side) +
                           " team power value cannot be parsed to float: " + text);
        return {};
    };
    // Both sides are parsed before the check, so two bad texts are both logged.
    const auto ofLeft = parse("left", left), ofRight = parse("right", right);
    return ofLeft && ofRight ? SetPowerBar(*ofLeft, *ofRight) : nullptr;
}

void VSPowerBar::SetOpacity(float opacity) {
    if (Element* const bar = Bar()) bar->InlineStyle().SetOpacity(opacity);
}

}  // namespace ui
