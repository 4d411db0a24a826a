#pragma once

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"

namespace ui {

enum class GradientDirection : int32_t { Horizontal, Vertical };
ENUM_NAMES(GradientDirection, Horizontal, Vertical)

/// Fills itself with a gradient that its style sheet describes by pairs of a value and a place:
///
///     --gradient-colors: "#ff0000 0% #0000ff 100%";
///     --gradient-alphas: "1 0 0.5 1";
///     --gradient-direction: vertical;
class LinearGradientElement : public toolkit::Element {
public:
    LinearGradientElement();

    /// From 0 to 1, for "50%" as for "0.5"; 0 for anything else.
    static float ParseTime(std::string_view time);

protected:
    void Draw(toolkit::DrawContext& context) override;

private:
    void ReadStyle();

    GradientDirection _direction = GradientDirection::Horizontal;
    std::optional<toolkit::Gradient> _gradient;
};

}  // namespace ui
