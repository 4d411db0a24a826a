#pragma once

#include "base/Task.h"
#include "toolkit/core/Element.h"

namespace ui {

/// Calls a function with the arguments if it accepts them, otherwise without any.
template <class F, class... Told>
void Tell(const F& f, const Told&... told) {
    if constexpr (std::is_invocable_v<const F&, const Told&...>) {
        f(told...);
    } else {
        f();
    }
}

/// Wraps the callback of an asynchronous operation so that it does nothing once `owner` has been
/// destroyed. The callback takes the result, or no arguments.
template <class T, class F>
auto WhileAlive(T& owner, F f) {
    return [weak = owner.weak_from_this(), f = std::move(f)](const auto&... answer) {
        if (const auto hold = weak.lock()) Tell(f, answer...);
    };
}

/// The same, but also does nothing once the element has left its panel.
template <class F>
auto WhileShown(toolkit::Element& element, F f) {
    return WhileAlive(element, [&element, f = std::move(f)](const auto&... answer) {
        if (element.GetPanel()) Tell(f, answer...);
    });
}

/// For actions that lead away from the element, for example to another screen. The returned task
/// completes when `task` has completed and the element has left its panel, and fails if `task`
/// fails. A button that awaits it can't be pressed a second time in between.
base::Task<> LeadingAway(toolkit::Element& element, base::Task<> task = {});

/// Distinguishes the latest of several requests from the earlier ones, whose results no longer
/// matter. Make it a member of the requesting object, and see `WhileLatest`.
class LatestRequest {
public:
    /// Ignores the result of the pending request.
    void Drop() { ++_last; }

private:
    template <class T, class F>
    friend auto WhileLatest(T& owner, LatestRequest& request, F f);
    int _last = 0;
};

/// Like `WhileAlive`, but also does nothing once there is a later request.
template <class T, class F>
auto WhileLatest(T& owner, LatestRequest& request, F f) {
    request.Drop();
    return WhileAlive(owner,
                      [&request, own = request._last, f = std::move(f)](const auto&... answer) {
                          if (request._last == own) Tell(f, answer...);
                      });
}

}  // namespace ui
