#pragma once

#include <any>
#include <string>

#include "toolkit/look/Geometry.h"

namespace toolkit {

class Element;
class Panel;

/// When a handler runs: on the way from the root to the target, or on the way back.
enum class Phase : uint8_t { Trickle, Bubble };

/// Which elements an event visits.
enum class Travel : uint8_t { TrickleAndBubble, TrickleOnly, TargetOnly };

/// Something that happens to an element. The path from the root is fixed when it is sent. A class
/// of one's own only needs to derive from this one.
class Event {
public:
    virtual ~Event() = default;

    virtual Travel GetTravel() const { return Travel::TrickleAndBubble; }
    /// Disabled elements don't hear of it.
    virtual bool NeedsEnabled() const { return false; }

    Element* Target() const { return _target; }
    Element* CurrentTarget() const { return _currentTarget; }

    /// The current element's other handlers still run.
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
    Vector2 Position;  // in the panel

    bool NeedsEnabled() const override { return true; }
    /// The pointer's place in the space of the current target.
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
    Vector2 Delta;  // y grows downwards
};

/// The pointer is over the target or something in it. One for each element entered; the target is
/// told in both phases.
struct PointerEnterEvent : PointerEvent {
    Travel GetTravel() const override { return Travel::TrickleOnly; }
    bool NeedsEnabled() const override { return false; }
};
struct PointerLeaveEvent : PointerEvent {
    Travel GetTravel() const override { return Travel::TrickleOnly; }
    bool NeedsEnabled() const override { return false; }
};
/// As `PointerEnterEvent`, for the primary pointer only.
struct MouseEnterEvent : PointerEnterEvent {};
struct MouseLeaveEvent : PointerLeaveEvent {};

/// The target no longer holds the pointer. Comes after the event in which that happened.
struct PointerCaptureOutEvent : PointerEvent {
    bool NeedsEnabled() const override { return false; }
};

struct KeyDownEvent : Event {
    int KeyCode =
        0;  // 8 backspace, 13 and 271 enter, 27 escape, 127 delete, 273 to 279 the arrows …
    bool Shift = false;
    bool Control = false;
};
/// Typed or pasted text, on the way to the focused element.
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
/// The element still stands in its panel.
struct DetachEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
struct GeometryEvent : Event {
    Rect Old, New;  // as `Element::Layout`
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
struct CustomStyleEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};

}  // namespace toolkit
