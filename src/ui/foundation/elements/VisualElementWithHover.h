#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// An element that detects when the mouse hovers over it.
class VisualElementWithHover : public VisualElementWithSubscriptions {
public:
    /// Emits whether the mouse is over the element, once that has lasted for `Debounce` and differs
    /// from the value emitted last. All subscribers share that last value, so only one of them is
    /// notified of each change.
    base::Observable<bool> IsHovering();

    base::Ticks Debounce = std::chrono::milliseconds(300);

protected:
    void OnAttach() override;
    void OnDetach() override;

private:
    base::BehaviorSubject<bool> _mouseOver{false};
    std::shared_ptr<bool> _hovering = std::make_shared<bool>(false);
    base::Subscription _enter, _leave;
};

}  // namespace ui
