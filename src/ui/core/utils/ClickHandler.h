#pragma once

#include <functional>

#include "base/Subscription.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Calls back when an element is pressed and released, even if another element handles the click.
/// Presses that leave the element don't count. Active as long as the object exists.
class ClickHandler {
public:
    ClickHandler(toolkit::Element& element, std::function<void()> callback);
    ClickHandler(const ClickHandler&) = delete;

private:
    void Pressed();
    void Released();

    toolkit::Element& _element;
    const std::function<void()> _callback;
    base::Subscription _down, _leave, _up;
};

}  // namespace ui
