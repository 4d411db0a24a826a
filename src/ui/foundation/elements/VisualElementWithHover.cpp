/*
 * Feeds mouse enter and leave events into one debounced stream of hover changes, from attach to
 * detach.
 */
#include "ui/foundation/elements/VisualElementWithHover.h"

namespace ui {

void VisualElementWithHover::OnAttach() {
    _enter = On<toolkit::MouseEnterEvent>([this](auto&) { _mouseOver.OnNext(true); });
    _leave = On<toolkit::MouseLeaveEvent>([this](auto&) { _mouseOver.OnNext(false); });
}

void VisualElementWithHover::OnDetach() {
    // Ends a hover by hand, since the leave handler is about to go.
    _mouseOver.OnNext(false);
    _enter.End();
    _leave.End();
}

base::Observable<bool> VisualElementWithHover::IsHovering() {
    // The exchange stores the new value and lets it pass only if it differs, so a visit shorter
    // than `Debounce` emits nothing.
    return _mouseOver.Debounce(Debounce).Where(
        [hovering = _hovering](bool over) { return std::exchange(*hovering, over) != over; });
}

}  // namespace ui
