/*
 * Scrolls content by translating it inside a viewport, with the offset stored as the values of two
 * scrollers and any overshoot kept apart in _beyond. Geometry changes set the scrollers' ranges,
 * and a changed scroller value moves the content. A pointer passes through Press, Move and Lift:
 * the press is noted, a move beyond the threshold makes it a drag, and the release starts a timer
 * that runs Glide until speed and overshoot are used up. MoveTo clears the overshoot, so callers
 * that want to keep it must set it again afterwards.
 */
#include "toolkit/controls/ScrollView.h"

#include <algorithm>

#include "toolkit/core/Panel.h"

namespace toolkit {

namespace {

constexpr float DragThreshold = 10;      // units that a press must move to become a drag
constexpr float WheelStep = 30;          // units
constexpr float SlowestGlide = 10;       // units per second
constexpr float FastGlide = 100;         // units per second; presses only stop the list
constexpr float BackInSecond = 0.0001f;  // fraction of an overshoot that remains after a second

// Axis 0 is x and axis 1 is y, which is also the order of _scrollers.
float& Along(Vector2& v, int axis) { return axis ? v.y : v.x; }

}  // namespace

Scroller::Scroller(bool vertical) : _vertical(vertical) {
    AddClass("ui-scroller");
    AddClass(vertical ? "ui-scroller--vertical" : "ui-scroller--horizontal");
    SetPicking(toolkit::Picking::Ignore);
    _thumb->AddClass("ui-scroller__thumb");
    _thumb->SetPicking(toolkit::Picking::Ignore);
    AddPart(_thumb);
    // Replaces the default upper limit of 100, so that nothing can scroll before SetRange has
    // measured the content.
    SetHigh(0);
    ShowBar();
}

void Scroller::SetVisibility(ScrollerVisibility visibility) {
    _visibility = visibility;
    ShowBar();
}

void Scroller::SetRange(float view, float content) {
    _view = view;
    _content = content;
    // The largest offset puts the end of the content at the end of the view: a view of 200 and
    // content of 800 give 600. Content that fits gives 0.
    const float most = std::max(0.f, content - view);
    if (most != High()) SetHigh(most);
    // Needed even if the limit stays the same, since view and content may have grown by the same
    // length, which changes the size of the thumb.
    ShowBar();
}

void Scroller::ShowBar() {
    // The half unit keeps rounding in the layout from showing a bar for content that fits.
    const bool shown = _visibility == ScrollerVisibility::AlwaysVisible ||
                       (_visibility == ScrollerVisibility::Auto && _content > _view + 0.5f);
    // A visible bar inherits its visibility, so that it is hidden together with its parent.
    InlineStyle().SetVisibility(shown ? std::optional<Visibility>() : Visibility::Hidden);
    const Length size = Length::Percent(100 * ThumbShare());
    _vertical ? _thumb->InlineStyle().SetHeight(size) : _thumb->InlineStyle().SetWidth(size);
    Show(Share());
}

float Scroller::ThumbShare() const {
    constexpr float least = 0.1f;  // keeps the thumb visible beside long lists
    return _content > 0 ? std::clamp(_view / _content, least, 1.f) : 1;
}

void Scroller::Show(float share) {
    // The thumb moves by percentages of its own size, so that scrolling requires no new layout.
    const Length moved = Length::Percent(share * (1 / ThumbShare() - 1) * 100);
    _thumb->InlineStyle().SetTranslate(_vertical ? Translation{0, moved} : Translation{moved, 0});
}

ScrollView::ScrollView() {
    AddClass("ui-scroll-view");
    _viewport->AddClass("ui-scroll-view__viewport");
    _content->AddClass("ui-scroll-view__content");
    _viewport->SetPicking(toolkit::Picking::Ignore);
    _content->SetPicking(toolkit::Picking::Ignore);
    _viewport->AddPart(_content);
    AddPart(_viewport);
    for (const auto& scroller : _scrollers) {
        AddPart(scroller);
        scroller->On<ChangeEvent<float>>([this](auto&) { UpdateContent(); }).Keep();
    }
    _viewport->On<GeometryEvent>([this](auto&) { UpdateRange(); }).Keep();
    _content->On<GeometryEvent>([this](auto&) { UpdateRange(); }).Keep();

    // Trickle lets the view see a press before its children do, so that Press can withhold it from
    // them.
    On<PointerDownEvent>([this](PointerDownEvent& down) { Press(down); }, Phase::Trickle).Keep();
    On<PointerMoveEvent>([this](PointerMoveEvent& move) { Move(move); }).Keep();
    On<PointerUpEvent>([this](PointerUpEvent& up) { Lift(up.PointerId); }, Phase::Trickle).Keep();
    On<PointerCancelEvent>([this](auto& cancel) { Lift(cancel.PointerId); }, Phase::Trickle).Keep();
    On<PointerCaptureOutEvent>([this](auto& out) {
        // A child that loses its own capture must not end the drag, hence the check of the target.
        if (out.Target() == this) Lift(out.PointerId);
    }).Keep();
    On<WheelEvent>([this](WheelEvent& wheel) {
        const Vector2 before = ScrollOffset();
        Vector2 by = wheel.Delta * WheelStep;
        // Lets a wheel that only turns vertically scroll a horizontal list.
        if (_mode == ScrollMode::Horizontal && by.x == 0) by.x = by.y;
        SetScrollOffset(before + by);
        // At the end of the content the offset stays the same and the event goes on, so that an
        // outer view can scroll instead.
        if (ScrollOffset() != before) wheel.StopPropagation();
    }).Keep();
    SetMode(ScrollMode::Vertical);
}

bool ScrollView::Scrolls(int axis) const {
    return _mode == ScrollMode::VerticalAndHorizontal ||
           (_mode == ScrollMode::Vertical) == (axis == 1);
}

void ScrollView::SetMode(ScrollMode mode) {
    _mode = mode;
    EnableClass("ui-scroll-view--vertical", mode == ScrollMode::Vertical);
    EnableClass("ui-scroll-view--horizontal", mode == ScrollMode::Horizontal);
    EnableClass("ui-scroll-view--both", mode == ScrollMode::VerticalAndHorizontal);
    UpdateRange();
}

void ScrollView::UpdateRange() {
    const Rect view = _viewport->ContentRect();
    const Rect& content = _content->Layout();
    // Without a layout the sizes mean nothing, and a range made from them would clamp the offset
    // to a wrong value.
    if (!IsPlaced(_viewport->Layout()) || !IsPlaced(content)) return;
    // An axis that doesn't scroll gets a content length of 0. Its upper limit becomes 0 too, which
    // holds its offset at 0.
    _scrollers[0]->SetRange(view.width, Scrolls(0) ? content.width : 0);
    _scrollers[1]->SetRange(view.height, Scrolls(1) ? content.height : 0);
    UpdateContent();
}

void ScrollView::UpdateContent() {
    // At the top with an overshoot of -20 the sum is -20, which moves the content down by 20.
    const Vector2 offset = ScrollOffset() + _beyond;
    _content->InlineStyle().SetTranslate(Translation{-offset.x, -offset.y});
}

void ScrollView::SetScrollOffset(Vector2 offset) {
    MoveTo(offset);
    // The drag computes offsets from _dragFrom, so without a new start the next move would undo
    // the offset set here.
    if (_dragging) Follow(_moved);
}

void ScrollView::MoveTo(Vector2 offset) {
    _beyond = {};
    _scrollers[0]->SetValue(offset.x);
    _scrollers[1]->SetValue(offset.y);
    UpdateContent();
}

void ScrollView::ScrollTo(const Element& child) {
    if (!_content->Contains(child) || !IsPlaced(child.Layout())) return;
    const Vector2 corner = child.LocalTo(*_viewport, {});
    const Rect view = _viewport->ContentRect();
    // Returns how far to scroll along one axis. In a room of 100, a child at 130 with length 40
    // gives min(130, 70) = 70, which aligns the ends. A child at 20 gives 0, as it is visible. One
    // at 30 with length 150 gives min(30, 80) = 30, so a child too long for the view shows its
    // beginning.
    const auto move = [](float from, float size, float begin, float room) {
        if (from < begin) return from - begin;
        return std::max(0.f, std::min(from - begin, from + size - begin - room));
    };
    SetScrollOffset(ScrollOffset() +
                    Vector2{move(corner.x, child.Layout().width, view.x, view.width),
                            move(corner.y, child.Layout().height, view.y, view.height)});
}

void ScrollView::Press(PointerDownEvent& down) {
    // One pointer controls the view at a time; later ones are ignored here until Lift sets
    // _pointer back to -1.
    if (_pointer >= 0) return;
    _pointer = down.PointerId;
    _dragging = false;
    _pressedAt = down.Position;
    // Must be read before the speed is cleared in the next line.
    const bool isFast = _speed.Length() > FastGlide;
    _speed = {};
    if (_glide) _glide->Pause();
    if (!isFast) return;
    // The player wants to stop the list, and not to press what happens to be under the finger.
    StartDrag({});
    down.StopPropagation();
}

void ScrollView::StartDrag(Vector2 moved) {
    _dragging = true;
    Follow(moved);  // from here, so that the content doesn't jump by the threshold
    _movedAt = GetPanel()->Now();
    // From now on the pointer belongs to the view, and losing this capture ends the drag through
    // Lift.
    Capture(_pointer);
}

void ScrollView::Follow(Vector2 moved) {
    _moved = moved;
    _movedTo = ScrollOffset() + _beyond;
    // Move subtracts the pointer's distance from this. At offset 50 with the pointer at -12 it
    // becomes 38, and a further move to -15 gives 38 + 15 = 53.
    _dragFrom = _movedTo + moved;
}

void ScrollView::Move(PointerMoveEvent& move) {
    if (move.PointerId != _pointer) {
        // Another finger that moves along with the list must not click what it holds.
        const bool scrollsToo = _dragging && move.PointerType == PointerType::Touch;
        if (scrollsToo && !GetPanel()->Captor(move.PointerId)) Capture(move.PointerId);
        return;
    }
    // Both positions are converted with the same transform, so that the distance is in the view's
    // own units even if the view is scaled.
    const Affine toLocal = ToPanel().Inverse();
    const Vector2 moved = toLocal.Apply(move.Position) - toLocal.Apply(_pressedAt);
    if (!_dragging) {
        const Element* captor = GetPanel()->Captor(_pointer);
        // An outer list may take the drag if everything fits into this one.
        const auto canScroll = [this](int axis) {
            return Scrolls(axis) && _scrollers[axis]->High() > 0;
        };
        const bool far = (canScroll(0) && std::abs(moved.x) > DragThreshold) ||
                         (canScroll(1) && std::abs(moved.y) > DragThreshold);
        // A child that has captured the pointer, such as the track of a slider, keeps it.
        if (!far || (captor && captor != this)) return;
        return StartDrag(moved);
    }
    Vector2 wanted = _dragFrom - moved;
    Vector2 beyond;
    for (int axis = 0; axis < 2; ++axis) {
        float& to = Along(wanted, axis);
        const float most = _scrollers[axis]->High();
        if (!Scrolls(axis)) to = 0;
        // Signed distance past the nearer limit. With a limit of 300, a wanted offset of 350 gives
        // 50, which is shown as 20 when elastic, 50 when unrestricted and 0 when clamped.
        const float past = to - std::clamp(to, 0.f, most);
        const bool elastic = Scrolls(axis) && _touch != TouchScroll::Clamped;
        Along(beyond, axis) = elastic ? past * (_touch == TouchScroll::Elastic ? 0.4f : 1) : 0;
    }
    // Stored before MoveTo, which sends change events: a handler that calls SetScrollOffset
    // restarts the drag from this distance.
    _moved = moved;
    MoveTo(wanted);
    // Set after MoveTo, which clears it.
    _beyond = beyond;
    UpdateContent();

    // A frame may have several moves. The first one measures the speed since the last frame.
    const double now = GetPanel()->Now();
    const auto seconds = static_cast<float>((now - _movedAt) / 1000);
    if (seconds > 0) {
        const Vector2 offset = ScrollOffset() + _beyond;
        // Averages the new speed with the old one to even out jitter. From rest, 12 units in 16 ms
        // give 12 * 0.6 / 0.016 = 450 units per second.
        _speed = _speed * 0.4f + (offset - _movedTo) * (0.6f / seconds);
        _movedTo = offset;
        _movedAt = now;
    }
    move.StopPropagation();
}

void ScrollView::Lift(int pointerId) {
    if (pointerId != _pointer) return;
    // Cleared first, so that a capture loss following the release finds no matching pointer and
    // returns.
    _pointer = -1;
    const bool isBeyond = _beyond != Vector2{};  // a tap has stopped it on its way back
    // The exchange comes first in the condition, so the drag ends on each path, even without a
    // panel.
    if ((!std::exchange(_dragging, false) && !isBeyond) || !GetPanel()) return;
    if (GetPanel()->Now() - _movedAt > 100) _speed = {};  // held still before it was released
    // The timer is created once and then reused; Press and Glide merely pause it.
    if (_glide) {
        _glide->ExecuteLater(0);
        return;
    }
    _glide = Schedule([this](TimerState time) {
                 // A step is limited to 0.1 seconds, so that a stalled frame doesn't throw the
                 // content far ahead.
                 Glide(static_cast<float>(std::min(time.DeltaTime(), 100.) / 1000));
             })->Every(0);
}

void ScrollView::Glide(float seconds) {
    // Saved here because SetScrollOffset clears the overshoot.
    const Vector2 beyond = _beyond;
    const Vector2 wanted = ScrollOffset() + _speed * seconds;
    SetScrollOffset(wanted);
    bool moves = false;
    for (int axis = 0; axis < 2; ++axis) {
        float& speed = Along(_speed, axis);
        Vector2 before = beyond;
        float& rest = Along(before, axis);
        // Raising the rate to the elapsed time makes the result independent of the frame rate: two
        // steps of half a second slow down as much as one of a second.
        speed *= std::pow(_deceleration, seconds);
        // An overshoot of 40 shrinks to 4 within a quarter of a second, since 0.0001 to the power
        // of 0.25 is 0.1.
        rest *= std::pow(BackInSecond, seconds);
        const float at = _scrollers[axis]->Value();
        // A glide stops at the end of the content and doesn't run past it; only dragging creates
        // an overshoot.
        const bool atEnd = (speed < 0 && at <= 0) || (speed > 0 && at >= _scrollers[axis]->High());
        if (std::abs(speed) < SlowestGlide || atEnd) speed = 0;
        if (std::abs(rest) < 0.5f) rest = 0;
        Along(_beyond, axis) = rest;
        moves |= speed != 0 || rest != 0;
    }
    UpdateContent();
    if (!moves) _glide->Pause();
}

void ScrollView::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("mode", &ScrollView::SetMode);
    attributes.Add("horizontal-scroller-visibility", &ScrollView::SetHorizontalScrollerVisibility);
    attributes.Add("vertical-scroller-visibility", &ScrollView::SetVerticalScrollerVisibility);
    attributes.Add("touch-scroll-type", &ScrollView::SetTouchScroll);
    attributes.Add("scroll-deceleration-rate", &ScrollView::SetDecelerationRate);
}

}  // namespace toolkit
