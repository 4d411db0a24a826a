#pragma once

#include <vector>

#include "toolkit/core/Panel.h"

namespace toolkit {

/// All panels of a window, by sort order. Input comes in as pixels from the top left corner and
/// goes to the topmost panel with an element there; a pressed pointer stays with its panel. Frames
/// go through all of them.
class PanelStack {
public:
    /// The panel must leave before it is destroyed.
    void Add(Panel& panel);
    void Remove(Panel& panel);
    /// The panels from the lowest to the topmost, as they are painted.
    const std::vector<Panel*>& All() const { return _panels; }

    /// `Position` in pixels.
    void Push(PointerInput input);
    void Push(WheelInput input);
    /// Gives a key to the panel with the focus, else to the topmost one.
    void Push(const KeyInput& input);
    void Push(const TextInput& input);

    void SetPixels(Vector2 pixels);
    /// The halves of a frame; tweens are stepped between them.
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
