/*
 * Turns pointer events on a target element into dragging or scrolling. DraggableManipulator moves
 * an element through its left and top styles, ScreenSpaceDragger moves it through its transform,
 * and ParallaxMapScrollManipulator only reports distances and can glide on afterwards. Each
 * follows one pointer, whose id is kept from the press until the end, and ignores events of
 * others. The id is cleared before the capture is released, so that the resulting capture-out
 * event does not end the same drag twice.
 */
#include "ui/widgets/inputs/Manipulators.h"

#include <algorithm>
#include <cmath>

#include "engine/core/World.h"

namespace ui {

using toolkit::Length, toolkit::Phase, toolkit::Vector2;

void DraggableManipulator::RegisterCallbacksOnTarget() {
    toolkit::Element& target = *Target();
    Subs.Add(target.On<toolkit::PointerDownEvent>([this](auto& down) { Press(down); }));
    Subs.Add(target.On<toolkit::PointerMoveEvent>([this](auto& move) {
        if (move.PointerId != _pointerId) return;
        // Both stored positions stay fixed during the drag, so each move is computed from the
        // press and errors do not add up. With left at 0, a press at 100 and a move to 105 give 5.
        const Vector2 to = _startPosition + move.Position - _previousPosition;
        Moved().InlineStyle().SetLeft(Length(to.x));
        Moved().InlineStyle().SetTop(Length(to.y));
        move.StopPropagation();
        // Callbacks are copied before the call, so that one which replaces the member does not
        // destroy the function that is running.
        if (const Callback moved = OnMoveCallback) moved();
    }));
    Subs.Add(target.On<toolkit::PointerUpEvent>([this](auto& up) {
        // The id has to be compared before End clears it.
        if (up.PointerId == _pointerId) up.StopPropagation();
        End(up.PointerId);
    }));
    Subs.Add(target.On<toolkit::PointerCaptureOutEvent>([this](auto& out) { End(out.PointerId); }));
}

void DraggableManipulator::Press(toolkit::PointerDownEvent& down) {
    toolkit::Element& target = *Target();
    if (down.Target() == &target && _pointerId == None) {
        const toolkit::Element& moved = Moved();
        _startPosition = {moved.ResolvedLength(toolkit::StyleProperty::Left),
                          moved.ResolvedLength(toolkit::StyleProperty::Top)};
        _previousPosition = down.Position;
        // Here the element is centred on the pointer horizontally instead of keeping its offset.
        // With left and layout x both 10 and a width of 40, a move to 100 gives 10 - 20 + 100 - 10
        // = 80, which puts the centre at 100.
        if (IsParent) {
            const float half = moved.Layout().width / 2;
            _startPosition = _startPosition - Vector2{half, half};
            _previousPosition = {moved.Layout().x, moved.Layout().y};
        }
        _pointerId = down.PointerId;
        target.Capture(_pointerId);
        down.StopPropagation();
    }
    if (const Callback pressed = OnPressCallback) pressed();
}

void DraggableManipulator::End(int pointerId) {
    if (pointerId != _pointerId || _pointerId == None) return;
    _pointerId = None;
    Target()->Release(pointerId);
    if (const Callback released = OnReleaseCallback) released();
}

namespace {

// Friction is the rate of decay per second and Step is in seconds: each step keeps exp(-0.08),
// about 92%, of the speed.
constexpr float DragThreshold = 2, Friction = 5, Step = 0.016f;
// A step of 0.1 in 0.016 s is a speed of 6.25, which is where a glide ends.
constexpr float SlowestSpeed = 1, ShortestStep = 0.1f;

}  // namespace

void ParallaxMapScrollManipulator::RegisterCallbacksOnTarget() {
    toolkit::Element& target = *Target();
    // The handlers run in the trickle phase, before those of the children, so a drag can begin on
    // top of a child and still be taken by the map.
    const auto on = [&]<class E>(std::type_identity<E>, auto handler) {
        Subs.Add(target.On<E>(std::move(handler), Phase::Trickle));
    };
    on(std::type_identity<toolkit::PointerDownEvent>(), [this](toolkit::PointerDownEvent& down) {
        // The latest press wins. Reset must come before the new id is stored, as it releases and
        // clears the old one.
        Reset();
        StopInertia();
        _pointerId = down.PointerId;
        _downPosition = _lastPosition = down.LocalPosition();
    });
    on(std::type_identity<toolkit::PointerMoveEvent>(), [this](auto& move) { Move(move); });
    on(std::type_identity<toolkit::PointerUpEvent>(), [this](auto& up) { End(up, false); });
    on(std::type_identity<toolkit::PointerCancelEvent>(),
       [this](auto& cancel) { End(cancel, true); });
    on(std::type_identity<toolkit::PointerCaptureOutEvent>(), [this, &target](auto& out) {
        // In the trickle phase, events meant for children pass through here as well. Only the
        // map's own loss of capture ends the drag.
        if (out.Target() == &target) End(out, true);
    });
}

void ParallaxMapScrollManipulator::UnregisterCallbacksFromTarget() {
    Reset();
    StopInertia();
    Manipulator::UnregisterCallbacksFromTarget();
}

void ParallaxMapScrollManipulator::Move(toolkit::PointerMoveEvent& move) {
    if (move.PointerId != _pointerId || _pointerId == None) return;
    const Vector2 position = move.LocalPosition();
    if (!_dragStarted) {
        // _lastPosition is left at the press, so the first reported distance includes the travel
        // below the threshold.
        if ((position - _downPosition).Length() < DragThreshold) return;
        _dragStarted = true;
        Target()->Capture(_pointerId);
        if (const auto started = _started) started();
    }
    const Vector2 delta = position - std::exchange(_lastPosition, position);
    move.StopImmediatePropagation();
    // The lower limit avoids a division by zero in a frame without elapsed time.
    _velocity = delta * (1 / std::max(engine::Time().unscaledDelta, 0.0001f));
    if (const Scrolled scroll = _scroll) scroll(delta);
}

void ParallaxMapScrollManipulator::End(toolkit::PointerEvent& event, bool isCancelled) {
    if (event.PointerId != _pointerId || _pointerId == None) return;
    // Read before Reset clears it, to tell a drag from a tap.
    const bool hadStarted = _dragStarted;
    Reset();
    if (isCancelled) _velocity = {};
    if (!hadStarted && !isCancelled) return;  // a tap
    event.StopImmediatePropagation();
    if (const Scrolled ended = _ended) ended(_velocity);  // the callback may remove the map
}

void ParallaxMapScrollManipulator::Reset() {
    const int pointerId = std::exchange(_pointerId, None);
    // The pointer is captured only once a drag has started, so only then is there something to
    // release.
    if (std::exchange(_dragStarted, false) && Target()) Target()->Release(pointerId);
}

void ParallaxMapScrollManipulator::StartInertia() {
    // StopInertia sets the speed to zero, so it is saved first and restored for the new glide.
    const Vector2 velocity = _velocity;
    StopInertia();
    if (!Target() || velocity.Length() <= SlowestSpeed) return;
    _velocity = velocity;
    _inertia = Target()->Schedule([this](auto) { Glide(); })->Every(Step * 1000);
}

void ParallaxMapScrollManipulator::Glide() {
    _velocity = _velocity * std::exp(-Friction * Step);
    const Vector2 step = _velocity * Step;
    if (step.Length() <= ShortestStep) return StopInertia();
    if (const Scrolled scroll = _scroll) scroll(step);
}

void ParallaxMapScrollManipulator::StopInertia() {
    if (_inertia) std::exchange(_inertia, nullptr)->Pause();
    _velocity = {};
}

void ScreenSpaceDragger::RegisterCallbacksOnTarget() {
    toolkit::Element& target = *Target();
    Subs.Add(target.On<toolkit::PointerDownEvent>([this, &target](auto& down) {
        if (_pointerId != None) return;
        _pointerId = down.PointerId;
        _pointerStart = _lastPointer = down.Position;
        _elementStart = target.TransformPosition();
        target.Capture(_pointerId);
        down.StopPropagation();
        if (const auto started = OnDragStartCallback) started(target.WorldBound().Center());
    }));
    Subs.Add(target.On<toolkit::PointerMoveEvent>([this](auto& move) { Move(move); }));
    Subs.Add(target.On<toolkit::PointerUpEvent>([this](auto& up) {
        if (up.PointerId == _pointerId) up.StopPropagation();
        End(up.PointerId);
    }));
    Subs.Add(target.On<toolkit::PointerCaptureOutEvent>([this](auto& out) { End(out.PointerId); }));
}

void ScreenSpaceDragger::Move(toolkit::PointerMoveEvent& move) {
    if (move.PointerId != _pointerId || _pointerId == None) return;
    toolkit::Element& target = *Target();
    const Vector2 by = move.Position - _pointerStart;
    // The position is derived from the start of the drag and keeps z, while the distance told to
    // the callback is only the part since the last move.
    target.SetTransformPosition({_elementStart.x + by.x, _elementStart.y + by.y, _elementStart.z});
    move.StopPropagation();
    const Vector2 distance = move.Position - std::exchange(_lastPointer, move.Position);
    if (const auto moved = OnDragMoveCallback) {
        moved(target.WorldBound().Center(), move.Position, distance);
    }
}

void ScreenSpaceDragger::End(int pointerId) {
    if (pointerId != _pointerId || _pointerId == None) return;
    _pointerId = None;
    // Holds the element until the end of the method, as a handler may drop the last other
    // reference to it while the bounds are still needed.
    const auto target = Target()->shared_from_this();
    target->Release(pointerId);
    if (const auto ended = OnDragEndCallback) ended(target->WorldBound().Center());
}

// Ends the drag without OnDragEndCallback and leaves the element where it was dragged to.
void ScreenSpaceDragger::CancelDrag() {
    const int pointerId = std::exchange(_pointerId, None);
    if (pointerId != None && Target()) Target()->Release(pointerId);
}

}  // namespace ui
