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

    virtual void ReadStyle();
    /// Keys that can't be read are logged, and change nothing.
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

/// The same by attributes. What a style sheet says overrules their keys.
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
