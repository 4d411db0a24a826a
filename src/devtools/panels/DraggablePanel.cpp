#include "devtools/panels/DraggablePanel.h"

#include <algorithm>

#include "toolkit/core/Panel.h"

namespace devtools {

using toolkit::Vector2;

namespace {
constexpr float DragThreshold = 4;  // in panel units; a press that moves less remains a click
/// Share of the parent that positions refer to, so that a panel placed at 1 is still partly
/// visible.
constexpr float Room = 0.92f;
}  // namespace

DraggablePanel::DraggablePanel(const std::string& name, Vector2 place) {
    SetName(name);
    AddClass("debug-layer-panel");
    ContentContainer().AddClass("debug-layer-panel-content");
    On<toolkit::GeometryEvent>([this, place](auto&) {
        const toolkit::Rect& parent = Parent()->Layout();
        if (!_position) _position = {place.x * Room * parent.width, place.y * Room * parent.height};
        Place(*_position);
    }).Keep();
    // Hide the frame, too, when the content hides itself.
    ContentContainer()
        .On<toolkit::GeometryEvent>([this](auto& change) {
            EnableClass("debug-layer-panel--empty", change.New.height == 0);
        })
        .Keep();

    using toolkit::Phase;
    On<toolkit::PointerDownEvent>(
        [this](auto& down) {
            _pointer = down.PointerId;
            _grip = PanelToLocal(down.Position);
            BringToFront();
        },
        Phase::Trickle)
        .Keep();
    // Trickle, to handle the drag before the scroll view does.
    On<toolkit::PointerMoveEvent>([this](auto& move) { Drag(move); }, Phase::Trickle).Keep();
    const auto letGo = [this](const toolkit::PointerEvent& event) {
        if (event.PointerId == _pointer) _pointer = -1;
    };
    On<toolkit::PointerUpEvent>(letGo, Phase::Trickle).Keep();
    On<toolkit::PointerCancelEvent>(letGo, Phase::Trickle).Keep();
    // A fast pointer can leave the panel before the drag has begun.
    On<toolkit::PointerLeaveEvent>([this](auto& leave) {
        if (leave.PointerId == _pointer && !GetPanel()->Captor(_pointer)) Capture(_pointer);
    }).Keep();
}

void DraggablePanel::Drag(toolkit::PointerMoveEvent& move) {
    if (move.PointerId != _pointer) return;
    const Vector2 moved = PanelToLocal(move.Position) - _grip;
    if (!HasCapture(_pointer)) {
        if (moved.Length() < DragThreshold || GetPanel()->Captor(_pointer)) return;
        Capture(_pointer);
    }
    move.StopImmediatePropagation();
    const toolkit::Vector3 position = TransformPosition();
    _position = Place(Vector2{position.x, position.y} + moved);
}

Vector2 DraggablePanel::Place(Vector2 position) {
    const toolkit::Rect &parent = Parent()->Layout(), &own = Layout();
    // A panel that is larger than its parent is aligned to the top left.
    position = {std::max(0.f, std::min(position.x, parent.width - own.width)),
                std::max(0.f, std::min(position.y, parent.height - own.height))};
    SetTransformPosition({position.x, position.y, 0});
    return position;
}

}  // namespace devtools
