/*
 * Turns the content that a subclass returns from Tick into child elements: one ShapeElement for a
 * shape, one label for a caption. A timer started in the constructor passes each result to Show,
 * which compares it with what is already displayed. Shapes are compared one by one and captions as
 * a whole list, so a tick without changes touches nothing. Both pools of children only grow;
 * surplus shapes are emptied and surplus labels hidden.
 */
#include "devtools/framedata/ScheduledOverlayElement.h"

#include <utility>

#include "toolkit/controls/Label.h"
#include "toolkit/core/DrawContext.h"

namespace devtools {

using toolkit::PathStep, toolkit::Vector2;

/// Shows a single shape, so that a change repaints nothing else.
class ScheduledOverlayElement::ShapeElement final : public toolkit::Element {
public:
    ShapeElement() {
        AddClass("layer");
        SetPicking(toolkit::Picking::Ignore);
    }

    void SetShape(Shape shape) {
        if (shape == _shape) return;
        _shape = std::move(shape);
        Repaint();
    }

private:
    void Draw(toolkit::DrawContext& context) override {
        toolkit::Painter& painter = context.Painter;
        for (const PathStep& step : _shape.Path) {
            switch (step.What) {
                case PathStep::Move:
                    painter.MoveTo(step.To);
                    break;
                case PathStep::Line:
                    painter.LineTo(step.To);
                    break;
                case PathStep::Arc:
                    painter.Arc(step.To, step.Radius, step.From, step.Until);
                    break;
                case PathStep::Close:
                    painter.ClosePath();
                    break;
            }
        }
        // The fill comes first, so that the stroke lies on top of it. A default Shape has an empty
        // path and two clear colors, so it paints nothing.
        if (_shape.Fill.a > 0) {
            painter.FillColor = _shape.Fill;
            painter.Fill();
        }
        if (_shape.Stroke.a > 0) {
            painter.StrokeColor = _shape.Stroke;
            painter.LineWidth = _shape.StrokeWidth;
            painter.Stroke();
        }
    }

    Shape _shape;
};

ScheduledOverlayElement::ScheduledOverlayElement(toolkit::Atom name) {
    SetName(name);
    AddClass("layer");
    SetPicking(toolkit::Picking::Ignore);
    Schedule([this](toolkit::TimerState) { Show(Tick()); })->Every(16);
}

void ScheduledOverlayElement::Show(Content content) {
    // Elements that are no longer needed are kept for reuse.
    while (_shapes.size() < content.Shapes.size()) {
        const auto shape = std::make_shared<ShapeElement>();
        // Labels are appended, so this index is the place just before the first of them. With 2
        // shapes and 3 labels, the new shape gets index 2 and the labels move to 3 to 5.
        Insert(static_cast<int>(_shapes.size()), shape);  // below the captions
        _shapes.push_back(shape.get());
    }
    for (size_t i = 0; i < _shapes.size(); ++i) {
        // With 5 elements and 3 shapes, elements 3 and 4 get an empty shape. They repaint once to
        // vanish and then compare equal on later ticks.
        _shapes[i]->SetShape(i < content.Shapes.size() ? std::move(content.Shapes[i]) : Shape());
    }
    if (content.Captions == _captions) return;
    _captions = std::move(content.Captions);
    while (_labels.size() < _captions.size()) {
        const auto label = std::make_shared<toolkit::Label>();
        label->AddClass("training-layer__label");
        label->SetPicking(toolkit::Picking::Ignore);
        Add(label);
        _labels.push_back(label.get());
    }
    for (size_t i = 0; i < _labels.size(); ++i) {
        toolkit::Label& label = *_labels[i];
        // Set before the range check below, so that surplus labels are hidden without reading past
        // the end of the captions.
        label.EnableClass("hidden", i >= _captions.size());
        if (i >= _captions.size()) continue;
        // This must be a copy. The exchange below sets the alpha to 1, and doing that in _captions
        // would make the comparison above fail on the next tick for a translucent caption.
        auto [text, place, color] = _captions[i];
        label.SetText(text);
        label.InlineStyle().SetLeft(toolkit::Length(place.x));
        label.InlineStyle().SetTop(toolkit::Length(place.y));
        // Set the alpha as opacity, so that it applies to the text's outline, too.
        label.InlineStyle().SetOpacity(std::exchange(color.a, 1.f));
        label.InlineStyle().SetColor(color);
    }
}

void ScheduledOverlayElement::AddOutline(toolkit::Path& path,
                                         std::initializer_list<Vector2> corners) {
    // Three corners give Move, Line, Line and Close.
    PathStep::Kind step = PathStep::Move;
    for (const Vector2 corner : corners) {
        path.push_back({step, corner});
        step = PathStep::Line;
    }
    path.push_back({PathStep::Close, {}});
}

void ScheduledOverlayElement::AddRect(toolkit::Path& path, const toolkit::Rect& rect) {
    // For x 10, y 20, width 30 and height 40, the corners are (10, 20), (40, 20), (40, 60) and
    // (10, 60).
    AddOutline(path, {{rect.x, rect.y},
                      {rect.Right(), rect.y},
                      {rect.Right(), rect.Bottom()},
                      {rect.x, rect.Bottom()}});
}

}  // namespace devtools
