#pragma once

#include <vector>

#include "toolkit/core/Panel.h"

namespace toolkit {

/// The pointers over a panel: what each is over, who captured it, and the clicks it makes.
class Pointers {
public:
    explicit Pointers(Panel& panel) : _panel(panel) {}

    void Handle(const PointerInput& input);
    void Handle(const WheelInput& input);

    Element* Captor(int pointerId) const;
    void Capture(int pointerId, Element* element);  // none releases
    /// Capture-out events wait for the end of the event in which the capture was lost.
    void TellLostCaptures();

    /// The subtree is about to be detached.
    void Leaving(Element& subtree);

    const Vector2* PositionOf(int pointerId) const;

private:
    struct Pointer {
        PointerInput Last;
        std::vector<ElementPtr> Over;  // from the root to the innermost
        ElementPtr Innermost;          // what the over event went to
        ElementPtr Pressed;            // the target of its press
        ElementPtr Captor;
        bool IsThere = true;  // a lifted finger is kept for its next tap
        int ClickCount = 0;
        double PressedAt = 0;
        Vector2 PressedPosition;
        uint32_t Moves = 0;  // counts changes of `Over`
    };
    struct Lost {
        ElementPtr Element;
        PointerInput Pointer;
        std::vector<ElementPtr> Above;  // their handlers may be the element's
    };

    Pointer* Find(int id) const;
    Pointer& Get(const PointerInput& input);
    template <class E>
    static void Fill(E& event, const Pointer& pointer);
    template <class E>
    void Tell(const ElementPtr& element, const Pointer& pointer);
    /// Sends what the pointer left and entered since the last time. `hit` is what it is on.
    void UpdateOver(Pointer& pointer, Element* hit);
    void Click(Pointer& pointer, Element* released);
    void Press(Pointer& pointer, bool down);
    void Leave(Pointer& pointer);

    Panel& _panel;
    std::vector<std::unique_ptr<Pointer>> _all;
    std::vector<Lost> _lost;
};

}  // namespace toolkit
