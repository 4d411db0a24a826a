/*
 * Paints a disc and its ring into the content box and makes both settable from layouts. The
 * setters in the header store a value and ask for a repaint, and `Draw` computes the geometry from
 * the fields each time. The fill comes first, so the stroke lies on top of it.
 */
#include "ui/widgets/base/TrovCircle.h"

#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"

namespace ui {

void TrovCircle::Draw(toolkit::DrawContext& context) {
    const toolkit::Rect box = ContentRect();
    const float radius = std::min(box.width, box.height) / 2;
    if (radius <= 0) return;
    toolkit::Painter& painter = context.Painter;
    if (_hasFill) {
        painter.FillColor = _fillColor;
        painter.BeginPath();
        painter.Arc(box.Center(), radius, 0, 360);
        painter.ClosePath();
        painter.Fill();
    }
    if (!_hasStroke || _strokeFillAmount == 0) return;
    constexpr float Top = -90;
    // An amount of 0.25 sweeps 90 degrees: from -90 to 0 clockwise, or from -180 to -90
    // counterclockwise.
    const float sweep = 360 * _strokeFillAmount;
    painter.StrokeColor = _strokeColor;
    painter.LineWidth = _strokeWidth;
    painter.BeginPath();
    // `Arc` always runs clockwise, so a counterclockwise stroke has to end at the top.
    painter.Arc(box.Center(), radius - _strokeWidth / 2, _strokeClockwise ? Top : Top - sweep,
                _strokeClockwise ? Top + sweep : Top);
    // Only a full circle is closed; closing a partial arc would draw a straight line between its
    // ends.
    if (_strokeFillAmount == 1) painter.ClosePath();
    painter.Stroke();
}

void TrovCircle::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("has-fill", &TrovCircle::SetHasFill);
    attributes.Add("fill-color", &TrovCircle::SetFillColor);
    attributes.Add("has-stroke", &TrovCircle::SetHasStroke);
    attributes.Add("stroke-width", &TrovCircle::SetStrokeWidth);
    attributes.Add("stroke-color", &TrovCircle::SetStrokeColor);
    attributes.Add("stroke-fill-amount", &TrovCircle::SetStrokeFillAmount);
    attributes.Add("stroke-clockwise", &TrovCircle::SetStrokeDirection);
}

}  // namespace ui
