/*
 * Animates a ring that closes around a disc and reports when it is done. `Show` starts a sequence
 * whose steps pass angles to `UpdateTimer`, which stores them and repaints the disc; the draw
 * handler then reads the stored angle. `Hide` ends the sequence, and disposal goes through `Hide`
 * too.
 */
#include "ui/widgets/base/TrovRadialnputMeter.h"

#include "toolkit/core/DrawContext.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

namespace {
constexpr float RingWidth = 10;
}

TrovRadialnputMeter::TrovRadialnputMeter() {
    SetPicking(toolkit::Picking::Ignore);
    InlineStyle().SetDisplay(toolkit::Display::None);
    _circle->SetPicking(toolkit::Picking::Ignore);
    _circle->AddClass("radial-meter__disc");
    AddPart(_circle);
    _circle
        ->OnDraw([this](toolkit::DrawContext& context) {
            const toolkit::Rect bound = _circle->LocalBound();
            toolkit::Painter& painter = context.Painter;
            painter.LineWidth = RingWidth;
            painter.StrokeColor = toolkit::Color::White;
            painter.BeginPath();
            // The line is centered on its path, so half its width is taken off to keep the ring
            // inside the disc: a disc 100 wide gets a radius of 45.
            painter.Arc(bound.Center(), std::min(bound.width, bound.height) / 2 - RingWidth / 2, 0,
                        _currentAngle);
            painter.Stroke();
        })
        .Keep();
}

void TrovRadialnputMeter::Show() {
    InlineStyle().SetDisplay(toolkit::Display::Flex);
    UpdateTimer(0);
    // The disc only starts to grow at 0.2, and without this it would be visible at its previous
    // scale until then.
    _circle->SetTransformScale({0, 0, 1});
    const auto sequence = _animShow.Begin();
    sequence->Insert(0.2f, MarbolenTween::ScaleFromTo(*_circle, 0.75f, 0, 1, Ease::OutBack));
    // The ring starts while the disc is still growing.
    sequence->Insert(0.45f,
                     MarbolenTween::FloatUpdate(0, 360, 0.5f, Ease::InOutQuad, 0,
                                                [this](float angle) { UpdateTimer(angle); }));
    sequence->OnComplete = [this] {
        // Calls a copy, so that the callback may replace or clear the field while it runs.
        if (const auto callback = onTimerCompleteCallback) callback();
    };
}

void TrovRadialnputMeter::Hide() {
    _animShow.End();
    InlineStyle().SetDisplay(toolkit::Display::None);
}

void TrovRadialnputMeter::UpdateTimer(float angle) {
    _currentAngle = std::clamp(angle, 0.f, 360.f);
    _circle->Repaint();
}

void TrovRadialnputMeter::Dispose() {
    Hide();
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
