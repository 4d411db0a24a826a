#pragma once

#include <functional>

#include "base/Subscription.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Calls back when an element is pressed and released, even where another one takes the click. A
/// press that leaves the element doesn't count. Ends with its own end.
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
