/*
 * Fills an element with a gradient that is read from text. The style event leads to `ReadStyle`,
 * which hands the color and alpha lists to `SetKeys`; that parses both and asks for a repaint, and
 * `Draw` strokes the stored gradient. The derived class supplies its own lists wherever the style
 * sheet has none.
 */
#include "ui/core/utils/LinearGradientElement.h"

#include "base/Exception.h"
#include "base/Text.h"
#include "engine/device/Log.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"
#include "toolkit/look/ReadText.h"

namespace ui {
namespace {

/// Calls `add` with each pair. Throws `FormatError` if a value has no position.
template <class F>
void ForEachKey(const std::optional<std::string>& keys, F add) {
    // Missing keys count as an empty list, so `add` isn't called at all.
    const auto words = toolkit::Words(keys ? std::string_view(*keys) : "");
    // Checked before the first call of `add`: "#ff0000 0% #0000ff" has three words and is rejected
    // before its first pair is used.
    if (words.size() % 2 != 0) throw base::FormatError("a gradient key has no position");
    for (size_t i = 0; i < words.size(); i += 2) {
        add(words[i], LinearGradientElement::ParseTime(words[i + 1]));
    }
}

}  // namespace

LinearGradientElement::LinearGradientElement() {
    // The virtual call waits for the event. A direct call in this constructor would not reach the
    // override of a derived class.
    On<toolkit::CustomStyleEvent>([this](auto&) { ReadStyle(); }).Keep();
}

float LinearGradientElement::ParseTime(std::string_view time) {
    time = base::Trim(time);
    const bool isPercentage = time.ends_with('%');
    if (isPercentage) time.remove_suffix(1);
    const float value = base::ParseNumber<float>(time).value_or(0);
    // "50%" becomes 50 / 100 = 0.5, and "150%" is limited to 1. Without the sign the number is
    // taken as it is, so "50" also ends at 1.
    return std::clamp(isPercentage ? value / 100 : value, 0.f, 1.f);
}

void LinearGradientElement::ReadStyle() {
    const auto direction = CustomStyle<std::string>("--gradient-direction");
    // A missing or unknown direction means horizontal.
    _direction = direction && base::EqualsIgnoreCase(*direction, "vertical")
                     ? GradientDirection::Vertical
                     : GradientDirection::Horizontal;
    SetKeys(CustomStyle<std::string>("--gradient-colors"),
            CustomStyle<std::string>("--gradient-alphas"));
}

void LinearGradientElement::SetKeys(const std::optional<std::string>& colors,
                                    const std::optional<std::string>& alphas) {
    try {
        // Built in a local variable and stored only after both lists are parsed, so an error in
        // the alphas can't leave new colors next to old alphas.
        toolkit::Gradient gradient;
        ForEachKey(colors, [&](std::string_view color, float time) {
            toolkit::Color parsed = toolkit::Color::White;
            toolkit::ParseColor(color, parsed);
            gradient.Colors.push_back({parsed, time});
        });
        ForEachKey(alphas, [&](std::string_view alpha, float time) {
            const auto parsed = base::ParseNumber<float>(alpha);
            // One alpha that isn't a number rejects the whole gradient, including the colors that
            // were already read.
            if (!parsed) throw base::FormatError(std::string(alpha));
            gradient.Alphas.push_back({*parsed, time});
        });
        _gradient = std::move(gradient);
    } catch (const base::FormatError&) {
        engine::Log::Exception(std::current_exception(),
                               "Error parsing linear gradient style properties");
    }
    Repaint();
}

void LinearGradientElement::Draw(toolkit::DrawContext& context) {
    // Empty until a pair of lists has been parsed successfully for the first time.
    if (!_gradient) return;
    // Draw a single line that is as thick as the element.
    const toolkit::Rect box = ContentRect();
    const bool isVertical = _direction == GradientDirection::Vertical;
    // The line runs through the middle because a stroke spreads half its width to either side. In
    // a box of 200 by 40 at the origin, a horizontal gradient goes from (0, 20) to (200, 20) with
    // a width of 40, which covers y from 0 to 40.
    const toolkit::Vector2 middle(box.x + box.width / 2, box.y + box.height / 2);
    toolkit::Painter& painter = context.Painter;
    painter.StrokeGradient = _gradient;
    painter.LineWidth = isVertical ? box.width : box.height;
    painter.BeginPath();
    painter.MoveTo(isVertical ? toolkit::Vector2(middle.x, box.y)
                              : toolkit::Vector2(box.x, middle.y));
    painter.LineTo(isVertical ? toolkit::Vector2(middle.x, box.y + box.height)
                              : toolkit::Vector2(box.x + box.width, middle.y));
    painter.Stroke();
}

// Each list falls back on its own: if the style sheet sets only colors, the alphas still come from
// the attribute. The direction isn't read here, so it is set only by `SetGradientDirection`.
void TrovGradient::ReadStyle() {
    SetKeys(CustomStyle<std::string>("--gradient-colors").value_or(_colors),
            CustomStyle<std::string>("--gradient-alphas").value_or(_alphas));
}

void TrovGradient::DeclareAttributes(toolkit::Attributes& attributes) const {
    LinearGradientElement::DeclareAttributes(attributes);
    attributes.Add("gradient-direction", &TrovGradient::SetGradientDirection);
    attributes.Add("gradient-colors", &TrovGradient::SetGradientColors);
    attributes.Add("gradient-alphas", &TrovGradient::SetGradientAlphas);
}

}  // namespace ui
