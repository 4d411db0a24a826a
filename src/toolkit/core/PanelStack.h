#pragma once

#include <vector>

#include "toolkit/core/Panel.h"

namespace toolkit {

/// All panels of a window in sort order. Input positions are in pixels from the top left corner.
/// Input goes to the topmost panel that has an element there; a pressed pointer stays with its
/// panel. A frame updates all panels.
class PanelStack {
public:
    /// The panel must be removed before it is destroyed.
    void Add(Panel& panel);
    void Remove(Panel& panel);
    /// The panels in painting order, the topmost last.
    const std::vector<Panel*>& All() const { return _panels; }

    /// `Position` is in pixels.
    void Push(PointerInput input);
    void Push(WheelInput input);
    /// Sends a key to the panel with the focused element, or to the topmost panel if there is none.
    void Push(const KeyInput& input);
    void Push(const TextInput& input);

    void SetPixels(Vector2 pixels);
    /// The two halves of a frame. Tweens are updated between them.
    void Begin(double seconds);
    void Finish();

private:
    struct Pointer {
        int Id;
        Panel* On;
        bool IsDown;
    };

    Panel* Under(Vector2 pixels) const;
    Panel* Focused() const;

    std::vector<Panel*> _panels;
    std::vector<Pointer> _pointers;
};

}  // namespace toolkit
