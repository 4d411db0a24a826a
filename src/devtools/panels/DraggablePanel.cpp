#include "devtools/panels/DraggablePanel.h"

#include <algorithm>

#include "toolkit/core/Panel.h"

namespace devtools {

using toolkit::Vector2;

namespace {
constexpr float DragThreshold = 4;  // units; below it a press may become a click
/// Of the parent. Panels whose place is 1 still begin within it.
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
    // A panel that hides itself leaves no frame behind.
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
    // Before the scroll view hears of it.
    On<toolkit::PointerMoveEvent>([this](auto& move) { Drag(move); }, Phase::Trickle).Keep();
    const auto letGo = [this](const toolkit::PointerEvent& event) {
        if (event.PointerId == _pointer) _pointer = -1;
    };
    On<toolkit::PointerUpEvent>(letGo, Phase::Trickle).Keep();
    On<toolkit::PointerCancelEvent>(letGo, Phase::Trickle).Keep();
    // One that moves fast is outside before it was seen to move.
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
    // One that is larger than its parent shows its beginning.
    position = {std::max(0.f, std::min(position.x, parent.width - own.width)),
                std::max(0.f, std::min(position.y, parent.height - own.height))};
    SetTransformPosition({position.x, position.y, 0});
    return position;
}

}  // namespace devtools
