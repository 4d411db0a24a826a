#pragma once

#include "toolkit/look/StyleTypes.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Draws the largest disc that fits, and a stroke along its edge. The stroke starts at the top and
/// can cover a part of the circle.
class TrovCircle : public VisualElementWithSubscriptions {
public:
    void SetHasFill(bool has) { Put(_hasFill, has); }
    void SetFillColor(toolkit::Color color) { Put(_fillColor, color); }
    void SetHasStroke(bool has) { Put(_hasStroke, has); }
    void SetStrokeWidth(float width) { Put(_strokeWidth, width); }
    void SetStrokeColor(toolkit::Color color) { Put(_strokeColor, color); }
    /// The fraction of the circle that the stroke covers, from 0 to 1.
    void SetStrokeFillAmount(float amount) { Put(_strokeFillAmount, std::clamp(amount, 0.f, 1.f)); }
    void SetStrokeDirection(bool clockwise) { Put(_strokeClockwise, clockwise); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Draw(toolkit::DrawContext& context) override;

private:
    template <class T>
    void Put(T& field, T value) {
        field = value;
        Repaint();
    }

    bool _hasFill = true, _hasStroke = false, _strokeClockwise = true;
    toolkit::Color _fillColor = toolkit::Color::White, _strokeColor = toolkit::Color::Black;
    float _strokeWidth = 1, _strokeFillAmount = 1;
};

}  // namespace ui
