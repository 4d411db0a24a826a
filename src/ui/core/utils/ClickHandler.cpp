#include "ui/core/utils/ClickHandler.h"

#include "toolkit/core/Element.h"

namespace ui {

using toolkit::Phase;

ClickHandler::ClickHandler(toolkit::Element& element, std::function<void()> callback)
    : _element(element),
      _callback(std::move(callback)),
      _down(element.On<toolkit::PointerDownEvent>([this](auto&) { Pressed(); }, Phase::Trickle)) {}

void ClickHandler::Pressed() {
    _leave = _element.On<toolkit::PointerLeaveEvent>(
        [this](toolkit::PointerLeaveEvent& event) {
            // After leaving a descendant the pointer may still be on the element.
            if (event.IsPrimary && event.Target() == &_element) Released();
        },
        Phase::Trickle);
    _up = _element.On<toolkit::PointerUpEvent>(
        [this](auto&) {
            const auto callback = _callback;  // copied, since it may destroy this object
            Released();
            if (callback) callback();
        },
        Phase::Trickle);
}

void ClickHandler::Released() {
    _leave.End();
    _up.End();
}

}  // namespace ui
