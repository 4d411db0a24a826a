#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Knows when the mouse rests on it.
class VisualElementWithHover : public VisualElementWithSubscriptions {
public:
    /// Whether the mouse is over it, told once that has held for `Debounce` and differs from what
    /// was told last. All who follow it share that.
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
