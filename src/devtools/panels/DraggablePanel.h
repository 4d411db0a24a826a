#pragma once

#include <optional>

#include "toolkit/controls/ScrollView.h"

namespace devtools {

/// A panel of developer tools that can be dragged within its parent. Content that doesn't fit is
/// scrolled with the mouse wheel.
class DraggablePanel final : public toolkit::ScrollView {
public:
    /// `place` is the initial position, as a fraction of the parent's size.
    DraggablePanel(const std::string& name, toolkit::Vector2 place);

private:
    void Drag(toolkit::PointerMoveEvent& move);
    /// Moves the panel to `position`, or to the nearest place where it fits into the parent, and
    /// returns that place.
    toolkit::Vector2 Place(toolkit::Vector2 position);

    int _pointer = -1;
    toolkit::Vector2 _grip;  // where the pointer holds the panel, in local coordinates
    /// The requested position. The actual one may differ while the panel doesn't fit there.
    std::optional<toolkit::Vector2> _position;
};

}  // namespace devtools
