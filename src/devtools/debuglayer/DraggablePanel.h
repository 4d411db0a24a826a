#pragma once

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
    void MoveTo(toolkit::Vector2 position);

    int _pointer = -1;
    toolkit::Vector2 _grip;  // where in the panel the pointer holds it
    base::Subscription _placing;
};

}  // namespace devtools
