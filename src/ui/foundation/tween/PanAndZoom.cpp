/*
 * Turns pointer and wheel events on an element into pan and zoom events, and applies those to a
 * view. The manipulator keeps the last position of each pressed pointer: one pointer pans, two
 * pinch, and Down and Lift switch between the two. Changes are measured from the start of a
 * gesture, not from the previous event. The controller therefore stores the view's zoom or offset
 * at each start and adds the change to it, so a start has to arrive before its changes.
 */
#include "ui/foundation/tween/PanAndZoom.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"

using toolkit::Vector2;

namespace ui {

void PanAndZoomManipulator::RegisterCallbacksOnTarget() {
    toolkit::Element& target = *Target();
    Subs.Add(target.On<toolkit::PointerDownEvent>(
        [this](auto& down) { Down(down.PointerId, down.Position); }));
    Subs.Add(target.On<toolkit::PointerMoveEvent>([this](auto& move) { Move(move); }));
    // Handled in the trickle phase, before a descendant can stop the event.
    Subs.Add(target.On<toolkit::PointerUpEvent>([this](auto& up) { Lift(up.PointerId); },
                                                toolkit::Phase::Trickle));
    Subs.Add(target.On<toolkit::PointerCancelEvent>([this](auto& lost) { Lift(lost.PointerId); },
                                                    toolkit::Phase::Trickle));
    Subs.Add(target.On<toolkit::WheelEvent>([this](auto& wheel) {
        const Vector2 at = wheel.LocalPosition();
        const float delta = -wheel.Delta.y * WheelDeltaMultiplier;  // scrolling up zooms in
        // One turn of the wheel is a whole gesture: the start makes the controller store the
        // current zoom, to which the change is then added.
        _zoomStarted.OnNext({at});
        _zoomChanged.OnNext({at, delta});
        _zoomEnded.OnNext({at, delta});
    }));
}

Vector2 PanAndZoomManipulator::PinchCenter() const {
    if (_touches.size() != 2) return {};
    return (_touches.begin()->second + _touches.rbegin()->second) * 0.5f;
}

float PanAndZoomManipulator::PinchDistance() const {
    if (_touches.size() != 2) return 0;
    return (_touches.begin()->second - _touches.rbegin()->second).Length();
}

void PanAndZoomManipulator::Down(int id, Vector2 at) {
    _touches[id] = at;
    // A third pointer is recorded but begins nothing new.
    if (_touches.size() == 2 && !_isPinching) {
        // The pan is ended before the pinch begins, so subscribers don't see both at once.
        EndPan();
        _pinchStartDistance = PinchDistance();
        _pinchDelta = _pinchLastReported = 0;
        _isPinching = true;
        _zoomStarted.OnNext({PinchCenter()});
    } else if (_touches.size() == 1 && !_isPanning) {
        StartPan(at);
    }
}

void PanAndZoomManipulator::Move(toolkit::PointerMoveEvent& move) {
    const auto touch = _touches.find(move.PointerId);
    // Pointers that aren't pressed also move, and are ignored.
    if (touch == _touches.end()) return;
    touch->second = move.Position;
    if (_touches.size() == 2 && _isPinching) {
        _pinchDelta = PinchDistance() - _pinchStartDistance;
        // Compared with the last reported value, so small movements add up: with a threshold of 5,
        // two steps of 3 are reported together as 6.
        if (std::abs(_pinchDelta - _pinchLastReported) >= PinchMinDeltaChange) {
            _pinchLastReported = _pinchDelta;
            // Neither finger may click what it holds.
            for (const auto& [id, at] : _touches) Target()->Capture(id);
            _zoomChanged.OnNext({PinchCenter(), _pinchDelta * PinchDeltaMultiplier});
        }
        move.StopPropagation();
    } else if (_touches.size() == 1 && _isPanning) {
        _panDelta = move.Position - _panStart;
        _panChanged.OnNext({move.Position, _panDelta * PanDeltaMultiplier});
        // Captured only after some distance, so a short press can still reach what lies beneath.
        if (_panDelta.Length() >= CapturePointerDelta && Target()) {
            Target()->Capture(move.PointerId);
        }
    }
}

void PanAndZoomManipulator::Lift(int id) {
    // Remembered here because EndZoom clears the flag.
    const bool wasPinching = _isPinching;
    _touches.erase(id);
    if (Target()) Target()->Release(id);
    if (_touches.size() <= 1) {
        EndZoom();
        // The finger that stays goes on as a new pan from its last position, so the view doesn't
        // jump.
        if (wasPinching && _touches.size() == 1) StartPan(_touches.begin()->second);
    }
    if (_touches.empty()) EndPan();
}

void PanAndZoomManipulator::StartPan(Vector2 at) {
    _panStart = at;
    _panDelta = {};
    _isPanning = true;
    _panStarted.OnNext({at, {}});
}

void PanAndZoomManipulator::EndPan() {
    // Clears the flag before reporting, so a pan ends once and an end without a pan is silent.
    if (std::exchange(_isPanning, false)) {
        _panEnded.OnNext({_panStart, _panDelta * PanDeltaMultiplier});
    }
}

void PanAndZoomManipulator::EndZoom() {
    if (std::exchange(_isPinching, false)) {
        _zoomEnded.OnNext({PinchCenter(), _pinchDelta * PinchDeltaMultiplier});
    }
}

PanAndZoomController::PanAndZoomController(toolkit::Element& target, IPanAndZoomable& view,
                                           float minimum, float maximum, float initial) {
    // Checked first, since std::clamp is undefined for crossed bounds.
    if (minimum > maximum) throw base::ArgumentError("The minimum zoom exceeds the maximum");
    // The handlers refer to the view and to this controller, so the view must outlive the
    // subscriptions.
    _subs.Add(_manipulator.ZoomStarted().Subscribe([this, &view] { _zoomAtStart = view.Zoom(); }));
    _subs.Add(_manipulator.ZoomChanged().Subscribe([=, this, &view](const ZoomEvent& zoom) {
        // With a start of 1, a change of 0.5 and a maximum of 1.2, the zoom becomes 1.2.
        view.SetZoom(std::clamp(_zoomAtStart + zoom.Delta, minimum, maximum));
    }));
    _subs.Add(
        _manipulator.PanStarted().Subscribe([this, &view] { _offsetAtStart = view.Offset(); }));
    _subs.Add(_manipulator.PanChanged().Subscribe(
        [this, &view](const PanEvent& pan) { view.SetOffset(_offsetAtStart + pan.Delta); }));
    const float zoom = std::clamp(initial, minimum, maximum);
    if (zoom != view.Zoom()) view.SetZoom(zoom);
    // Set last, so that the handlers are in place before input can arrive.
    _manipulator.SetTarget(&target);
}

}  // namespace ui
