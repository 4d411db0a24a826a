#pragma once

#include <optional>

#include "toolkit/controls/ScrollView.h"

namespace devtools {

/// Holds a panel of developers and is dragged about within its parent. What doesn't fit in it is
/// scrolled by the wheel.
class DraggablePanel final : public toolkit::ScrollView {
public:
    /// Where it stands at first, as a share of the parent's width and height.
    DraggablePanel(const std::string& name, toolkit::Vector2 place);

private:
    void Drag(toolkit::PointerMoveEvent& move);
    /// As near to there as it fits into the parent, which it returns.
    toolkit::Vector2 Place(toolkit::Vector2 position);

    int _pointer = -1;
    toolkit::Vector2 _grip;  // where in the panel the pointer holds it
    /// Where it wants to be. It makes way while it is too large for that.
    std::optional<toolkit::Vector2> _position;
};

}  // namespace devtools
