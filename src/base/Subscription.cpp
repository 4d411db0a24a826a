#include "base/Subscription.h"

#include "base/Unhandled.h"

namespace base {

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    Subscription old(std::move(*this));
    _end = std::exchange(other._end, nullptr);
    return *this;
}

void Subscription::End() {
    if (const auto end = std::exchange(_end, nullptr)) {
        end();
    }
}

void Subscription::EndQuietly() noexcept {
    try {
        End();
    } catch (...) {
        ReportUnhandled(std::current_exception(), "the cleanup of a subscription");
    }
}

}  // namespace base
