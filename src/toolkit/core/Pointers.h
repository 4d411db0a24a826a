#pragma once

#include <vector>

#include "toolkit/core/Panel.h"

namespace toolkit {

/// Tracks the pointers over a panel: the elements below them, captures and clicks.
class Pointers {
public:
    explicit Pointers(Panel& panel) : _panel(panel) {}

    void Handle(const PointerInput& input);
    void Handle(const WheelInput& input);

    Element* Captor(int pointerId) const;
    void Capture(int pointerId, Element* element);  // null releases the pointer
    /// Sends the capture-out events. They are delayed until the event in which the capture was lost
    /// has been handled.
    void TellLostCaptures();

    /// Called before the subtree is detached.
    void Leaving(Element& subtree);

    const Vector2* PositionOf(int pointerId) const;

private:
    struct Pointer {
        PointerInput Last;
        std::vector<ElementPtr> Over;  // from the root to the innermost
        ElementPtr Innermost;          // received the last over event
        ElementPtr Pressed;            // the target of the last press
        Rect PressedBound;             // its bound at that time, in panel coordinates
        ElementPtr Captor;
        bool IsThere = true;  // a lifted finger is kept to detect double taps
        int ClickCount = 0;
        double PressedAt = 0;
        Vector2 PressedPosition;
        uint32_t Moves = 0;  // counts changes of `Over`
    };
    struct Lost {
        ElementPtr Element;
        PointerInput Pointer;
        // The ancestors are kept alive, because the element's handlers may refer to them.
        std::vector<ElementPtr> Above;
    };

    Pointer* Find(int id) const;
    Pointer& Get(const PointerInput& input);
    template <class E>
    static void Fill(E& event, const Pointer& pointer);
    template <class E>
    void Tell(const ElementPtr& element, const Pointer& pointer);
    /// Returns the element below the pointer. A pressed button that shrinks stays below a finger at
    /// its edge.
    Element* Under(const Pointer& pointer) const;
    /// Returns the element that receives the pointer's events. Call it again for each event,
    /// because a handler may have captured the pointer or removed the element.
    ElementPtr TargetOf(const Pointer& pointer) const;
    /// Sends events for the elements that the pointer has left and entered since the last call.
    /// `hit` is the element below the pointer.
    void UpdateOver(Pointer& pointer, Element* hit);
    void Press(Pointer& pointer);
    void Move(Pointer& pointer, Vector2 delta);
    /// Ends a press. If it was canceled, it doesn't cause a click.
    void Lift(Pointer& pointer, bool isCanceled);
    void Click(Pointer& pointer, Element* released);
    void SetActive(Pointer& pointer, bool active);
    void Leave(Pointer& pointer);

    Panel& _panel;
    std::vector<std::unique_ptr<Pointer>> _all;
    std::vector<Lost> _lost;
};

}  // namespace toolkit
