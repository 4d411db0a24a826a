#include "devtools/framedata/ScheduledOverlayElement.h"

#include "toolkit/controls/Label.h"
#include "toolkit/look/DrawContext.h"

namespace devtools {

using toolkit::PathStep, toolkit::Vector2;

ScheduledOverlayElement::ScheduledOverlayElement(toolkit::Atom name) {
    SetName(name);
    AddClass("layer");
    SetPicking(toolkit::Picking::Ignore);
    Schedule([this](toolkit::TimerState) { Show(Tick()); })->Every(16);
}

void ScheduledOverlayElement::Show(Content content) {
    if (content == _content) return;
    if (content.Shapes != _content.Shapes) Repaint();
    _content = std::move(content);
    // Labels that aren't needed any more stay for the next time.
    const auto& captions = _content.Captions;
    while (Children().size() < captions.size()) {
        const auto label = std::make_shared<toolkit::Label>();
        label->AddClass("training-layer__label");
        label->SetPicking(toolkit::Picking::Ignore);
        Add(label);
    }
    for (size_t i = 0; i < Children().size(); ++i) {
        auto& label = static_cast<toolkit::Label&>(*Children()[i]);
        label.EnableClass("hidden", i >= captions.size());
        if (i >= captions.size()) continue;
        label.SetText(captions[i].Text);
        label.InlineStyle().SetLeft(toolkit::Length(captions[i].TopLeft.x));
        label.InlineStyle().SetTop(toolkit::Length(captions[i].TopLeft.y));
        // The outline has the same alpha.
        toolkit::Color color = captions[i].Color;
        label.InlineStyle().SetOpacity(std::exchange(color.a, 1.f));
        label.InlineStyle().SetColor(color);
    }
}

void ScheduledOverlayElement::AddOutline(toolkit::Path& path,
                                         std::initializer_list<Vector2> corners) {
    PathStep::Kind step = PathStep::Move;
    for (const Vector2 corner : corners) {
        path.push_back({step, corner});
        step = PathStep::Line;
    }
    path.push_back({PathStep::Close, {}});
}

void ScheduledOverlayElement::AddRect(toolkit::Path& path, const toolkit::Rect& rect) {
    AddOutline(path, {{rect.x, rect.y},
                      {rect.Right(), rect.y},
                      {rect.Right(), rect.Bottom()},
                      {rect.x, rect.Bottom()}});
}

void ScheduledOverlayElement::Draw(toolkit::DrawContext& context) {
    toolkit::Painter& painter = context.Painter;
    for (const Shape& shape : _content.Shapes) {
        painter.BeginPath();
        for (const PathStep& step : shape.Path) {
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
        if (shape.Fill.a > 0) {
            painter.FillColor = shape.Fill;
            painter.Fill();
        }
        if (shape.Stroke.a > 0) {
            painter.StrokeColor = shape.Stroke;
            painter.LineWidth = shape.StrokeWidth;
            painter.Stroke();
        }
    }
}

}  // namespace devtools
