#pragma once

#include <functional>
#include <optional>

#include "toolkit/core/Element.h"
#include "toolkit/core/Manipulator.h"

namespace ui {

/// Makes an element draggable by changing its left and top.
class DraggableManipulator final : public toolkit::Manipulator {
public:
    using Callback = std::function<void()>;

    Callback OnMoveCallback, OnReleaseCallback;
    /// Also called for presses on its descendants, which don't start a drag.
    Callback OnPressCallback;
    bool IsParent = false;  ///< moves the parent instead, with its center at the pointer

protected:
    void RegisterCallbacksOnTarget() override;

private:
    static constexpr int None = -1;

    toolkit::Element& Moved() const { return IsParent ? *Target()->Parent() : *Target(); }
    void Press(toolkit::PointerDownEvent& down);
    void End(int pointerId);

    int _pointerId = None;
    toolkit::Vector2 _startPosition, _previousPosition;
};

/// Turns drags on a map into scroll steps. Taps still reach the elements on the map, because a
/// press becomes a drag only after a few units. If several fingers touch the map, the last one
/// drags.
class ParallaxMapScrollManipulator final : public toolkit::Manipulator {
public:
    using Vector2 = toolkit::Vector2;
    using Scrolled = std::function<void(Vector2 by)>;

    /// `ended` receives the speed in units per second, or 0 if the drag was canceled.
    ParallaxMapScrollManipulator(Scrolled scroll, std::function<void()> started, Scrolled ended)
        : _scroll(std::move(scroll)), _started(std::move(started)), _ended(std::move(ended)) {}

    /// Lets the map glide on after a drag, until it comes to rest or is touched.
    void StartInertia();
    void StopInertia();

protected:
    void RegisterCallbacksOnTarget() override;
    void UnregisterCallbacksFromTarget() override;

private:
    static constexpr int None = -1;

    void Move(toolkit::PointerMoveEvent& move);
    void End(toolkit::PointerEvent& event, bool isCancelled);
    void Reset();
    void Glide();

    const Scrolled _scroll;
    const std::function<void()> _started;
    const Scrolled _ended;
    int _pointerId = None;
    bool _dragStarted = false;
    Vector2 _downPosition, _lastPosition, _velocity;
    toolkit::ItemPtr _inertia;
};

/// Makes an element draggable by changing its transform.
class ScreenSpaceDragger final : public toolkit::Manipulator {
public:
    using Vector2 = toolkit::Vector2;

    // All callbacks receive the element's center in the panel.
    std::function<void(Vector2 currentElementCenter)> OnDragStartCallback, OnDragEndCallback;
    /// `pointerDistance` is the distance since the last call.
    std::function<void(Vector2 currentElementCenter, Vector2 currentPointerPos,
                       Vector2 pointerDistance)>
        OnDragMoveCallback;

    /// Ends the drag without calling `OnDragEndCallback`.
    void CancelDrag();

protected:
    void RegisterCallbacksOnTarget() override;

private:
    static constexpr int None = -1;

    void Move(toolkit::PointerMoveEvent& move);
    void End(int pointerId);

    int _pointerId = None;
    Vector2 _pointerStart, _lastPointer;
    toolkit::Vector3 _elementStart;
};

}  // namespace ui
