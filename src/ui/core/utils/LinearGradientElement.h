#pragma once

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"

namespace ui {

enum class GradientDirection : int32_t { Horizontal, Vertical };
ENUM_NAMES(GradientDirection, Horizontal, Vertical)

/// An element filled with a gradient. Its style sheet defines the gradient by pairs of a value and
/// a position:
///
///     --gradient-colors: "#ff0000 0% #0000ff 100%";
///     --gradient-alphas: "1 0 0.5 1";
///     --gradient-direction: vertical;
class LinearGradientElement : public toolkit::Element {
public:
    LinearGradientElement();

    /// Parses a position such as "50%" or "0.5" to a number from 0 to 1. Returns 0 if it is
    /// invalid.
    static float ParseTime(std::string_view time);

protected:
    void Draw(toolkit::DrawContext& context) override;

    virtual void ReadStyle();
    /// If the keys are invalid, that is logged and the gradient doesn't change.
    void SetKeys(const std::optional<std::string>& colors,
                 const std::optional<std::string>& alphas);
    void SetDirection(GradientDirection direction) {
        _direction = direction;
        Repaint();
    }

private:
    GradientDirection _direction = GradientDirection::Horizontal;
    std::optional<toolkit::Gradient> _gradient;
};

/// A gradient that is defined by attributes. Colors and alphas in a style sheet take precedence.
class TrovGradient final : public LinearGradientElement {
public:
    TrovGradient() { SetKeys(_colors, _alphas); }

    void SetGradientDirection(GradientDirection direction) { SetDirection(direction); }
    void SetGradientColors(const std::string& colors) { SetKeys(_colors = colors, _alphas); }
    void SetGradientAlphas(const std::string& alphas) { SetKeys(_colors, _alphas = alphas); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ReadStyle() override;

private:
    std::string _colors = "#ff0000 0 #00ff00 1", _alphas = "1 0 1 1";
};

}  // namespace ui
