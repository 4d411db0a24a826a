/*
 * Keeps the panels of a window sorted by `SortOrder` and passes input to one of them. Pointer and
 * wheel input goes to the topmost panel whose `Pick` finds something, while keys and text follow
 * the focus. Positions arrive in pixels and are converted by the receiving panel. The stack stores
 * plain pointers and doesn't own the panels.
 */
#include "toolkit/core/PanelStack.h"

#include <algorithm>

namespace toolkit {

void PanelStack::Add(Panel& panel) {
    const auto above = std::find_if(_panels.begin(), _panels.end(), [&](const Panel* other) {
        return other->Settings().SortOrder > panel.Settings().SortOrder;
    });
    // Inserting before the first larger order puts a panel on top of those with an equal one: 5
    // added to 0, 5, 9 becomes the third.
    _panels.insert(above, &panel);
}

void PanelStack::Remove(Panel& panel) {
    std::erase(_panels, &panel);
    // Otherwise the next input of such a pointer would be sent to the removed panel.
    std::erase_if(_pointers, [&](const Pointer& pointer) { return pointer.On == &panel; });
}

Panel* PanelStack::Under(Vector2 pixels) const {
    for (size_t i = _panels.size(); i-- > 0;) {
        if (_panels[i]->Pick(_panels[i]->ScreenToPanel(pixels))) return _panels[i];
    }
    return nullptr;
}

Panel* PanelStack::Focused() const {
    for (size_t i = _panels.size(); i-- > 0;) {
        if (_panels[i]->FocusedElement()) return _panels[i];
    }
    return _panels.empty() ? nullptr : _panels.back();
}

void PanelStack::Push(PointerInput input) {
    auto known = std::find_if(_pointers.begin(), _pointers.end(),
                              [&](const Pointer& pointer) { return pointer.Id == input.Id; });
    if (known == _pointers.end()) {
        known = _pointers.insert(known, Pointer{input.Id, nullptr, false});
    }
    const Vector2 pixels = input.Position;
    const auto send = [&](Panel& panel) {
        input.Position = panel.ScreenToPanel(pixels);
        panel.Push(input);
    };
    // While pressed, the pointer keeps its panel even if it moves over another one.
    if (!known->IsDown) {
        Panel* under = Under(pixels);
        if (known->On && known->On != under) {
            // The old panel gets a leave first, then `What` is restored for the new panel.
            const PointerInput::Kind what = std::exchange(input.What, PointerInput::Leave);
            send(*known->On);
            input.What = what;
        }
        known->On = under;
    }
    if (known->On) send(*known->On);
    known->IsDown =
        input.What == PointerInput::Down || (known->IsDown && input.What == PointerInput::Move);
    // A mouse stays in the list, so that its next move can still send a leave to the old panel.
    if (!known->IsDown && input.Type == PointerType::Touch) _pointers.erase(known);
}

void PanelStack::Push(WheelInput input) {
    Panel* under = Under(input.Position);
    if (!under) return;
    input.Position = under->ScreenToPanel(input.Position);
    under->Push(input);
}

void PanelStack::Push(const KeyInput& input) {
    if (Panel* panel = Focused()) panel->Push(input);
}

void PanelStack::Push(const TextInput& input) {
    if (Panel* panel = Focused()) panel->Push(input);
}

void PanelStack::SetPixels(Vector2 pixels) {
    for (Panel* panel : _panels) panel->SetPixels(pixels);
}

// These loops use indices, because handlers may add or remove panels.
void PanelStack::Begin(double seconds) {
    for (size_t i = 0; i < _panels.size(); ++i) _panels[i]->Begin(seconds);
}

void PanelStack::Finish() {
    for (size_t i = 0; i < _panels.size(); ++i) _panels[i]->Finish();
}

}  // namespace toolkit
