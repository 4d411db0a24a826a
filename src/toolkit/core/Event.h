#pragma once

#include <any>
#include <string>

#include "toolkit/look/Geometry.h"

namespace toolkit {

class Element;
class Panel;

/// When a handler runs: on the event's way from the root to the target, or on its way back.
enum class Phase : uint8_t { Trickle, Bubble };

/// The elements that an event visits.
enum class Travel : uint8_t { TrickleAndBubble, TrickleOnly, TargetOnly };

/// Something that happens to an element. The path from the root to the element is determined when
/// the event is sent. Derive from this class to define other events.
class Event {
public:
    virtual ~Event() = default;

    virtual Travel GetTravel() const { return Travel::TrickleAndBubble; }
    /// If true, disabled elements don't receive the event.
    virtual bool NeedsEnabled() const { return false; }

    Element* Target() const { return _target; }
    Element* CurrentTarget() const { return _currentTarget; }

    /// Skips the other elements on the path. The current element's remaining handlers still run.
    void StopPropagation() { _stopped = true; }
    void StopImmediatePropagation() { _stopped = _stoppedAtOnce = true; }

private:
    friend class Element;

    Element* _target = nullptr;
    Element* _currentTarget = nullptr;
    bool _stopped = false;
    bool _stoppedAtOnce = false;
};

enum class PointerType : uint8_t { Mouse, Touch, Pen };

struct PointerEvent : Event {
    int PointerId = 0;
    toolkit::PointerType PointerType = toolkit::PointerType::Mouse;
    bool IsPrimary = true;
    int Button = 0;
    int ClickCount = 0;
    Vector2 Position;  // in panel coordinates

    bool NeedsEnabled() const override { return true; }
    /// The pointer's position in the coordinates of the current target.
    Vector2 LocalPosition() const;
};

struct PointerDownEvent : PointerEvent {};
struct PointerMoveEvent : PointerEvent {
    Vector2 Delta;
};
struct PointerUpEvent : PointerEvent {};
struct PointerCancelEvent : PointerEvent {};
struct PointerOverEvent : PointerEvent {};
struct PointerOutEvent : PointerEvent {};
struct ClickEvent : PointerEvent {};
struct WheelEvent : PointerEvent {
    Vector2 Delta;  // y points down
};

/// The pointer has entered the target or one of its descendants. Each element that the pointer
/// enters gets its own event. The target's handlers run in both phases.
struct PointerEnterEvent : PointerEvent {
    Travel GetTravel() const override { return Travel::TrickleOnly; }
    bool NeedsEnabled() const override { return false; }
};
struct PointerLeaveEvent : PointerEvent {
    Travel GetTravel() const override { return Travel::TrickleOnly; }
    bool NeedsEnabled() const override { return false; }
};
/// Like `PointerEnterEvent`, but only sent for the primary pointer.
struct MouseEnterEvent : PointerEnterEvent {};
struct MouseLeaveEvent : PointerLeaveEvent {};

/// The target has lost the pointer capture. Sent after the event during which this happened.
struct PointerCaptureOutEvent : PointerEvent {
    bool NeedsEnabled() const override { return false; }
};

struct KeyDownEvent : Event {
    /// 8 backspace, 13 and 271 enter, 27 escape, 127 delete, 273 to 276 arrows, 278 home, 279 end
    int KeyCode = 0;
    bool Shift = false;
    bool Control = false;
};
/// Typed or pasted text, sent to the focused element.
struct TextInputEvent : Event {
    std::string Text;
};
struct SubmitEvent : Event {
    bool NeedsEnabled() const override { return true; }
};

struct FocusInEvent : Event {};
struct FocusOutEvent : Event {};

template <class T>
struct ChangeEvent : Event {
    ChangeEvent(T old, T now) : Old(std::move(old)), New(std::move(now)) {}
    T Old, New;
};

/// A link in a rich text was tapped.
struct LinkUpEvent : Event {
    std::string LinkId;
};

struct AttachEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
/// Sent while the element is still in its panel.
struct DetachEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
struct GeometryEvent : Event {
    Rect Old, New;  // see `Element::Layout`
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
struct CustomStyleEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};

}  // namespace toolkit
