#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

base::Task<> LeadingAway(toolkit::Element& element, base::Task<> task) {
    base::Task<> gone;
    base::Subscription leaving;
    {
        // Only the element's subscription keeps this, so that the task also ends if the element is
        // destroyed.
        const base::TaskCompletionSource<> left;
        gone = left.Task();
        leaving = element.On<toolkit::DetachEvent>([left](auto&) { left.TrySetResult(); });
    }
    if (task) co_await task;
    co_await gone;
}

}  // namespace ui
