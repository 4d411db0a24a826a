#pragma once

#include <map>

#include "base/Observable.h"
#include "toolkit/core/Element.h"
#include "toolkit/core/Manipulator.h"

namespace ui {

/// A view that can be panned and zoomed.
class IPanAndZoomable {
public:
    virtual ~IPanAndZoomable() = default;
    virtual float Zoom() const = 0;
    virtual void SetZoom(float zoom) = 0;
    virtual toolkit::Vector2 Offset() const = 0;
    virtual void SetOffset(toolkit::Vector2 offset) = 0;
};

// `Delta` is the total change since the beginning of the gesture.
struct ZoomEvent {
    toolkit::Vector2 Position;
    float Delta = 0;
    bool IsExpanding() const { return Delta > 0; }
    bool IsPinching() const { return Delta < 0; }
};
struct PanEvent {
    toolkit::Vector2 Position, Delta;
};

/// Recognizes two fingers and the mouse wheel as zooming, and one finger as panning.
class PanAndZoomManipulator final : public toolkit::Manipulator {
public:
    base::Observable<ZoomEvent> ZoomStarted() const { return _zoomStarted; }
    base::Observable<ZoomEvent> ZoomChanged() const { return _zoomChanged; }
    base::Observable<ZoomEvent> ZoomEnded() const { return _zoomEnded; }
    base::Observable<PanEvent> PanStarted() const { return _panStarted; }
    base::Observable<PanEvent> PanChanged() const { return _panChanged; }
    base::Observable<PanEvent> PanEnded() const { return _panEnded; }

    float PinchMinDeltaChange = 1;
    float CapturePointerDelta = 7;  ///< the distance after which the element captures the pointer
    float WheelDeltaMultiplier = 0.3f;
    float PinchDeltaMultiplier = 0.01f;
    float PanDeltaMultiplier = 1;

protected:
    void RegisterCallbacksOnTarget() override;

private:
    void Down(int id, toolkit::Vector2 at);
    void Move(toolkit::PointerMoveEvent& move);
    void Lift(int id);
    void StartPan(toolkit::Vector2 at);
    void EndPan();
    void EndZoom();
    toolkit::Vector2 PinchCenter() const;
    float PinchDistance() const;

    std::map<int, toolkit::Vector2> _touches;
    bool _isPinching = false, _isPanning = false;
    float _pinchStartDistance = 0, _pinchDelta = 0, _pinchLastReported = 0;
    toolkit::Vector2 _panStart, _panDelta;
    base::Subject<ZoomEvent> _zoomStarted, _zoomChanged, _zoomEnded;
    base::Subject<PanEvent> _panStarted, _panChanged, _panEnded;
};

/// Pans and zooms a view by gestures on an element, as long as the controller exists. The zoom is
/// kept within the limits.
class PanAndZoomController {
public:
    /// Throws `ArgumentError` if `minimum` is greater than `maximum`.
    PanAndZoomController(toolkit::Element& target, IPanAndZoomable& view, float minimum,
                         float maximum, float initial);

    PanAndZoomManipulator& Manipulator() { return _manipulator; }

private:
    PanAndZoomManipulator _manipulator;
    float _zoomAtStart = 1;
    toolkit::Vector2 _offsetAtStart;
    base::DisposableCollection _subs;
};

}  // namespace ui
