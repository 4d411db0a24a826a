/*
 * Turns the pointer and wheel input of one panel into events for its elements. `Handle` stores the
 * input in a record per pointer, lets `UpdateOver` tell the elements that were left or entered,
 * and then presses, moves or lifts. Handlers run in the middle of these steps and may capture the
 * pointer or detach elements. Therefore targets are looked up again for later steps, and shared
 * pointers keep the elements alive while they are told.
 */
#include "toolkit/core/Pointers.h"

#include <algorithm>

#include "base/Unhandled.h"

namespace toolkit {

namespace {

constexpr double DoubleClickMilliseconds = 400;
constexpr float DoubleClickDistance = 20;

}  // namespace

Pointers::Pointer* Pointers::Find(int id) const {
    for (const auto& pointer : _all) {
        if (pointer->Last.Id == id) return pointer.get();
    }
    return nullptr;
}

// Overwrites `Last`, so whoever needs the previous position must read it before. The records are
// allocated one by one, so references to them stay valid when `_all` grows.
Pointers::Pointer& Pointers::Get(const PointerInput& input) {
    Pointer* pointer = Find(input.Id);
    if (!pointer) pointer = _all.emplace_back(std::make_unique<Pointer>()).get();
    pointer->Last = input;
    pointer->IsThere = true;
    return *pointer;
}

Element* Pointers::Captor(int pointerId) const {
    const Pointer* pointer = Find(pointerId);
    return pointer ? pointer->Captor.get() : nullptr;
}

// Returns null for a pointer that has left, although its record still exists. The result points
// into the record and changes with the next `Get`.
const Vector2* Pointers::PositionOf(int pointerId) const {
    const Pointer* pointer = Find(pointerId);
    return pointer && pointer->IsThere ? &pointer->Last.Position : nullptr;
}

template <class E>
void Pointers::Fill(E& event, const Pointer& pointer) {
    event.PointerId = pointer.Last.Id;
    event.PointerType = pointer.Last.Type;
    event.IsPrimary = pointer.Last.IsPrimary;
    event.Button = pointer.Last.Button;
    event.ClickCount = pointer.ClickCount;
    event.Position = pointer.Last.Position;
}

template <class E>
void Pointers::Tell(const ElementPtr& element, const Pointer& pointer) {
    if (!element) return;
    E event;
    Fill(event, pointer);
    Panel::Guard("a pointer handler", [&] { element->Send(event); });
}

void Pointers::Capture(int pointerId, Element* element) {
    Pointer* pointer = Find(pointerId);
    if (!pointer || pointer->Captor.get() == element) return;
    if (pointer->Captor) {
        std::vector<ElementPtr> above;
        for (Element* e = pointer->Captor->Parent(); e; e = e->Parent()) {
            above.push_back(e->weak_from_this().lock());
        }
        _lost.push_back({pointer->Captor, pointer->Last, std::move(above)});
    }
    pointer->Captor = element ? element->shared_from_this() : nullptr;
    // After a capture, the pointer is no longer over the descendants of the captor. After a
    // release, the next move finds the elements below the pointer.
    if (element) UpdateOver(*pointer, element);
    if (_panel._sending == 0) TellLostCaptures();
}

void Pointers::TellLostCaptures() {
    while (!_lost.empty()) {
        // Copied and removed before the event is sent, because the handler may call `Capture`,
        // which appends to `_lost` or runs this loop again.
        const Lost lost = _lost.front();
        _lost.erase(_lost.begin());
        PointerCaptureOutEvent event;
        event.PointerId = lost.Pointer.Id;
        event.PointerType = lost.Pointer.Type;
        event.IsPrimary = lost.Pointer.IsPrimary;
        event.Position = lost.Pointer.Position;
        Panel::Guard("a capture-out handler", [&] { lost.Element->Send(event); });
    }
}

// Starts with what `Pick` finds, and only considers the pressed element if the pointer is still
// inside the bound it had when pressed. For example, a button from 0 to 100 shrinks to 5 to 95
// around its center. A finger at 2 now hits what is behind it, but the center at 50 is still the
// button's, so the button is returned.
Element* Pointers::Under(const Pointer& pointer) const {
    const Vector2 at = pointer.Last.Position;
    Element* const hit = _panel.Pick(at);
    const ElementPtr& pressed = pointer.Pressed;
    const Rect& before = pointer.PressedBound;
    if (!pressed || hit == pressed.get() || !before.Contains(at)) return hit;
    const Element* behind = nullptr;  // which of the two is drawn first
    _panel.Root().Walk([&](const Element& e) {
        if (&e == hit || &e == pressed.get()) behind = &e;
        return !behind;
    });
    // What is drawn after the pressed element lies on top of it and gets the pointer.
    if (hit && behind != hit) return hit;
    // Only if the element is still there: it may have been moved, hidden or covered.
    const Vector2 middle = before.Center();
    const Element* const there = _panel.Pick(middle);
    // Shrinking around the center passes this test, but moving by one unit or more doesn't.
    const bool stays = there && pressed->Contains(*there) &&
                       (pressed->WorldBound().Center() - middle).Length() < 1;
    return stays ? pressed.get() : hit;
}

ElementPtr Pointers::TargetOf(const Pointer& pointer) const {
    if (pointer.Captor) return pointer.Captor;
    Element* const under = Under(pointer);
    return under ? under->shared_from_this() : nullptr;
}

// Stores the new chain before it sends anything, so handlers already see the new state. The order
// is out, leave from the innermost outwards, over, and enter from the outside inwards. If the
// pointer goes from child B of A to its child C, B gets out and leave, then C gets over and enter.
// A gets neither leave nor enter, because it is in both chains.
void Pointers::UpdateOver(Pointer& pointer, Element* hit) {
    std::vector<ElementPtr> now;
    const Vector2 at = pointer.Last.Position;
    for (Element* e = hit; e; e = e->Parent()) {
        // While captured, the pointer is only over the captor and its ancestors, if they contain
        // it.
        if (!pointer.Captor || e->ContainsPoint(e->PanelToLocal(at))) {
            now.push_back(e->shared_from_this());
        }
    }
    std::reverse(now.begin(), now.end());
    if (now == pointer.Over) return;

    const std::vector<ElementPtr> before = std::exchange(pointer.Over, now);
    const ElementPtr out = std::exchange(pointer.Innermost, now.empty() ? nullptr : now.back());
    const uint32_t move = ++pointer.Moves;
    // A handler may capture the pointer, which calls this function again. The remaining events are
    // obsolete then.
    const auto missing = [](const std::vector<ElementPtr>& all, const ElementPtr& e) {
        return std::find(all.begin(), all.end(), e) == all.end();
    };
    if (out != pointer.Innermost) Tell<PointerOutEvent>(out, pointer);
    for (size_t i = before.size(); i-- > 0;) {
        if (!missing(now, before[i])) continue;
        before[i]->SetState(Element::Hover, false);
        before[i]->SetState(Element::Active, false);
        Tell<PointerLeaveEvent>(before[i], pointer);
        if (pointer.Last.IsPrimary) Tell<MouseLeaveEvent>(before[i], pointer);
    }
    // Checked only after the leave loop: a nested call compares with `now`, so it doesn't know the
    // elements that are only in `before`, and they would keep their hover state.
    if (move != pointer.Moves) return;
    if (out != pointer.Innermost) Tell<PointerOverEvent>(pointer.Innermost, pointer);
    for (const ElementPtr& element : now) {
        if (move != pointer.Moves) return;
        if (!missing(before, element)) continue;
        element->SetState(Element::Hover, true);
        Tell<PointerEnterEvent>(element, pointer);
        if (pointer.Last.IsPrimary) Tell<MouseEnterEvent>(element, pointer);
    }
}

void Pointers::Leaving(Element& subtree) {
    for (size_t p = 0; p < _all.size(); ++p) {
        Pointer& pointer = *_all[p];
        // `Over` runs from the root inwards, so the elements of a subtree are at its end and can
        // be taken off the back.
        while (!pointer.Over.empty() && subtree.Contains(*pointer.Over.back())) {
            const ElementPtr last = pointer.Over.back();
            pointer.Over.pop_back();
            // This stops an `UpdateOver` that is still sending events, before it enters elements
            // that are about to be detached.
            ++pointer.Moves;
            if (pointer.Innermost == last) {
                Tell<PointerOutEvent>(last, pointer);
                pointer.Innermost = nullptr;
            }
            Tell<PointerLeaveEvent>(last, pointer);
            if (pointer.Last.IsPrimary) Tell<MouseLeaveEvent>(last, pointer);
        }
        if (pointer.Captor && subtree.Contains(*pointer.Captor)) {
            Capture(pointer.Last.Id, nullptr);
        }
        // Without a pressed element, `Click` sends nothing when the pointer is lifted.
        if (pointer.Pressed && subtree.Contains(*pointer.Pressed)) pointer.Pressed = nullptr;
    }
}

void Pointers::SetActive(Pointer& pointer, bool active) {
    for (const ElementPtr& element : pointer.Over) element->SetState(Element::Active, active);
}

void Pointers::Handle(const PointerInput& input) {
    // Handled before `Get`, so that a leave of an unknown pointer doesn't create a record.
    if (input.What == PointerInput::Leave) {
        if (Pointer* pointer = Find(input.Id)) Leave(*pointer);
        return;
    }
    // Must come before `Get`, which overwrites the position that `last` points to. From (10, 10)
    // to (14, 7) the delta is (4, -3). It is zero if the pointer wasn't there before.
    const Vector2* last = PositionOf(input.Id);
    const Vector2 delta = last ? input.Position - *last : Vector2{};
    Pointer& pointer = Get(input);
    // Elements are entered before they receive the event itself. For a captured pointer, the
    // target is the captor.
    UpdateOver(pointer, TargetOf(pointer).get());
    switch (input.What) {
        case PointerInput::Down:
            return Press(pointer);
        case PointerInput::Move:
            return Move(pointer, delta);
        case PointerInput::Up:
        case PointerInput::Cancel:
            return Lift(pointer, input.What == PointerInput::Cancel);
        case PointerInput::Leave:
            break;
    }
}

void Pointers::Press(Pointer& pointer) {
    const Vector2 position = pointer.Last.Position;
    // Each press is compared with the previous one, not with the first. Three presses at 1000,
    // 1300 and 1600 ms in the same place count 1, 2 and 3.
    const bool again = _panel.Now() - pointer.PressedAt < DoubleClickMilliseconds &&
                       (position - pointer.PressedPosition).Length() < DoubleClickDistance;
    pointer.ClickCount = again ? pointer.ClickCount + 1 : 1;
    pointer.PressedAt = _panel.Now();
    pointer.PressedPosition = position;
    pointer.Pressed = TargetOf(pointer);
    // Measured before the active state is set and the down event is sent, because both may change
    // the size of the element. `Under` relies on this bound.
    if (pointer.Pressed) pointer.PressedBound = pointer.Pressed->WorldBound();
    SetActive(pointer, true);
    const Element* focused = _panel.FocusedElement();
    const ElementPtr pressed = pointer.Pressed;
    Tell<PointerDownEvent>(pressed, pointer);
    if (_panel.FocusedElement() != focused) return;  // a handler has moved the focus
    // The nearest element that is focusable and enabled gets the focus, starting with the pressed
    // one. If there is none, `SetFocus` receives null.
    Element* wants = pressed.get();
    while (wants && !(wants->IsFocusable() && wants->IsEnabled())) wants = wants->Parent();
    _panel.SetFocus(wants);
}

void Pointers::Move(Pointer& pointer, Vector2 delta) {
    const ElementPtr to = TargetOf(pointer);
    if (!to) return;
    PointerMoveEvent event;
    Fill(event, pointer);
    event.Delta = delta;
    Panel::Guard("a pointer handler", [&] { to->Send(event); });
}

// The target is determined first, so that a captor still receives the up or cancel event. The
// capture is released after it.
void Pointers::Lift(Pointer& pointer, bool isCanceled) {
    const ElementPtr to = TargetOf(pointer);
    SetActive(pointer, false);
    if (isCanceled) {
        Tell<PointerCancelEvent>(to, pointer);
        pointer.Pressed = nullptr;
    } else {
        Tell<PointerUpEvent>(to, pointer);
        // If an ancestor has captured the pointer or an overlay has covered the pressed element, it
        // hasn't received the event. Tell it that the press is over.
        const ElementPtr pressed = pointer.Pressed;
        if (pressed && to && !pressed->Contains(*to)) Tell<PointerCancelEvent>(pressed, pointer);
    }
    Capture(pointer.Last.Id, nullptr);
    // After a cancel, `Pressed` is already null, so this has no effect.
    Click(pointer, to.get());
    if (pointer.Last.Type == PointerType::Mouse && !isCanceled) {
        // The mouse is still there and enters what is really below it, now that there is no
        // captor. A finger or a canceled pointer leaves everything.
        UpdateOver(pointer, _panel.Pick(pointer.Last.Position));
    } else {
        Leave(pointer);
    }
}

void Pointers::Click(Pointer& pointer, Element* released) {
    // Must be called before `Pressed` is cleared, because the result depends on it.
    const Element* const under = Under(pointer);
    const ElementPtr pressed = std::exchange(pointer.Pressed, nullptr);
    if (!pressed || !released) return;
    // The click goes to the nearest element that contains both ends of the press. Pressed on the
    // icon of a button and released on its label, it goes to the button.
    Element* common = released;
    while (common && !common->Contains(*pressed)) common = common->Parent();
    if (!common) return;
    // A captor gets the up event even if the pointer is far away. This test prevents a click in
    // that case.
    const bool isOver = common->ContainsPoint(common->PanelToLocal(pointer.Last.Position));
    if (!isOver && under != pressed.get()) return;
    Tell<ClickEvent>(common->shared_from_this(), pointer);
}

void Pointers::Leave(Pointer& pointer) {
    UpdateOver(pointer, nullptr);
    // `PositionOf` now returns null, so the next input starts with a delta of zero.
    pointer.IsThere = false;
}

void Pointers::Handle(const WheelInput& input) {
    // Captures don't matter here: the wheel goes to what is below the position.
    Element* hit = _panel.Pick(input.Position);
    if (!hit) return;
    WheelEvent event;
    event.Position = input.Position;
    event.Delta = input.Delta;
    Panel::Guard("a wheel handler", [&] { hit->Send(event); });
}

}  // namespace toolkit
