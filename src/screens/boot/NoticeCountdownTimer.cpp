/*
 * Draws a countdown as a ring that shrinks over a faint full ring. `SetData` writes the number
 * once and starts the animation, whose updates pass through `UpdateTimer`: it stores the angle and
 * asks for a repaint, and the draw handler reads the angle back. The text doesn't follow the
 * animation, so the owner has to change it with `UpdateTimerText`.
 */
#include "screens/boot/NoticeCountdownTimer.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

using engine::Ease;

namespace {

void DrawArc(toolkit::DrawContext& context, toolkit::Color color, float degrees) {
    const toolkit::Rect& place = context.Target.Layout();
    const float radius = std::min(place.width, place.height) / 2;
    auto& painter = context.Painter;
    painter.LineWidth = radius / 5;
    painter.StrokeColor = color;
    painter.BeginPath();
    // A stroke lies half on each side of its path, so the path moves inwards by half the line
    // width. In a 100 by 80 element the radius is 40, the line is 8 wide and the path runs at 36,
    // which puts the outer edge at 40.
    painter.Arc({place.width / 2, place.height / 2}, radius - painter.LineWidth / 2, 0, degrees);
    painter.Stroke();
}

}  // namespace

NoticeCountdownTimer::NoticeCountdownTimer() {
    _backgroundRing->SetName("Background");
    _backgroundRing
        ->OnDraw([](toolkit::DrawContext& context) {
            DrawArc(context, {1, 1, 1, 0.25f}, 360);
        })
        .Keep();
    _ring->SetName("Ring");
    _ring->InlineStyle().SetRotate(toolkit::Vector3{0, 0, -90});  // start at the top
    _ring
        ->OnDraw([this](toolkit::DrawContext& context) {
            if (_currentAngle > 0) DrawArc(context, _strokeColor, _currentAngle);
        })
        .Keep();
    for (const auto& ring : {_backgroundRing, _ring})
        AddPart(AbsoluteFill(*ring).shared_from_this());
}

void NoticeCountdownTimer::SetData(int seconds) {
    UpdateTimerText(std::to_string(seconds));
    Show(seconds);
}

void NoticeCountdownTimer::UpdateTimerText(const std::string& text) {
    WriteText(*this, "countdown-text", text);
}

void NoticeCountdownTimer::Show(int seconds) {
    // The qualifier is needed because the member `Show` hides the function of the namespace.
    ui::Show(this);
    // Clears the angle of an earlier run, since the ring's own tween starts only after 0.45
    // seconds.
    UpdateTimer(0);
    _backgroundRing->SetTransformScale({0, 0, 1});
    const auto sequence = _animShow.Begin();
    sequence->Insert(0.2f,
                     MarbolenTween::ScaleFromTo(*_backgroundRing, 0.75f, 0, 1, Ease::OutBack));
    if (seconds > 0) {
        sequence->Insert(0.45f,
                         MarbolenTween::FloatUpdate(
                             360, 0, static_cast<float>(seconds), Ease::InOutQuad, 0,
                             WhileAlive(*this, [this](float angle) { UpdateTimer(angle); })));
    }
    // `OnTimerComplete` is read here, so it must be set before `SetData` is called.
    sequence->OnComplete = OnTimerComplete;
}

void NoticeCountdownTimer::Hide() {
    ui::Hide(this);
    _animShow.End();
}

void NoticeCountdownTimer::UpdateTimer(float angle) {
    // The attribute "current-angle" comes through here too: 400 is drawn as 360, and -10 as
    // nothing.
    _currentAngle = std::clamp(angle, 0.f, 360.f);
    _ring->Repaint();
}

void NoticeCountdownTimer::SetStrokeColor(toolkit::Color color) {
    _strokeColor = color;
    _ring->Repaint();
}

void NoticeCountdownTimer::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("stroke-color", &NoticeCountdownTimer::SetStrokeColor);
    attributes.Add("current-angle", &NoticeCountdownTimer::UpdateTimer);
}

}  // namespace ui
