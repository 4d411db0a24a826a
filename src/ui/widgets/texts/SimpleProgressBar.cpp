/*
 * Derives a percentage from a value and its maximum, and applies it as the width of the fill.
 */
#include "ui/widgets/texts/SimpleProgressBar.h"

#include <algorithm>

namespace ui {

void SimpleProgressBarData::UpdateComputedProperties() {
    // Without a positive maximum the bar is empty; 3 of 4 gives 75, and 5 of 4 gives 100.
    SetFill(MaxValue() > 0 ? std::clamp(Value() / MaxValue(), 0.f, 1.f) * 100 : 0);
}

void SimpleProgressBar::Bind() {
    auto* const fill = Q("simple-progress-bar__fill");
    RegisterPropertyChangeCallback("Fill", [fill](SimpleProgressBarData& data) {
        if (fill) fill->InlineStyle().SetWidth(toolkit::Length::Percent(data.Fill()));
    });
}

}  // namespace ui
