#pragma once

#include <functional>
#include <optional>

#include "toolkit/core/Element.h"
#include "toolkit/core/Manipulator.h"

namespace ui {

/// Moves an element by its left and top, as long as it is dragged.
class DraggableManipulator final : public toolkit::Manipulator {
public:
    using Callback = std::function<void()>;

    Callback OnMoveCallback, OnReleaseCallback;
    Callback OnPressCallback;  ///< of anything in it, while only itself can be dragged
    bool IsParent = false;     ///< moves its parent, which hangs below the pointer by its middle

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

/// Turns drags on a map into steps to scroll it by. Taps reach what is on the map: the press
/// becomes a drag only after a few units. Of several fingers the last one drags.
class ParallaxMapScrollManipulator final : public toolkit::Manipulator {
public:
    using Vector2 = toolkit::Vector2;
    using Scrolled = std::function<void(Vector2 by)>;

    /// `ended` gets the speed, in units a second; 0 where the drag was cancelled.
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

/// Moves an element by its transform while it is dragged.
class ScreenSpaceDragger final : public toolkit::Manipulator {
public:
    using Vector2 = toolkit::Vector2;

    // All get the element's middle in the panel.
    std::function<void(Vector2 currentElementCenter)> OnDragStartCallback, OnDragEndCallback;
    /// The distance is that since the last call.
    std::function<void(Vector2 currentElementCenter, Vector2 currentPointerPos,
                       Vector2 pointerDistance)>
        OnDragMoveCallback;

    /// Tells nobody.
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
