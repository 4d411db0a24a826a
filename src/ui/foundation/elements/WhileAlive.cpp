#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

base::Task<> LeadingAway(toolkit::Element& element, base::Task<> task) {
    base::Task<> gone;
    base::Subscription leaving;
    {
        const base::TaskCompletionSource<> left;  // only the element keeps it
        gone = left.Task();
        leaving = element.On<toolkit::DetachEvent>([left](auto&) { left.TrySetResult(); });
    }
    if (task) co_await task;
    co_await gone;
}

}  // namespace ui
